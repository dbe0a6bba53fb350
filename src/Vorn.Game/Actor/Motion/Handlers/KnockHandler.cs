namespace Vorn.Core;

/// <summary>Stand-in: plays the first group, without the flight.</summary>
public sealed class KnockHandler : BaseStateHandler
{
    public KnockHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.KnockState;

    public void AdjustData(KnockIndexMotionCommand data) { }
}
