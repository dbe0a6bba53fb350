/*
 * Gives the inner model its scale at once in ResetModel and moves it only while a shake runs.
 * AdjustData comes first, since it supplies the actor and the shake distance. StartShakeMove then
 * records the start time, from which Update derives each offset.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Gives the inner model its scale, and shakes it backward when the actor is hit.</summary>
public sealed class ActorModelScaler
{
    /// <summary>Change of scale per second.</summary>
    const float scaleSpeed = 1;

    /// <summary>Seconds.</summary>
    const float shakeLastTime = 0.4f;

    Actor? actor;
    Transform? innerTrans;
    float shakeMaxDis, shakeStartTime;
    bool isShaking;

    static Clock Clock => App.Current.Clock;

    public void AdjustData(Actor act)
    {
        actor = act;
        shakeMaxDis = act.ActData.HitShakeDis;
        isShaking = false;
        ResetModel();
    }

    public void ResetModel()
    {
        if (actor == null || !actor.InnerGO.Exists()) return;
        innerTrans = actor.InnerGO.Transform;
        innerTrans.ResetLocal();
        innerTrans.LocalScale = new Vector3(actor.ActData.Scale);
    }

    public void StartShakeMove()
    {
        isShaking = true;
        shakeStartTime = Clock.Time;
    }

    public void Update()
    {
        if (!isShaking || actor == null || innerTrans == null) return;
        UpdateScale(innerTrans, actor.ActData.Scale);
        if (!actor.IsDead) UpdateOffsetPos(innerTrans);
    }

    public void End()
    {
        // Runs before the fields are cleared, because without an actor it returns early and leaves
        // the offset in place.
        ResetModel();
        isShaking = false;
        innerTrans = null;
        actor = null;
    }

    public void OnDestroy() => End();

    static void UpdateScale(Transform trans, float target)
    {
        var (scale, step) = (trans.LocalScale.X, scaleSpeed * Clock.Delta);
        // The clamp prevents overshoot: from 1 towards 1.5 with a step of 0.02 gives 1.02.
        if (scale != target) trans.LocalScale = new Vector3(Math.Clamp(target, scale - step, scale + step));
    }

    /// <summary>Two quick jolts on top of one slow swing.</summary>
    void UpdateOffsetPos(Transform trans)
    {
        var t = (Clock.Time - shakeStartTime) / shakeLastTime;
        isShaking = t <= 1;
        // The remainder drops the first term to 0 at t = 0.5, which starts the second jolt. At t =
        // 0.25 the sum is about 0.49 + 0.06 = 0.55. Past t = 1 the offset is 0, so the model ends
        // at its origin.
        var offset = isShaking ? (float.SinPi(t % 0.5f) * 0.7f) + (float.SinPi(t * t) * 0.3f) : 0;
        trans.LocalPosition = new Vector3(0, 0, -offset * shakeMaxDis);
    }
}
