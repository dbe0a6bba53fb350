namespace Vorn.Core;

/// <summary>Plays a gesture, such as an NPC's greeting.</summary>
public sealed class FunHandler : BaseStateHandler
{
    public FunHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.FunState;

    /// <summary>Plays the first group again if it has finished; the command's fields are not used.</summary>
    public void AdjustData(FunMotionCommand data)
    {
        if (currentGroup == null) SetCurrentGroup(0);
    }
}
