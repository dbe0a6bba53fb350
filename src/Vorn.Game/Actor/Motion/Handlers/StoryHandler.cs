namespace Vorn.Core;

/// <summary>Stand-in: always plays the first group.</summary>
public sealed class StoryHandler : BaseStateHandler
{
    public StoryHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.StoryState;

    public void AdjustData(StoryMotionCommand smc) { }
}
