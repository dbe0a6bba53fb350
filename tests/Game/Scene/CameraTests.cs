/*
 * Drives the camera manager through a simulated game and checks where the main camera ends up,
 * what it looks at and how wide it sees. A test usually prepares the map's camera nodes with a
 * dealer, picks a mode, changes the player, zoom, shakes or settings, steps frames and then reads
 * the camera's transform. EnterMap, Prepare and Shake hold the setup that the tests share. The
 * managers are singletons, so the stage has to exist before they are used and is disposed after
 * each test.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class CameraTests : IDisposable
{
    /// <summary>
    /// The follow camera sits at the player's position plus this offset while the zoom is zero. The
    /// record is shared by the tests, so variants are made with a copy.
    /// </summary>
    static readonly CameraVO Node = new() { id = 1, fieldOfView = 40, offsetPos = new Vector3(0, 10, -10) };

    readonly SceneStage stage = new();
    readonly Actor player;

    public CameraTests() => player = stage.AddPlayer();

    CamManager Cameras => stage.Cameras;

    Transform View => stage.Camera.Transform;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The rows show a zoom range of 10 that runs from offset (10, -10) to (3, -6) in y and z. A
    /// zoom of -5 is halfway, which gives 6.5 and -8, while 5 and -50 are clamped to the ends. The
    /// camera aims 1.5 above the player's position, hence 1.5 - y in the expected direction.
    /// </summary>
    [Theory]
    [InlineData(0, 10, -10)]
    [InlineData(5, 10, -10)]
    [InlineData(-5, 6.5f, -8)]
    [InlineData(-50, 3, -6)]
    public void Follow_camera_zooms_within_its_limits_and_looks_at_the_player(float zoom, float y, float z)
    {
        EnterMap();
        Cameras.DealZoomValue(zoom);
        player.Pos += Vector3.UnitX;
        stage.Step();

        AssertNear(player.Pos + new Vector3(0, y, z), View.Position);
        AssertNear(new Vector3(0, 1.5f - y, -z).Normalized(), View.Forward);
    }

    /// <summary>
    /// Dynamic view wins over riding, and riding wins over morphing, as the first three rows show.
    /// A ride camera stays as it is even with dynamic view on, and a story camera ignores all three
    /// settings.
    /// </summary>
    [Theory]
    [InlineData(ECamType.Follow, 1, 1, 1, ECamType.Dynamic)]
    [InlineData(ECamType.Follow, 0, 1, 1, ECamType.MorpFollow)]
    [InlineData(ECamType.MorpFollow, 0, 1, 0, ECamType.Follow)]
    [InlineData(ECamType.RideFollow, 1, 1, 0, ECamType.RideFollow)]
    [InlineData(ECamType.Dynamic, 0, 1, 0, ECamType.RideFollow)]
    [InlineData(ECamType.Story, 1, 1, 1, ECamType.Story)]
    public void Players_state_picks_the_mode(ECamType from, int dynamicView, int riding, int morphed, ECamType expected)
    {
        Cameras.ChangeCamMode(from);
        GameSetting.SetUseDynamicView(dynamicView);
        GameSetting.SetRideState(riding);
        GameSetting.SetMorph(morphed);
        stage.Step();

        Assert.Equal(expected, Cameras.GetCurrentCamType());
    }

    /// <summary>
    /// The angle moves by 0.3 a frame from the node's 40. Fourteen steps give 44.2, where it stops
    /// although 31 frames have passed, and the first frame after dismounting gives 43.9. The steps
    /// of the table depend on each other, so their order matters.
    /// </summary>
    [Fact]
    public void Field_of_view_opens_while_riding_and_narrows_afterwards()
    {
        SetConstant(70102, "10");
        EnterMap();
        (int, int, float)[] steps = [(1, 1, 40.3f), (1, 30, 44.2f), (0, 1, 43.9f), (0, 30, 40)];
        foreach (var (riding, frames, expected) in steps)
        {
            GameSetting.SetRideState(riding);
            stage.Step(frames);
            Assert.Equal(expected, stage.Camera.FieldOfView, 0.01f);
        }
    }

    /// <summary>
    /// Without a prepared node or a value in the map's row the camera keeps its 60. Once the row
    /// says 50, that value beats the 40 of the node that EnterMap supplies.
    /// </summary>
    [Fact]
    public void Field_of_view_of_the_maps_row_wins_and_none_at_all_changes_nothing()
    {
        Cameras.ChangeCamMode(ECamType.Follow);
        stage.Step(10);
        Assert.Equal(60, stage.Camera.FieldOfView);

        stage.SetMap(static row => row.fieldOfView = 50);
        EnterMap();
        stage.Step();
        Assert.Equal(50, stage.Camera.FieldOfView);
    }

    /// <summary>
    /// Fully zoomed in, a shake has half its strength: the first moves the camera by 1/2 along the
    /// world's x axis, and the second by 2/2 along the camera's own forward axis.
    /// </summary>
    [Fact]
    public void Shakes_add_up_scale_with_the_zoom_and_end()
    {
        EnterMap();
        Cameras.DealZoomValue(-50);
        stage.Step();
        var rest = View.Position;
        // A duration of zero still shows for one frame, so this shake counts in the first step and
        // is gone in the second.
        Cameras.SendShakeInstance(Shake(seconds: 0));
        var forward = new AnimationCurve(new Keyframe(0, 2));
        Cameras.SendShakeInstance(Shake(seconds: 9) with { xCurve = null, zCurve = forward, localByCamera = true });

        stage.Step();
        AssertNear(rest + (Vector3.UnitX / 2) + View.Forward, View.Position);
        stage.Step();
        AssertNear(rest + View.Forward, View.Position);
        // Entering the map again drops the running nine-second shake and the zoom, so the camera
        // is back at the plain offset.
        EnterMap();
        stage.Step();
        AssertNear(player.Pos + Node.offsetPos, View.Position);
    }

    /// <summary>
    /// An effect id of 0 fires without a matching effect, 7 fires because it is in the list, and 8
    /// does not. The strength is 0.6 at a distance of 6 and nothing at 20.
    /// </summary>
    [Theory]
    [InlineData(0, 6, 0.6f)]
    [InlineData(7, 6, 0.6f)]
    [InlineData(0, 20, 0)]
    [InlineData(8, 6, 0)]
    public void Shake_track_fires_once_and_fades_with_the_casters_distance(int boundEffect, float distance, float strength)
    {
        EnterMap();
        stage.Step();
        var rest = View.Position;
        var caster = new Actor(9) { Pos = player.Pos + (Vector3.UnitZ * distance) };
        var curve = new AnimationCurve(new Keyframe(0, 1), new Keyframe(9, 1));
        var track = new BaseCamShake(caster, [new CamShakeVO { delayTime = 0.5f, belongskillID = boundEffect, xCurve = curve }]);
        track.Start();

        // The time adds up over the calls: 0.4 is still short of the delay of 0.5, and 0.6 passes
        // it. The duplicate 7 and the third call must not fire the shake again, or the shift would
        // be 1.2 or more.
        track.OnProcess(0.4f, null);
        stage.Step();
        AssertNear(rest, View.Position);
        track.OnProcess(0.2f, [7, 7]);
        track.OnProcess(0.2f, [7]);
        stage.Step(3);
        AssertNear(rest + (Vector3.UnitX * strength), View.Position);
    }

    /// <summary>
    /// Start arms the track anew after End, and End leaves the running shake alone. Both casts
    /// therefore add up to a shift of 2, at full strength because the caster is the player.
    /// </summary>
    [Fact]
    public void Every_cast_shakes_the_camera()
    {
        EnterMap();
        stage.Step();
        var rest = View.Position;
        var curve = new AnimationCurve(new Keyframe(0, 1), new Keyframe(9, 1));
        var track = new BaseCamShake(player, [new CamShakeVO { xCurve = curve }]);
        for (var cast = 0; cast < 2; cast++)
        {
            track.Start();
            track.OnProcess(0.1f, null);
            track.End();
        }
        stage.Step();
        AssertNear(rest + (Vector3.UnitX * 2), View.Position);
    }

    /// <summary>
    /// The type of the level is set before Prepare. The resting place is taken before the player
    /// moves, which proves that this camera does not follow.
    /// </summary>
    [Fact]
    public void Duel_camera_stands_still_and_returns_after_a_shake()
    {
        LevelManager.Instance.CurDupType = EdupTypeECont.Robot;
        Prepare(new CameraDealer());
        var rest = player.Pos + Node.offsetPos;
        player.Pos += Vector3.One;
        Cameras.SendShakeInstance(Shake(seconds: 0.04f));

        // Here each frame shifts the camera on from its last position. Frames end at about 0.017,
        // 0.033 and 0.05 seconds, and the one that passes 0.04 still counts, so three shifts of 1
        // add up to 3 before the camera returns.
        stage.Step(3);
        AssertNear(rest + new Vector3(3, 0, 0), View.Position);
        stage.Step(2);
        AssertNear(rest, View.Position);
    }

    /// <summary>
    /// The constant holds the position in its first three numbers and the Euler angles in the last
    /// three. The static dealer places the camera within Prepare, so its position is checked
    /// without a step.
    /// </summary>
    [Fact]
    public void Configured_camera_comes_from_the_constant_or_the_node_and_ignores_shakes()
    {
        SetConstant(94908, "[10,20,30,40,50,60]");
        LevelManager.Instance.CurrentDupID = 4105;
        Prepare(new CameraDealer());
        Cameras.SendShakeInstance(Shake(seconds: 1));
        stage.Step();
        AssertNear(new Vector3(10, 20, 30), View.Position);
        AssertNear(new Vector3(40, 50, 60), View.Euler);

        Prepare(new CameraStaticDealer());
        AssertNear(new Vector3(7, 8, 9), View.Position);
    }

    /// <summary>
    /// Changing to the story mode keeps the parent. Destroy on a dealer that was never prepared is
    /// enough to detach the camera and reset the mode.
    /// </summary>
    [Fact]
    public void Camera_that_a_story_carries_is_detached_when_the_map_is_left()
    {
        var marker = stage.Game.App.World.Create("marker").Transform;
        EnterMap();
        View.SetParent(marker);
        Cameras.ChangeCamMode(ECamType.Story);
        Assert.Same(marker, View.Parent);

        new CameraDealer().Destroy();
        Assert.Equal((ECamType.None, null), (Cameras.GetCurrentCamType(), View.Parent));
    }

    /// <summary>
    /// The 300 frames let the camera settle, so that any difference afterwards comes from the
    /// story. ReturnToMap has to undo the parent, the position and the angle of 25 that AttachTo
    /// brought.
    /// </summary>
    [Fact]
    public void Dynamic_camera_continues_from_where_a_story_took_it()
    {
        EnterMap();
        GameSetting.SetUseDynamicView(1);
        stage.Step(300);
        var (position, fieldOfView) = (View.Position, stage.Camera.FieldOfView);
        Cameras.ChangeCamMode(ECamType.Story);
        stage.Camera.AttachTo(stage.Game.App.World.Create("node").Transform, 25);

        Cameras.ReturnToMap();
        stage.Step();
        AssertNear(position, View.Position);
        Assert.Equal((null, fieldOfView), (View.Parent, stage.Camera.FieldOfView));
    }

    /// <summary>
    /// Wherever it starts, the camera settles 7 above the player, and 11.2 behind when there is no
    /// target. The row with a start of 0 begins straight above the player. With a target 10 ahead
    /// it stands 6 behind and aims at the point midway between both, 1 above the player's height.
    /// </summary>
    [Theory]
    [InlineData(20, 0, -11.2f)]
    [InlineData(0, 0, -11.2f)]
    [InlineData(20, 10, -6)]
    public void Dynamic_camera_drifts_to_frame_the_player_and_the_target(float startBehind, float targetAhead, float z)
    {
        stage.SetMap(static map => map.fieldOfView = 35);
        Cameras.ChangeCamMode(ECamType.Follow);
        var start = View.Position = player.Pos + new Vector3(0, 3, -startBehind);
        var ahead = Vector3.UnitZ * targetAhead;
        if (targetAhead > 0)
        {
            var monster = ActorManager.Instance.CreateMonster(7, null, player.Pos + ahead, 0);
            monster.ActEntity = stage.Game.App.World.Create("monster");
            monster.IsEntityCreated = true;
            monster.Trans!.Position = monster.Pos;
            BattleTargetManager.Instance.Init();
            NotificationManager.Instance.PostMessage(ENotificationInfo.atkmodechange, 1.0);
            BattleTargetManager.Instance.HandSelectLockedTarget(monster);
        }
        GameSetting.SetUseDynamicView(1);
        stage.Step();
        // The first frame must move the camera, but by no more than 1, so that the change of mode
        // is a drift and not a jump.
        Assert.InRange(Vector3.Distance(start, View.Position), 0.01f, 1);

        stage.Step(300);
        AssertNear(player.Pos + new Vector3(0, 7, z), View.Position);
        AssertNear((player.Pos + (ahead / 2) + Vector3.UnitY - View.Position).Normalized(), View.Forward);
    }

    /// <summary>
    /// The player moves half a unit in each step of 0.1, which is why the frame is run by hand here
    /// instead of through the stage's own Step. A viewport X of 0.5 is the middle of the picture.
    /// </summary>
    [Fact]
    public void Dynamic_camera_keeps_a_running_player_in_view_at_a_low_frame_rate()
    {
        EnterMap();
        GameSetting.SetUseDynamicView(1);
        stage.Step(300);
        for (var i = 0; i < 30; i++)
        {
            player.Pos += Vector3.UnitX / 2;
            stage.Game.Step(0.1);
            Cameras.LateUpate();
            Assert.InRange(stage.Camera.WorldToViewport(player.Pos + Vector3.UnitY).X, 0.3f, 0.7f);
        }
    }

    [Fact]
    public void Bloom_needs_a_high_display_level_a_shown_camera_and_a_living_player()
    {
        // The replacement takes over the main tag once the first camera is gone. From here on the
        // stage's own Camera property refers to the destroyed one.
        stage.Camera.Object.DestroyNow();
        var camera = stage.Game.App.World.Create("camera").Add<Camera>();
        camera.Tag = Camera.MainTag;
        // Each change builds on the state left by those before it: the relive view, for example,
        // can only switch the bloom off because the camera was shown again just before.
        var bloom = camera.Object.Add<BloomEffect>();
        (Action Change, bool Blooms)[] steps =
        [
            (() => GlobalLOD.ChangeLODLevel(4), true),
            (Cameras.HideMainCam, false),
            (Cameras.ShowMainCam, true),
            (() => NotificationManager.Instance.PostCommand(NoticeCommand.ReliveViewOpen), false),
            (() => NotificationManager.Instance.PostCommand(NoticeCommand.ReliveViewClose), true),
            (GlobalLOD.ReduceLod, false),
        ];
        foreach (var (change, blooms) in steps)
        {
            change();
            Assert.Equal(blooms, bloom.Enabled);
        }
        Assert.Equal(300, stage.Game.App.RenderPipeline.MaximumDetail);
    }

    /// <summary>
    /// The effect stays at the origin, so the direction to the camera at (5, 5, 0) is (1, 1, 0)
    /// normalized. Locking y drops the height and leaves (1, 0, 0).
    /// </summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Effect_faces_the_camera(bool lockY, float rise)
    {
        View.Position = new Vector3(5, 5, 0);
        var effect = stage.Game.App.World.Create("glow").Add<FXFaceCam>();
        effect.lockY = lockY;
        stage.Step(2);

        AssertNear(new Vector3(1, rise, 0).Normalized(), effect.Transform.Forward);
    }

    static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.01f, $"Expected {expected}, but was {actual}.");

    /// <summary>
    /// Both kinds of node are handed over, and the dealer decides which it uses. The second follow
    /// node has an angle of 99, so a test would notice if it were taken instead of the first.
    /// </summary>
    static void Prepare(AbstractDupInfoDealer dealer)
    {
        CameraStaticVO fixedNode = new() { id = 3, fieldOfView = 30, pos = new Vector3(7, 8, 9) };
        var ignored = Node with { id = 2, fieldOfView = 99 };
        dealer.Init(new CopyVOData { camVOArray = [Node, ignored], CameraStaticVOArray = [fixedNode] });
        dealer.Prepare();
    }

    void SetConstant(uint id, string text) =>
        stage.LoadTables(ConstTable.LoadData, new ConstECont_Assemble { constEContList = { new() { id = id, content = text } } });

    void EnterMap()
    {
        Prepare(new CameraDealer());
        Cameras.ChangeCamMode(ECamType.Follow);
    }

    /// <summary>
    /// The curve has a single key and stays at 1, so the shake is a constant shift along x from the
    /// current time on.
    /// </summary>
    CamShakeData Shake(float seconds) =>
        new() { startTime = stage.Game.App.Clock.Time, lastTime = seconds, strongValue = 1, xCurve = new(new Keyframe(0, 1)) };
}
