/*
 * Checks how touches on the battle screen become steering, zooming, walking and picking actors.
 * The constructor builds the scene in order: panel, main camera, navmesh, player, then EnterScene,
 * which brings up the joystick panel. The tests press, move and release fingers on the stage and
 * read the outcome from the player controller, the panel or the recorded taps. Some ask the
 * ScreenCastRay directly, which turns pixels into ground points and actors.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class JoystickTests : IDisposable
{
    static readonly Vector3 Start = new(5, 1, -5);

    readonly PanelStage stage = new();
    readonly List<object?> taps = [];
    readonly Camera camera;
    readonly Actor player;
    readonly UICompInstance panel;

    /// <summary>The base and the knob are both 100 pixels wide, so the dead zone and the rim end at 50.</summary>
    public JoystickTests()
    {
        stage.Install("joystrick", PanelStage.Element("image_1", "joystrict_bg", PanelStage.Image),
            PanelStage.Element("image_1", "joystrick", PanelStage.Image), PanelStage.Element("button_1", "jst_light"));
        camera = stage.App.World.Create("camera").Add<Camera>();
        camera.Tag = Camera.MainTag;
        camera.Transform.Position = Start + new Vector3(0, 4, -10);
        NavmeshManager.Instance.NavFinish("field", new NavmeshVOData { serializer = NavmeshManagerTests.Field });
        player = AddModel(ActorManager.Instance.CreatePlayer(1, null, Start, 0));
        PlayerIToAController.Instance.ChangeModel(EPlayerInputModel.OnLineBattle);
        NotificationManager.Instance.AddMessage(ENotificationInfo.JoyStickClick, (_, pos) => taps.Add(pos));
        BattleInputManager.Instance.EnterScene();
        panel = UICompInstanceManager.Instance.GetUsingUIPanel("joystrick")!;
        // The panel object exists at once but loads over several frames, and its elements can't be
        // checked before that.
        stage.Stage.StepUntil(() => panel.IsLoaded);
        stage.Stage.Step(frames: 60);
    }

    static Vector3 Steering => PlayerIToAController.Instance.JoyStrickInWorldDir;

    /// <summary>
    /// Looked up by name in the UI tree, so it only works after the constructor has entered the
    /// scene.
    /// </summary>
    ScreenCastRay Receiver => UIRoot.Instance.Transform.Find("ScreenCastRay")!.Object.Get<ScreenCastRay>()!;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Drag_steers_beyond_the_dead_zone_and_keeps_the_knob_on_the_rim()
    {
        stage.Press(300, 400);
        Assert.False(panel.IsPanelShowing);
        stage.Move(350, 400);
        Assert.True(panel.IsPanelShowing);
        // At 50 pixels from the press the finger is on the edge of the dead zone: the stick
        // appears but doesn't steer yet.
        Assert.Equal(Vector3.Zero, Steering);

        stage.Move(100, 400);
        Assert.True(Steering.Near(-Vector3.UnitX));
        // The finger is 200 pixels to the left, but the knob stops at the rim: 300 - 50 = 250.
        Assert.Equal(new Vector2(250, 400), panel.GetPosByID("joystrick"));
        Assert.True(panel.GetElement("jst_light")!.Transform.Up.Near(-Vector3.UnitX));
        // Only 10 pixels from the press, yet this steers. The dead zone matters until the drag has
        // left it once, not afterwards.
        stage.Move(310, 400);
        Assert.True(Steering.Near(Vector3.UnitX));

        stage.Release(310, 400);
        Assert.Equal((false, Vector3.Zero, 0), (panel.IsPanelShowing, Steering, taps.Count));
    }

    [Fact]
    public void Held_stick_makes_no_garbage()
    {
        player.ActData.MoveSpeed = 5;
        stage.Press(300, 400);
        stage.Move(200, 400);
        // A first round takes the one-time allocations, such as caches and growing buffers, so
        // that the second measures only the steady state.
        Steer();

        var before = GC.GetAllocatedBytesForCurrentThread();
        Steer();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Steer()
        {
            for (var frame = 0; frame < 100; frame++)
            {
                InputManager.Instance.Update();
                player.ActKeyFrameQueue.Update();
            }
        }
    }

    [Fact]
    public void Second_finger_turns_steering_into_a_pinch()
    {
        var zoom = 0f;
        InputManager.Instance.RegistZoomEvent(step => zoom += step);
        stage.Press(300, 400);
        stage.Move(200, 400);
        stage.Press(400, 400, finger: 1);
        stage.Move(472, 400, finger: 1);
        Assert.Equal((false, Vector3.Zero), (panel.IsPanelShowing, Steering));
        // The fingers go from 200 to 272 pixels apart. Spreading them by 72 adds up to -1.5, so
        // moving apart gives negative steps.
        Assert.Equal(-1.5f, zoom, 0.001f);

        stage.Release(472, 400, finger: 1);
        stage.Release(200, 400);
        // Neither finger's release may count as a tap, or the player would walk off after a zoom.
        Assert.Empty(taps);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void Tap_walks_to_the_ground_under_the_finger_even_if_it_slips(float slip)
    {
        var goal = new Vector3(3, 1, 4);
        var pixel = camera.WorldToScreen(goal);
        // The finger lands up to 3 pixels beside the goal and slides onto it, which is well inside
        // the dead zone and so remains a tap.
        stage.Press(pixel.X - slip, pixel.Y);
        stage.Move(pixel.X, pixel.Y);
        stage.Release(pixel.X, pixel.Y);
        // The tap only sets the destination. The path is read after the player's next update.
        player.Update();

        Assert.False(panel.IsPanelShowing);
        Assert.InRange(Vector3.Distance(goal, player.NavAgent!.Path!.Last()), 0, 0.1f);
    }

    [Fact]
    public void Tap_beyond_the_mesh_leads_to_its_edge_and_a_tap_on_the_sky_nowhere()
    {
        Assert.InRange(Receiver.FindPointOnGround(camera.WorldToScreen(new Vector3(5, 1, 40)).Xy()).Z, 9, 10);
        // The zero vector is the answer when there is no ground under the pixel.
        Assert.Equal(Vector3.Zero, Receiver.FindPointOnGround(new Vector2(360, 1000)));
    }

    [Fact]
    public void Nearest_living_actor_under_the_finger_is_picked()
    {
        // The three stand at z = 7, 6 and 5 with the camera at z = -15, so the last is nearest. It
        // is dead, which leaves the one at z = 6.
        var monsters = Enumerable.Range(2, 3)
            .Select(i => AddModel(ActorManager.Instance.CreateMonster((uint)i, null, new Vector3(5, 1, 9 - i), 0))).ToArray();
        monsters[2].IsDead = true;
        // Models are 2 high and stand on y = 1, so y = 2 aims at the middle of the body.
        var pixel = camera.WorldToScreen(new Vector3(5, 2, 6)).Xy();

        Assert.Same(monsters[1], Receiver.FindIfClickActor(EActorType.Monster, pixel));
        Assert.Null(Receiver.FindIfClickActor(EActorType.Monster, pixel + new Vector2(60, 0)));
    }

    [Fact]
    public void Actor_that_straddles_the_camera_plane_is_not_picked()
    {
        camera.Transform.Forward = new Vector3(0, -1, 1);
        // The camera is at (5, 5, -15) and looks down at 45 degrees. The monster's feet are 4
        // below and 3 behind it, in front of the camera plane, but its head is 2 below and 3
        // behind, which is behind the plane. Projecting such a body gives no usable screen area.
        AddModel(ActorManager.Instance.CreateMonster(2, null, Start + new Vector3(0, 0, -13), 0));
        Assert.Null(Receiver.FindIfClickActor(EActorType.Monster, new Vector2(360, 640)));
    }

    /// <summary>
    /// 128 pixels is the last distance that counts. A second tap after 0.31 seconds is too late,
    /// and one with no time in between is not a double tap either.
    /// </summary>
    [Theory]
    [InlineData(0.2, 128, true)]
    [InlineData(0.2, 129, false)]
    [InlineData(0.31, 0, false)]
    [InlineData(0, 0, false)]
    public void Double_tap_is_close_in_time_and_position(double seconds, float pixels, bool expected)
    {
        var second = new Vector2(300 + pixels, 400);
        Receiver.DealClickScreenEvent(new Vector2(300, 400));
        if (seconds > 0) stage.Stage.Step(seconds / 10, frames: 10);
        Assert.Equal(expected, Receiver.IsDoubleClick(second));
    }

    [Fact]
    public void Destroy_leaves_no_touch_area_behind()
    {
        // The constructor has already entered the scene, so this is a second entry, and a single
        // Destroy has to clean up after both.
        BattleInputManager.Instance.EnterScene();
        BattleInputManager.Instance.Destroy();
        stage.Stage.Step();
        // DEPTH_MAX is the answer when no touch area is active.
        Assert.Equal(UISelectionDepth.DEPTH_MAX, InputManager.Instance.GetMaxActiveUILevel());
    }

    static Actor AddModel(Actor actor)
    {
        // The pending model request is dropped first, as the actor gets a test model instead.
        ActorManager.Instance.RemoveEntityCreateRequest(actor);
        MotionContent.GiveModel(actor);
        actor.ActData.Height = 2;
        actor.ActData.Radius = 0.5f;
        // Not a no-op: it runs the position setter again now that the actor has a model.
        actor.Pos = actor.Pos;
        return actor;
    }
}
