/*
 * Plays stories in a running map and checks what they take over and give back: the camera, the
 * hidden player, the interface and the node they report as finished. SetRows supplies the story
 * table and Install a bundle with a two-second clip. Play starts a story as a script does and
 * waits until it runs, while PlayNode goes through the map's node dealer. AssertEnded then checks
 * that nothing of the story is left. Steps are in seconds, so more than two of them carry a story
 * past its end.
 */
using System.Numerics;
using System.Text;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class StoryTests : IDisposable
{
    /// <summary>
    /// Flight is installed for each test. Missing has a table row but no bundle until a test
    /// installs one.
    /// </summary>
    const int Flight = 1, Missing = 2, Second = 3, Node = 9;

    readonly MapStage stage = new();
    readonly Camera camera;

    /// <summary>The stories of nodes as the scripts are notified of them; 0 for an end.</summary>
    readonly List<int> nodeStories = [];

    public StoryTests()
    {
        camera = World.Create("camera").Add<Camera>();
        // The camera and the story's data exist before the map is entered, and the listener is
        // added last, so it hears only what a test causes.
        camera.Tag = Camera.MainTag;
        SetRows();
        Install("flight");
        stage.Enter(MapStage.Valley);
        NotificationManager.Instance.AddMessage(
            ENotificationInfo.BossStoryState, (_, story) => nodeStories.Add(((StoryVO)story!).storyId));
    }

    static StoryManager Stories => StoryManager.Instance;

    /// <summary>
    /// Queried anew on each access, so two reads can return different actors.
    /// </summary>
    static Actor[] Cast => [.. ActorManager.Instance.GetActorsByType(EActorType.Story)];

    World World => stage.Game.Stage.App.World;

    int[] FinishedNodes => [.. stage.Sent<DupFinishNodeReq>().Select(static request => request.nodeId)];

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Node_story_takes_the_camera_then_stops_and_reports_its_newest_node()
    {
        Play(loop: 1, Node);
        // The field of view of 25 comes from the camera node of the installed template.
        Assert.Equal((ECamType.Story, 25f), (CamManager.Instance.GetCurrentCamType(), camera.FieldOfView));
        Assert.Same(World.Find("flight/cam")!.Transform, camera.Transform.Parent);
        Assert.Equal(new Vector3(1, 2, 3), Assert.Single(Cast).Pos);
        Assert.False(stage.Player.NeedDisplay);

        // The story is already playing, so this only changes the node it reports: 10 is finished
        // and 9 never is.
        Stories.StartPlayStoryByID(Flight, 1, Node + 1, 0);
        stage.Game.Step(3);
        Assert.Equal([Node + 1], FinishedNodes);
        AssertEnded();
        Assert.True(stage.Player.NeedDisplay);
    }

    [Fact]
    public void Player_is_visible_again_after_a_story_without_actors()
    {
        Install("flight", actors: "");
        Play(loop: 1, 0);
        Assert.False(stage.Player.NeedDisplay);
        stage.Game.Step(3);
        Assert.True(stage.Player.NeedDisplay);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Story_that_ends_leaves_a_later_one_its_camera_its_screen_and_the_hidden_player(uint hideRole)
    {
        SetRows(hideRole, storyUi: 1);
        Install("second");
        Play(loop: 1, 0);
        // Flight starts first and is about 1.7 seconds in after PlayNode. The later 0.6 seconds
        // end it, while Second still plays.
        stage.Game.Step(0.7);
        PlayNode(Second);
        Assert.Same(World.Find("second/cam")!.Transform, camera.Transform.Parent);
        stage.Game.Step(0.6);

        Assert.Null(World.Find("flight"));
        // The player's visibility now follows the row of Second alone, and the interface stays off
        // because a story with its own screen still runs.
        Assert.Equal((hideRole == 0, false), (stage.Player.NeedDisplay, UIRoot.Instance.UICam.Enabled));
        Assert.Same(World.Find("second/cam")!.Transform, camera.Transform.Parent);
        Stories.StopStory();
        Assert.True(stage.Player.NeedDisplay && UIRoot.Instance.UICam.Enabled);
    }

    [Fact]
    public void Leaving_the_map_ends_its_stories_and_the_wedding_without_a_report()
    {
        SetRows(storyUi: 1);
        PlayNode(Flight);
        // A couple without the player keeps the camera still, so the camera moving at the end
        // shows that the wedding was forgotten.
        Stories.StoryActorInfo = new WeddingEle { playerId1 = 6, playerId2 = 8 };
        stage.Enter(MapStage.Cave);
        AssertEnded();
        Assert.True(stage.Player.NeedDisplay && UIRoot.Instance.UICam.Enabled);
        Assert.Equal([Flight, 0], nodeStories);
        // The story was cut short, so its end is announced to the scripts with 0 but its node is
        // not reported to the server.
        Assert.Empty(FinishedNodes);

        Stories.StartPlayStoryByID(Flight, 0, 0, 0);
        stage.Game.Step();
        Assert.NotNull(camera.Transform.Parent);
    }

    [Fact]
    public void Reconnect_keeps_the_actors_and_the_player_hidden()
    {
        Play(loop: 0, 0);
        stage.Reconnect();
        Assert.Equal(new Vector3(1, 2, 3), Assert.Single(Cast).Pos);
        var actor = Assert.Single(Cast);

        // The server sends the map and the view again after a reconnect. Neither may replace the
        // story's actor or show the player.
        stage.Load(MapStage.Valley);
        stage.Receive(new EnterViewRsp());
        Assert.Same(actor, Assert.Single(Cast));
        Assert.False(stage.Player.NeedDisplay);
    }

    [Fact]
    public void Asset_of_the_wrong_kind_leaves_the_interface_on()
    {
        SetRows(storyUi: 1);
        // The bundle is found and has an asset of the right name, but it is a clip where a
        // template is needed.
        stage.Install("story/flight.bndl", ContentStage.Bundle("story/flight.bndl",
            ("flight", "clip", ClipFormat.Write(new AnimationClip { Length = 2 }))));
        PlayNode(Flight);
        // The bundle is cached now, so the second start fails at once.
        PlayNode(Flight);
        Assert.Equal([Node, Node], FinishedNodes);
        Assert.Equal(0, nodeStories[^1]);
        Assert.True(stage.Player.NeedDisplay && UIRoot.Instance.UICam.Enabled);
    }

    [Fact]
    public void Script_story_holds_its_end_and_can_restart_within_a_frame()
    {
        Play(loop: 0, 0);
        stage.Game.Step(3);
        // With loop 0 the story still counts as playing after its two seconds and ends only when
        // stopped.
        Assert.True(Stories.IsPlaying());
        Stories.StopStory();
        // No step lies between stop and start, so the old objects must not be mistaken for the new
        // ones.
        Stories.StartPlayStoryByID(Flight, 0, 0, 0);
        stage.Game.Step();
        Assert.Same(World.Find("flight/cam")!.Transform, camera.Transform.Parent);
        Assert.Single(Cast);
        Assert.False(stage.Player.NeedDisplay);
    }

    [Fact]
    public void Node_story_stops_at_its_end_even_if_a_script_played_it_before()
    {
        Play(loop: 0, 0);
        Stories.StopStory();
        // The same story was just played with loop 0. That setting must not carry over, or the
        // node would never be reported.
        PlayNode(Flight);
        stage.Game.Step(2);
        Assert.Equal([Node], FinishedNodes);
        AssertEnded();
    }

    [Fact]
    public void Offset_beyond_the_end_reports_the_node_at_once()
    {
        // An offset of 5 lies beyond the clip's 2 seconds, so one second is enough for the report.
        Stories.StartPlayStoryByID(Flight, 1, Node, timestamp: 5);
        stage.Game.Step(1);
        Assert.Equal([Node], FinishedNodes);
    }

    [Fact]
    public void Story_stopped_while_loading_never_plays()
    {
        Stories.StartPlayStoryByID(Flight, 0, 0, 0);
        Stories.StopStory();
        stage.Game.Step(1);
        AssertEnded();
    }

    [Fact]
    public void Reset_removes_a_playing_story_without_reporting_it_and_shows_the_interface_again()
    {
        Play(loop: 1, Node);
        // Flight's row does not switch the interface off, so the test does it by hand to see Reset
        // turn it on again.
        UIRoot.Instance.SetCameraType(UIRoot.ECameraType.Story, null);
        Stories.Reset();
        stage.Game.Step();
        AssertEnded();
        Assert.Empty(FinishedNodes);
        Assert.True(UIRoot.Instance.UICam.Enabled);
    }

    [Fact]
    public void Missing_story_finishes_its_node_and_is_retried()
    {
        Stories.StartPlayStoryByID(Missing, 1, Node, 0);
        stage.Game.Stage.StepUntil(() => stage.Player.NeedDisplay);
        stage.Game.Step();
        // The node is reported although nothing played; otherwise the map would wait for it.
        Assert.Equal([Node], FinishedNodes);
        Assert.Single(stage.Game.Stage.Errors, static line => line.Contains("story/missing"));

        // The failure is not remembered: once the bundle exists, the same story loads.
        Install("missing");
        Stories.StartPlayStoryByID(Missing, 1, 0, 0);
        stage.Game.Stage.StepUntil(Stories.IsPlaying);
    }

    [Theory]
    [InlineData(Missing)]
    [InlineData(99)] // No row.
    [InlineData(Flight)] // Its actor has no model.
    public void Login_does_not_wait_for_a_story_model_that_cannot_load(int story)
    {
        stage.Game.Watch(NoticeCommand.StoryModelLoaded);
        Stories.StartPlayStoryByID(story, 0, 0, 0);
        stage.Game.Stage.StepUntil(() => stage.Game.Commands.Count > 0);
        // The extra second would reveal a second notification.
        stage.Game.Step(1);
        Assert.Single(stage.Game.Commands);
    }

    /// <summary>
    /// Age is in milliseconds. 12,345 skips 12 seconds, past the end of the clip. An age of 900 is
    /// less than a whole second, and a negative one is an activation in the future; neither ends
    /// the story early.
    /// </summary>
    [Theory]
    [InlineData(1, 12_345, 1)]
    [InlineData(1, 900, 0)]
    [InlineData(1, -60_000, 0)]
    [InlineData(0, 12_345, 0)]
    public void Story_node_skips_the_seconds_since_its_activation_if_its_row_says_so(uint playByTime, long age, int finished)
    {
        TableDataReq[] row = [.. Row(Flight), new()];
        // The added last field carries playByTime, which the rows of the other tests lack.
        row[^1].SetUIntData("playByTime", playByTime);
        Shared.Of<ScriptTables>().Rows = (table, id) => table == 27 && id == Flight ? row : [];
        stage.SetNodes(MapStage.Cave, $$""" "storyVOArray": [{ "id": {{Node}}, "storyId": {{Flight}} }] """);
        stage.Enter(MapStage.Cave);

        stage.Receive(new DupActiveNodeRsp { nodeId = Node, timestamp = TimeManager.Instance.NowTime - age });
        stage.Game.Step(1);
        Assert.Equal(finished, FinishedNodes.Length);
        // Where nothing was skipped to the end, the story finishes now. Where it was, no second
        // report may follow.
        stage.Game.Step(3);
        Assert.Equal([Node], FinishedNodes);
    }

    [Theory]
    [InlineData(7, true)]
    [InlineData(8, false)]
    public void Wedding_story_moves_only_the_couples_cameras(long partner, bool moves)
    {
        stage.Player.ActData.PlayerID = 7;
        Stories.StoryActorInfo = new WeddingEle { playerId1 = 6, playerId2 = partner };
        Play(loop: 0, 0);
        // For a wedding the player does not belong to, the camera stays free and the player stays
        // visible.
        Assert.Equal((moves, !moves), (camera.Transform.Parent != null, stage.Player.NeedDisplay));
    }

    static TableDataReq[] Row(int id, uint hideRole = 1, uint storyUi = 0)
    {
        TableDataReq[] fields = [new(), new(), new(), new()];
        fields[0].SetUIntData("id", (uint)id);
        // An id other than Flight and Second gets a name without a bundle.
        fields[1].SetStringData("storyName", id switch { Flight => "flight", Second => "second", _ => "missing" });
        fields[2].SetUIntData("hideRole", hideRole);
        fields[3].SetUIntData("storyUi", storyUi);
        return fields;
    }

    /// <param name="hideRole">That of <see cref="Second"/>. The other stories hide the player.</param>
    static void SetRows(uint hideRole = 1, uint storyUi = 0) => Shared.Of<ScriptTables>().Rows = (table, id) =>
        table == 27 && id is Flight or Missing or Second ? Row(id, id == Second ? hideRole : 1, storyUi) : [];

    /// <summary>Installs a story of two seconds, with a camera and an actor.</summary>
    void Install(string name, string actors = """
        , { "name": "hero", "position": [1, 2, 3], "StoryCreateActorNode": { "actorID": 5 } }
        """)
    {
        // The actors' text starts with its own comma, so leaving it empty still gives valid JSON.
        var template = $$"""
            { "name": "{{name}}", "Animator": { "controller": "story/{{name}}#controller" }, "children": [
              { "name": "cam", "StoryCamNode": { "fieldOfView": 25 } }{{actors}} ] }
            """;
        // The part after the # names an asset in the bundle, so these names must match the entries
        // installed below.
        var controller = $$"""{ "states": [{ "name": "play", "clip": "story/{{name}}#clip" }] }""";
        stage.Install($"story/{name}.bndl", ContentStage.Bundle($"story/{name}.bndl",
            (name, "template", Encoding.UTF8.GetBytes(template)),
            ("controller", "controller", Encoding.UTF8.GetBytes(controller)),
            ("clip", "clip", ClipFormat.Write(new AnimationClip { Length = 2 }))));
    }

    void Play(int loop, int node)
    {
        Stories.StartPlayStoryByID(Flight, loop, node, 0);
        // Loading takes at least a step, so the story cannot be playing right after the call.
        Assert.False(Stories.IsPlaying());
        stage.Game.Stage.StepUntil(Stories.IsPlaying);
        stage.Game.Step();
    }

    /// <summary>Plays a story for a second as the map's node.</summary>
    void PlayNode(int story)
    {
        new ActiveStoryDealer().ActiveStoryByID(new StoryVO { id = Node, storyId = story }, 0);
        stage.Game.Step(1);
    }

    void AssertEnded()
    {
        Assert.False(Stories.IsPlaying());
        Assert.Null(World.Find("flight"));
        Assert.Empty(Cast);
        // The camera was a child of the story's object. It has to be detached and still exist once
        // that object is gone.
        Assert.True(camera.Object.Exists() && camera.Transform.Parent == null);
    }
}
