namespace Vorn.Core;

/// <summary>Gets the actor back on its feet after a knock.</summary>
public sealed class StandUpHandler : BaseStateHandler
{
    public StandUpHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.StandState;

    /// <summary>Plays the first group again if it has finished; the command's fields are not used.</summary>
    public void AdjustData(StandUpMotionCommand data)
    {
        if (currentGroup == null) SetCurrentGroup(0);
    }
}
