namespace Vorn.Core;

/// <summary>Plays the entrance. Its end isn't reported: the actor stays in this state until a command changes it.</summary>
public sealed class BornHandler : BaseStateHandler
{
    public BornHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.BornState;

    public override void OnProcess(float deltaTime)
    {
        if (AdvanceGroup(deltaTime)) EndState();
        if (currentGroup == null) return;
        MoveActor(0);
        RotateActor();
    }
}
