/*
 * Covers tutorial cases away from the usual path: a lost connection, an idle or disobedient
 * player, keys instead of taps, and pointers that must hide and return. Some tests drive the
 * client directly, others let NewPlayer play up to the step in question. Pointed tells which
 * element the finger shows at that moment, and most checks wait for it to change.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>What <see cref="TaskChainTests"/>, whose player follows the finger, doesn't cover.</summary>
public sealed class TutorialTests : IDisposable
{
    /// <summary>
    /// Twenty frames a second keep the long runs short; some tests make the frames longer still.
    /// </summary>
    readonly WorldStage stage = new(static settings => settings with { Bots = 0 }) { FrameLength = 1 / 20.0 };

    /// <summary>
    /// Null while no finger is shown, which the tests use to check that it is hidden.
    /// </summary>
    static string? Pointed => NewPlayer.Finger?.Element;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Step_that_ends_while_the_connection_is_down_is_reported_after_the_reconnect()
    {
        var client = stage.Join("Mira", withTutorial: true);
        client.StepUntil(static () => Pointed == "walk");
        // Set before the cut, so that the connection stays away until the test allows it again.
        client.Network.IsDown = true;
        client.Network.Cut(serverNotices: true);
        // Ends the step as if the walk control had been released. The finger vanishes, but the
        // next one may come only after the reconnect.
        GuideLogicManager.Instance.OnTriggerRelease("home_view|walk");
        stage.Wait(1);
        Assert.Null(Pointed);

        client.Network.IsDown = false;
        client.StepUntil(static () => Pointed == "go");
    }

    [Fact]
    public void Hero_stays_on_their_feet_until_the_first_step_has_ended()
    {
        var client = stage.Join("Mira", withTutorial: true);
        // Longer than the 7 seconds within which the hero must start to think once the step has
        // ended, so the wait would reveal a hero who ignores the step.
        stage.Wait(8);
        Assert.Equal(("walk", false), (Pointed, ActorManager.Instance.Player!.IsThinking));
        client.Press(Key.S, 1);
        client.StepUntil(static () => ActorManager.Instance.Player!.IsThinking, seconds: 7);
    }

    [Fact]
    public void First_step_waits_for_a_player_who_leaves_the_game_alone()
    {
        stage.Join("Mira", withTutorial: true);
        // Long frames make the 200 seconds cheap: 1000 steps instead of 4000.
        stage.FrameLength = 0.2;
        stage.Wait(200);
        Assert.Equal("walk", Pointed);
    }

    [Fact]
    public void Keys_end_the_skill_step_and_the_tea_counts_down_until_it_can_be_claimed()
    {
        var player = new NewPlayer(stage, "Mira");
        player.PlayUntil(static () => Pointed == "go");
        // Only chat and settings are ready this early; the other four icons must still be missing.
        Assert.Equal(["chat", "settings"], Visible("bag", "wardrobe", "map", "chat", "settings", "gift"));
        // In slow frames, the delays of two steps that point at the same button may end together.
        stage.FrameLength = 0.2;
        player.PlayUntil(static () => Pointed == "next");
        Assert.True(IsExplained());
        // Back to short frames, so that the steps that follow are not passed over between two
        // frames.
        stage.FrameLength = 1 / 20.0;
        player.PlayUntil(static () => Pointed == Icons.Button("bag"));
        Assert.Equal("1 Bag", Icons.Caption("bag"));
        // The countdown has already begun at this step, with two to three minutes left.
        Assert.Matches(@"^Tea 02:\d\d$", Icons.Caption("gift"));

        player.PlayUntil(static () => Pointed == "skill_5");
        Assert.Equal("Bag", Icons.Caption("bag"));
        // The reward has a look too, but the wardrobe isn't open yet.
        Assert.Equal(0, PrivateField.Of<IconSettings>(MainIconManager.Instance).switchRedCount);
        // The finger points at the button, but the key for the same skill must end the step as
        // well.
        player.Client.Press(Key.D5, 0.1);
        player.Client.StepUntil(static () => Pointed == "go", seconds: 3);

        player.Client.TapIcon("gift");
        stage.FrameLength = 0.2;
        // The caption loses its clock when the time is up. In frames of 0.2 s, the wait takes at
        // most 850 steps.
        player.Client.StepUntil(static () => Icons.Caption("gift") == "Tea", seconds: 170);
        // Claiming puts the tea into the bag, and the icon must disappear afterwards.
        player.Client.Await<UpdatePackItemRsp>(() => player.Client.TapIcon("gift"));
        stage.Wait(1);
        Assert.Empty(Visible("gift"));
        Assert.Empty(player.Errors);
    }

    [Fact]
    public void Player_who_ignores_the_finger_is_pointed_on_from_where_they_are()
    {
        // This player does the tasks without the finger's help. After task 2 the finger must point
        // at the wardrobe, not at a step that was left behind.
        var player = new NewPlayer(stage, "Mira") { FollowsFinger = false };
        player.PlayUntil(static () => TaskManager.Instance.CheckFinishTaskByID(2));
        player.Client.StepUntil(static () => Pointed == Icons.Button("wardrobe"), seconds: 5);
        Assert.Empty(player.Errors);
    }

    [Fact]
    public void Pointer_in_the_wardrobe_shows_only_while_there_is_a_look_to_put_on()
    {
        var player = new NewPlayer(stage, "Mira");
        player.PlayUntil(static () => Pointed == "wear");
        // There is nothing to put on among the wings, so the finger hides; it must return with the
        // robes, which shows that the step hasn't ended.
        player.Client.Tap("wardrobe_view", "tab_wings");
        player.Client.StepUntil(static () => Pointed == null, seconds: 1);
        player.Client.Tap("wardrobe_view", "tab_robe");
        player.Client.StepUntil(static () => Pointed == "wear", seconds: 1);
    }

    [Fact]
    public void Pointer_for_the_cave_stays_there()
    {
        var client = stage.Join("Mira", withTutorial: true);
        // Task and position are changed on the server first; the reconnect then brings them to the
        // client before it accepts the task.
        stage.Simulation.SkipToTask(stage.Server.Player("Mira"), 4);
        stage.Character("Mira").Relocate(new Vector3(1, 0, 27));
        client.CutAndReconnect();
        client.Await<AcceptTaskRsp>(() => client.Send(new AcceptTaskReq { taskId = 4 }));
        client.StepUntil(static () => Pointed == "go");
        // Ends the step at the tracker without walking there, so that the pointer for the cave is
        // next.
        GuideLogicManager.Instance.OnTriggerRelease("task_tracker|go");
        // The second visit proves that leaving the cave only hides the pointer and doesn't finish
        // its step.
        for (var visit = 0; visit < 2; visit++)
        {
            client.ChangeMap(Cave);
            client.SkipStory();
            client.StepUntil(static () => Pointed == "auto", seconds: 5);
            client.ChangeMap(Valley);
            stage.Wait(1);
            Assert.NotEqual("auto", Pointed);
        }
    }

    [Fact]
    public void Pointer_at_an_icon_waits_until_a_dialogue_has_closed()
    {
        var player = new NewPlayer(stage, "Mira");
        player.PlayUntil(static () => Pointed == Icons.Button("bag"));
        // Opened through Lua, because the player wouldn't start a dialogue at this step.
        LuaManager.Instance.DoString("""
            local place = require("task_data").tasks[1].to.place
            require("tasks/dialogue").open({ npc = 1, place = place, lines = { { text = "npc.elder" } } })
            """);
        player.Client.WaitForPanel("dialogue_view");
        stage.Wait(1);
        Assert.Null(Pointed);
        player.Client.Tap("dialogue_view", "close");
        player.Client.StepUntil(static () => Pointed == Icons.Button("bag"), seconds: 1);
        Assert.Empty(player.Errors);
    }

    [Fact]
    public void Role_without_the_tutorial_has_all_icons_and_they_fold_in_the_cave()
    {
        // The gift is left out, since it belongs to the tutorial's tea. In the cave only the bag
        // stays unfolded.
        string[] all = ["bag", "wardrobe", "map", "ranking", "chat", "settings"];
        var client = stage.Join("Mira");
        stage.Wait(2);
        Assert.Null(Pointed);
        Assert.Equal(all, Visible(all));
        client.ChangeMap(Cave);
        stage.Wait(1);
        Assert.Equal(["bag"], Visible(all));
        Assert.Empty(client.Errors);
    }

    /// <summary>Whether a text box explains the finger.</summary>
    static bool IsExplained() => GuideLogicManager.Instance.ShowingGuideId is { } id
        && PrivateField.Of<GuideSteps>(GuideLogicManager.Instance).Find(id)?.GuideShow.textId > 0;

    /// <summary>
    /// Keeps the order of the arguments, so the result can be compared directly with a list in that
    /// order.
    /// </summary>
    static string[] Visible(params string[] icons) => Array.FindAll(icons, Icons.IsReady);
}
