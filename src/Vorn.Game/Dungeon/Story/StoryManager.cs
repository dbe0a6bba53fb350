using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Plays cut-scenes ("stories") by their table id, and hides the roles that a story replaces. See README.md.</summary>
public sealed class StoryManager
{
    readonly HiddenRoles hiddenRoles = new();

    /// <summary>Every story played since the last reset; null before <see cref="Init"/>.</summary>
    List<StoryInstance>? storyInstanceList;

    /// <summary>The story started last, even if it has stopped since.</summary>
    StoryInstance? playingStory;

    public static StoryManager Instance => Shared.Of<StoryManager>();

    /// <summary>The table id passed to the last start.</summary>
    public int StroyID { get; private set; } // sic

    /// <summary>The couple of a wedding. It applies to all stories until the map is left.</summary>
    public WeddingEle? StoryActorInfo { get; set; }

    /// <summary>The seat of the first partner.</summary>
    public Transform? RideTransform1 { get; set; }

    /// <summary>The seat of the second partner.</summary>
    public Transform? RideTransform2 { get; set; }

    /// <summary>The story started last is playing or loading.</summary>
    internal bool IsLastStarted => playingStory is { IsStarted: true };

    public void Init() => storyInstanceList = [];

    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        // By index, here and below: a listener of a story's end may start another story.
        for (var i = 0; i < storyInstanceList?.Count; i++) storyInstanceList[i].Update();
        UpdateRoles();
    }

    /// <param name="loop">Despite its name, 1 makes the story stop at its end. Otherwise it plays until it is stopped.</param>
    /// <param name="nodeId">The map node to report as finished when the story stops; 0 for none.</param>
    /// <param name="timestamp">Seconds of the story to skip.</param>
    public void StartPlayStoryByID(int storyID, int loop, int nodeId, int timestamp)
    {
        StroyID = storyID;
        if (storyInstanceList == null) return;
        if (!StoryTable.IsContainStoryData(storyID))
        {
            EndWaitForModel();
            return;
        }
        var name = StoryTable.GetStoryStringByID(storyID, "storyName");
        playingStory = GetInstanceByID(name) ?? CreateNewStory(name, loop);
        playingStory.StopsAtEnd = loop == 1;
        playingStory.HidesRoles = IsRoleHiding(storyID);
        UpdateRoles();
        playingStory.StartPlay(nodeId, timestamp);
    }

    /// <summary>Stops only the story started last.</summary>
    public void StopStory() => playingStory?.StopPlay();

    /// <summary>False while a story is still loading.</summary>
    public bool IsPlaying() => storyInstanceList?.Exists(static story => story.IsPlaying) == true;

    /// <summary>
    /// Hides the couple, or else the player, for the story started last if its row asks for that, or shows them before its end.
    /// </summary>
    public void ChangeActorShowState(bool show)
    {
        playingStory?.HidesRoles = !show && playingStory.IsStarted && IsRoleHiding(StroyID);
        UpdateRoles();
    }

    public void Reset()
    {
        for (var i = 0; i < storyInstanceList?.Count; i++) storyInstanceList[i].Destroy();
        storyInstanceList?.Clear();
        playingStory = null;
        StoryActorInfo = null;
    }

    public void Destroy()
    {
        Reset();
        storyInstanceList = null;
        Shared.Forget<StoryManager>();
    }

    /// <summary>
    /// Posts StoryModelLoaded. The login holds its loading screen until then, so this is also called for a model that will
    /// never come.
    /// </summary>
    internal static void EndWaitForModel() => NotificationManager.Instance.PostCommand(NoticeCommand.StoryModelLoaded);

    /// <summary>Ends all stories with their map. Their templates stay loaded.</summary>
    internal void OnLeaveDup()
    {
        for (var i = 0; i < storyInstanceList?.Count; i++) storyInstanceList[i].Abandon();
        StoryActorInfo = null;
    }

    /// <summary>Gives the screen to the story started last.</summary>
    internal void TakeInterface()
    {
        playingStory?.TakesInterface = true;
        UIRoot.Instance.SetCameraType(UIRoot.ECameraType.Story, null);
    }

    /// <summary>Gives back what an ended story has taken, except for what another story still needs.</summary>
    internal void OnStoryEnded()
    {
        UpdateRoles();
        if (storyInstanceList?.Exists(static story => story.TakesInterface) == true) return;
        UIRoot.Instance.SetCameraType(UIRoot.ECameraType.Normal, null);
    }

    /// <summary>The player is visible again once one of the actors has left, even if the story goes on.</summary>
    internal void OnActorLeft(Transform node)
    {
        storyInstanceList?.Find(story => story.Contains(node))?.HidesRoles = false;
        UpdateRoles();
    }

    static bool IsRoleHiding(int storyId) =>
        StoryTable.IsContainStoryData(storyId) && StoryTable.GetStoryUIntByID(storyId, "hideRole") == 1;

    /// <summary>Every actor that is not a player has the player id 0.</summary>
    static Actor? FindPlayer(long playerId) => playerId == 0
        ? null
        : ActorManager.Instance.GetActorByUID(ActorManager.Instance.GetActorIDByDBID(playerId));

    void UpdateRoles()
    {
        // The loading screen waits for the player's model, which a hidden player doesn't get.
        var hide = LevelManager.Instance.IsRunning && storyInstanceList?.Exists(static story => story.HidesRoles) == true;
        if (!hide) hiddenRoles.Set(null);
        else if (StoryActorInfo is not { } couple) hiddenRoles.Set(ActorManager.Instance.Player);
        else hiddenRoles.Set(FindPlayer(couple.playerId1), FindPlayer(couple.playerId2));
    }

    StoryInstance? GetInstanceByID(string id) => storyInstanceList!.Find(story => story.IsThis(id));

    StoryInstance CreateNewStory(string id, int loop)
    {
        var story = new StoryInstance(id, loop);
        storyInstanceList!.Add(story);
        return story;
    }
}
