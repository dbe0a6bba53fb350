namespace Vorn.Core;

/// <summary>Plays the motion that a cut-scene requests.</summary>
public sealed class StoryHandler : BaseStateHandler
{
    public StoryHandler(Actor actor, List<GroupInGroups>? gigList) : base(actor, gigList) =>
        currentStateType = ECharactorStateECont.StoryState;

    /// <summary>A group that is already playing is not restarted.</summary>
    public void AdjustData(StoryMotionCommand smc)
    {
        var index = ChangeIDToIndex(smc);
        if (currentGroup?.GroupIndex == index) return;
        currentGroup?.ForceStopPlay();
        currentGroup = GetGroupByIndex(index);
        if (currentGroup != null)
        {
            currentGroup.StartGroup();
            return;
        }
        CustomDebug.Log($"GUID:{actor.EntityID}剧情index超界:{index}  {(baseGroupArray.Length > 0 ? baseGroupArray.Length : "")}");
    }

    /// <summary>An unknown group id falls back to the command's index.</summary>
    public int ChangeIDToIndex(StoryMotionCommand smc) =>
        smc.groupID > 0 && GetGroupByID(smc.groupID) is { } group ? group.GroupIndex : smc.groupIndex;
}
