namespace Vorn.Core;

/// <summary>Stand-in: plays the death, without flinging the body.</summary>
public sealed class DieHandler : BaseStateHandler
{
    public DieHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.DieState;

    public void AdjustData(DieMotionCommand dmc) { }
}
