using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Plays cut-scenes ("stories") by their table id, and hides the roles that a story replaces. See README.md.</summary>
public sealed class StoryManager
{
    /// <summary>Every story played since the last reset; null before <see cref="Init"/>.</summary>
    List<StoryInstance>? storyInstanceList;

    /// <summary>The story started last, even if it has stopped since.</summary>
    StoryInstance? playingStory;

    public static StoryManager Instance => Shared.Of<StoryManager>();

    /// <summary>The table id passed to the last start.</summary>
    public int StroyID { get; private set; } // sic

    /// <summary>The couple of a wedding story. Once set, it applies to all stories until the next reset.</summary>
    public WeddingEle? StoryActorInfo { get; set; }

    /// <summary>The seat of the first partner.</summary>
    public Transform? RideTransform1 { get; set; }

    /// <summary>The seat of the second partner.</summary>
    public Transform? RideTransform2 { get; set; }

    public void Init() => storyInstanceList = [];

    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        // By index: a listener of a story's end may start another story.
        for (var i = 0; i < storyInstanceList?.Count; i++) storyInstanceList[i].Update();
    }

    /// <param name="loop">Despite its name, 1 makes the story stop at its end. Only a story's first start sets it.</param>
    /// <param name="nodeId">The map node to report as finished when the story stops; 0 for none.</param>
    /// <param name="timestamp">Seconds of the story to skip.</param>
    public void StartPlayStoryByID(int storyid, int loop, int nodeId, int timestamp)
    {
        StroyID = storyid;
        ChangeActorShowState(false);
        if (storyInstanceList == null) return;
        if (!StoryTable.IsContainStoryData(storyid))
        {
            EndWaitForModel();
            return;
        }
        var name = StoryTable.GetStoryStringByID(storyid, "storyName");
        playingStory = GetInsntanceByID(name) ?? CreateNewStory(name, loop);
        playingStory.StartPlay(nodeId, timestamp);
    }

    /// <summary>Stops only the story started last.</summary>
    public void StopStory()
    {
        playingStory?.StopPlay();
        ChangeActorShowState(true);
    }

    /// <summary>False while a story is still loading.</summary>
    public bool IsPlaying() => storyInstanceList?.Exists(static story => story.IsPlaying) == true;

    /// <summary>Shows or hides the couple, or else the player, if the last story's row asks for that.</summary>
    public void ChangeActorShowState(bool show)
    {
        if (!StoryTable.IsContainStoryData(StroyID) || StoryTable.GetStoryUIntByID(StroyID, "hideRole") != 1) return;
        var actors = ActorManager.Instance;
        if (StoryActorInfo is { } couple)
        {
            ShowPartner(couple.playerId1, show);
            ShowPartner(couple.playerId2, show);
        }
        else if (actors.Player is { } player)
        {
            actors.ChangeActorShowStateByActorID(player.GUID, show);
        }
    }

    public void Reset()
    {
        // An interrupted story would leave the interface on the story camera, which doesn't draw the login.
        if (storyInstanceList?.Exists(static story => story.IsStarted) == true)
        {
            UIRoot.Instance.SetCameraType(UIRoot.ECameraType.Normal, null);
        }
        DestroyStories();
    }

    public void Destroy()
    {
        DestroyStories();
        storyInstanceList = null;
        Shared.Forget<StoryManager>();
    }

    /// <summary>
    /// Posts StoryModelLoaded. The login holds its loading screen until then, so this is also called for a model that will
    /// never come.
    /// </summary>
    internal static void EndWaitForModel() => NotificationManager.Instance.PostCommand(NoticeCommand.StoryModelLoaded);

    static void ShowPartner(long playerId, bool show)
    {
        var actors = ActorManager.Instance;
        // Every actor that is not a player has the player id 0.
        var uid = playerId != 0 ? actors.GetActorIDByDBID(playerId) : 0;
        if (uid != 0) actors.ChangeActorShowStateByActorID(uid, show);
    }

    void DestroyStories()
    {
        storyInstanceList?.ForEach(static story => story.Destroy());
        storyInstanceList?.Clear();
        (playingStory, StoryActorInfo) = (null, null);
    }

    StoryInstance? GetInsntanceByID(string id) => storyInstanceList!.Find(story => story.IsThis(id)); // sic

    StoryInstance CreateNewStory(string id, int loop)
    {
        var story = new StoryInstance(id, loop);
        storyInstanceList!.Add(story);
        return story;
    }
}
