namespace Vorn.Core;

/// <summary>Plays the flinch after a hit.</summary>
public sealed class HitHandler : BaseStateHandler
{
    public HitHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.HitState;

    /// <summary>Restarts the flinch; called once per hit.</summary>
    public void AdjustData()
    {
        currentGroup?.ForceStopPlay();
        currentGroup = null;
        passTime = 0;
        SetCurrentGroup(0);
    }

    public override void OnProcess(float deltaTime)
    {
        base.OnProcess(deltaTime);
        passTime += deltaTime;
    }
}
