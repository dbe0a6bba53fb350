using Vorn.Net;

namespace Vorn.Core;

/// <summary>Plays the story of an activated node. The <see cref="StoryInstance"/> reports its end to the server.</summary>
public sealed class ActiveStoryDealer : AbstractDupInfoDealer
{
    const int StopAtEnd = 1;

    StoryVO[]? storyVOArray;

    public override void Init(CopyVOData copyVOData) => storyVOArray = copyVOData.storyVOArray;

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.Story;

    public override bool OnServerActiveNewNode(int nodeID, long timestamp)
    {
        if (Find(nodeID) is not { id: not 0 } story) return false;
        ActiveStoryByID(story, timestamp);
        return true;
    }

    public void ActiveStoryByID(StoryVO vo, long timestamp)
    {
        if (!StoryTable.IsContainStoryData(vo.storyId)) return;
        var skipped = StoryTable.GetStoryUIntByID(vo.storyId, "playByTime") == 1 ? SecondsSince(timestamp) : 0;
        var stories = StoryManager.Instance;
        stories.StartPlayStoryByID(vo.storyId, StopAtEnd, vo.id, skipped);
        // A story whose asset is known to be broken has ended within the call.
        if (!stories.IsLastStarted) return;
        if (StoryTable.GetStoryUIntByID(vo.storyId, "storyUi") == 1) stories.TakeInterface();
        NotificationManager.Instance.PostMessage(ENotificationInfo.BossStoryState, vo);
    }

    static int SecondsSince(long timestamp) =>
        (int)Math.Clamp((TimeManager.Instance.NowTime - timestamp) / 1000, 0, int.MaxValue);

    StoryVO? Find(int id) => FirstNode(storyVOArray, id, static story => story.id);
}
