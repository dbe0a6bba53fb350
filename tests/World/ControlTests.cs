/*
 * Tests what moves the player and the camera, and how open pages and cards keep input from the
 * world behind them. Each test builds its own WorldStage, joins one or two clients, sends them
 * window events, taps or Lua calls, lets the stage run and compares positions from before and
 * after. Where two clients play, the singletons read directly are the walker's, and the watcher's
 * are reached through its Get.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Server;

namespace Vorn.World.Tests;

/// <summary>One client walks the valley with real input events while another watches.</summary>
public sealed class ControlTests
{
    static Actor Player => ActorManager.Instance.Player!;

    [Fact]
    public void Stick_keys_taps_and_travel_move_the_player_for_everyone()
    {
        using var stage = new WorldStage();
        var (walker, watcher) = (stage.Join("Mira"), stage.Join("Bo"));
        stage.Wait(1);
        // The watcher needs the GUID to find this actor, since Player read in its world would be
        // its own.
        var (uid, last) = (Player.GUID, Player.Pos);

        // The press gets a frame of its own before the pointer moves 100 units along Y. The
        // pointer then stays down for a second, and the release ends the walk.
        walker.Push(new WindowEvent(WindowEventKind.PointerPressed, 300, 500));
        stage.Step();
        walker.Push(new WindowEvent(WindowEventKind.PointerMoved, 300, 600));
        stage.Wait(1);
        walker.Push(new WindowEvent(WindowEventKind.PointerReleased, 300, 600));
        AssertWalkWasSeen();

        walker.Press(Key.S, 1);
        AssertWalkWasSeen();

        walker.Tap(100, 700);
        stage.Wait(0.2);
        walker.Tap(620, 700);
        stage.Wait(0.2);
        // The goal is read after the second tap, so the walk must end where the path of that
        // moment leads.
        var goal = Player.NavAgent!.Path!.Last();
        walker.StepUntil(() => Vector3.Distance(Player.Pos, goal) < 0.1f, seconds: 10);
        AssertWalkWasSeen();

        const int Elder = 30;
        StaticModuleFunc.AddNavigationTask([LevelManager.Instance.CurrentDupID, Elder, 0], null, 0, false);
        walker.StepUntil(static () => !StaticModuleFunc.IsNav());
        // The end of the navigation doesn't prove an arrival, so the distance to the target is
        // checked as well.
        Assert.True(StaticModuleFunc.IsNearby(Elder));
        Assert.Empty(walker.Errors.Concat(watcher.Errors));

        // Measures the way since the previous call and then moves `last` on, so there must be one
        // call after each walk. The wait lets the watcher catch up. At least 1 m proves a walk,
        // and at most 20 m rules out a jump across the map.
        void AssertWalkWasSeen()
        {
            stage.Wait(1);
            Assert.InRange(Vector3.Distance(last, Player.Pos), 1, 20);
            last = Player.Pos;
            Assert.InRange(Vector3.Distance(last, watcher.Get(() => ActorManager.Instance.GetActorByUID(uid)!.Pos)), 0, 0.5f);
        }
    }

    [Fact]
    public void Page_stops_a_held_key_and_blocks_the_keys_until_it_closes()
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        client.StepUntil(static () => Icons.IsReady("settings"));
        // No release follows, so it is the page that has to end this walk.
        client.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: Key.S));
        stage.Wait(0.3);
        LuaManager.Instance.DoString("require('pages/settings').open()");
        stage.Wait(0.1);
        // Taken while S still counts as held. Any later movement, from the old press or the new
        // one, breaks the exact comparison below.
        var stop = Player.Pos;
        client.Press(Key.S, 0.5);
        Assert.Equal((stop, Vector3.Zero), (Player.Pos, PlayerIToAController.Instance.JoyStrickInWorldDir));

        client.Tap("settings_view", "close");
        client.Press(Key.W, 0.5);
        // The difference is signed, so a walk in the wrong direction fails just as standing still
        // does.
        Assert.InRange(Player.Pos.Z - stop.Z, 1, 5);
        Assert.Empty(client.Errors);
    }

    [Fact]
    public void Page_that_fails_to_open_closes_and_leaves_the_keys_active()
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        (string Setup, string Panel)[] faults =
        [
            ("self:element('Button', 'nope')", "settings_view"),
            ("self:attach('chat_view', function(part) part:focus('nope') end)", "chat_view"),
        ];
        // The first setup fails in the page itself and the second in a panel attached to it. The
        // error must name the panel at fault, yet it is the page that must be closed in both
        // cases.
        foreach (var (setup, panel) in faults)
        {
            LuaManager.Instance.DoString($"require('ui/screen').open('settings_view', function(self) {setup} end)");
            client.StepUntil(() => client.Errors.Any());
            Assert.Matches($"^The panel {panel} failed to open.* 'nope'", Assert.Single(client.Errors));
            Assert.False(Panels.IsOpen("settings_view"));
            // The next round waits for any error and then accepts exactly one, so this one has to
            // go first.
            client.Lines.Clear();
        }
        // This call gets no check of its own. The walk below shows that neither it nor the two
        // faults have left the keys blocked.
        LuaManager.Instance.DoString("require('ui/screen').open('missing_view', function() end)");
        stage.Wait(0.5);

        var start = Player.Pos;
        client.Press(Key.S, 0.5);
        Assert.NotEqual(start, Player.Pos);
    }

    [Fact]
    public void Tap_on_a_card_does_not_walk_the_player_to_the_ground_behind_it()
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        client.WaitForPanel("player_card");
        stage.Wait(1);
        var start = Player.Pos;
        foreach (var (panel, element) in new[] { ("player_card", "portrait"), ("player_card", "life"), ("small_map", "name") })
        {
            client.Tap(panel, element);
            stage.Wait(0.5);
            // The element is part of both tuples only so that a failure tells which tap moved the
            // player.
            Assert.Equal((element, start), (element, Player.Pos));
        }
        // Shows that the card does receive taps; otherwise the loop above would also pass with
        // dead elements.
        client.Tap("player_card", "mode");
        client.StepUntil(static () => Player.ActData.PKMode != 1);
    }

    [Fact]
    public void Double_click_on_a_pages_close_button_does_not_open_the_map_behind_it()
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        client.TapIcon("settings");
        client.WaitForPanel("settings_view");
        // Read while the page is open, because the later taps go to the same point after it has
        // closed.
        var button = Panels.Bounds("settings_view", "close").Center;
        client.Tap(button.X, button.Y);
        // The first tap has closed the page, so this one meets what lies behind the button.
        client.Tap(button.X, button.Y, isDoubleClick: true);
        stage.Wait(1);
        Assert.False(Panels.IsOpen("big_map"));
        // A plain tap at the same point does open the map, which proves that the double click was
        // ignored and didn't just miss.
        client.Tap(button.X, button.Y);
        client.WaitForPanel("big_map");
    }

    [Fact]
    public void Wheel_over_the_scene_zooms_in()
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        stage.Wait(1);
        var before = CameraDistance();

        // Puts the pointer over the scene first, since the wheel event itself brings no position.
        client.Push(new WindowEvent(WindowEventKind.PointerMoved, 360, 640));
        client.Push(new WindowEvent(WindowEventKind.Wheel, Y: 5));
        stage.Wait(0.5);

        // A distance of 10 must shrink to between 3 and 9.
        Assert.InRange(CameraDistance() / before, 0.3f, 0.9f);

        static float CameraDistance() => Vector3.Distance(CamManager.Instance.MainCam!.Transform.Position, Player.Pos);
    }

    [Fact]
    public void Walk_round_a_rock_stays_on_the_mesh_and_ends_at_the_same_place_for_the_watcher()
    {
        using var stage = new WorldStage(static settings => settings with { CreaturesWander = false });
        var (walker, watcher) = (stage.Join("Mira"), stage.Join("Bo"));
        stage.Wait(1);
        var ground = stage.Server.Player("Mira").Visit!.Map.Ground;
        var (uid, start) = (Player.GUID, Player.Pos);
        // The leaning slabs of valley.layout, between the first born point and the meadow.
        var rock = new Vector3(-3.2f, start.Y, -6.3f);
        // Lies 20.5 m from the start in the direction of the rock, moved to the nearest point of
        // the mesh. The straight way therefore leads through the rock and the player has to go
        // round it.
        var goal = ground.Nearest(start + ((rock - start).Normalized() * 20.5f))!.Value;
        List<Vector3> walked = [], seen = [];

        PlayerIToAController.Instance.ClickGround(goal);
        // The condition itself records both positions, so it adds a point each time it is
        // evaluated.
        stage.StepUntil(() => Record().DistanceTo(goal) < 0.1f, seconds: 15);
        // One more second, for example 30 frames of 1/30 s, lets the watcher's copy arrive as
        // well.
        for (var frame = 0; frame < Math.Round(1 / stage.FrameLength); frame++)
        {
            stage.Step();
            Record();
        }

        Assert.InRange(start.DistanceTo(Player.Pos), 20, 21);
        Assert.InRange(Vector3.Distance(walked[^1], seen[^1]), 0, 0.5f);
        foreach (var track in new[] { walked, seen })
        {
            // The closest point of the track must be neither inside the rock nor far off on a
            // needless detour.
            Assert.InRange(track.Min(point => point.DistanceTo(rock)), 0.5f, 2);
            Assert.InRange(track.Max(point => Vector3.Distance(point, ground.Nearest(point)!.Value)), 0, 0.1f);
        }
        Assert.Empty(walker.Errors.Concat(watcher.Errors));

        Vector3 Record()
        {
            walked.Add(Player.Pos);
            seen.Add(watcher.Get(() => ActorManager.Instance.GetActorByUID(uid)!.Pos));
            return Player.Pos;
        }
    }
}
