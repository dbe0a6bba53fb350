using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Plays the death and flings the body away from the killing blow. Only the model moves; the actor stays where it died. The state
/// never ends by itself.
/// </summary>
public sealed class DieHandler : BaseStateHandler
{
    /// <summary>The duration of the fling in seconds.</summary>
    const float flyTime = 0.4f;

    Vector3 dieBasePos, forceDir;

    /// <summary>The length of the running fling in metres; 0 for none.</summary>
    float flyDistance;

    /// <summary>The model while it is away from its actor.</summary>
    SceneObject? flungBody;

    public DieHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.DieState;

    public void AdjustData(DieMotionCommand dmc)
    {
        var hit = dmc.catchResultVO;
        flyDistance = 0;
        if (hit.IsNull || hit.skillRange is not { isflySpecified: true } row) return;
        dieBasePos = actor.Pos;
        forceDir = (dieBasePos.OnGround() - hit.forceCenterPos).AtHeight(0).Normalized();
        flyDistance = actor.ActData.DieFlyDis * row.isfly * 0.01f;
    }

    public override void OnProcess(float deltaTime)
    {
        passTime += deltaTime;
        if (AdvanceGroup(deltaTime))
        {
            flyDistance = 0;
            ShowLastPose();
        }
        if (currentGroup != null && flyDistance != 0) ProcessFly(passTime);
    }

    /// <summary>Moves the model back, or a revived actor, or the next user of the model, would walk beside itself.</summary>
    public override void EndState()
    {
        if (flungBody.Exists()) flungBody.Transform.LocalPosition = Vector3.Zero;
        flungBody = null;
        flyDistance = 0;
        base.EndState();
    }

    /// <summary>
    /// Animators skip the poses of models out of view. Nothing steps this one again, so the body would still stand when it comes
    /// into view.
    /// </summary>
    void ShowLastPose()
    {
        if (!actor.InnerGO.Exists() || actor.InnerGO.Get<Animator>() is not { } animator) return;
        animator.SkipWhenInvisible = false;
        animator.Update(0);
        animator.SkipWhenInvisible = true;
    }

    void ProcessFly(float passTime)
    {
        if (!actor.InnerGO.Exists() || actor.Trans is not { } root) return;
        flungBody = actor.InnerGO;
        flungBody.Transform.LocalPosition = root.ToLocalPoint(GetCurrentPosByPercent(passTime));
    }

    /// <summary>Eases out along a quarter of a sine wave.</summary>
    Vector3 GetCurrentPosByPercent(float passTime) =>
        dieBasePos + (forceDir * (float.SinPi(Math.Clamp(passTime / flyTime, 0, 1) / 2) * flyDistance));
}
