namespace Vorn.Core;

/// <summary>Plays the stun. A second stun doesn't restart the animation.</summary>
public sealed class DizzyHandler : BaseStateHandler
{
    public DizzyHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.DizzyState;

    public override void StartState(int index)
    {
        stateStartTime = Clock.Time;
        if (currentGroup != null) currentGroup.StartGroup();
        else SetCurrentGroup(index);
    }
}
