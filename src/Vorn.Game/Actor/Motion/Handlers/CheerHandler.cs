namespace Vorn.Core;

/// <summary>Plays a cheer. Its end isn't reported: the actor stays in this state until a command changes it.</summary>
public sealed class CheerHandler : BaseStateHandler
{
    public CheerHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.CheerState;

    public override void OnProcess(float deltaTime)
    {
        if (AdvanceGroup(deltaTime)) currentGroup?.EndGroup();
    }
}
