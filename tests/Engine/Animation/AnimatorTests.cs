/*
 * Drives animators over the small hierarchy figure > hips > hand, which is built in a fresh stage
 * for each test. Expected values come from one clip shape that moves a node 5 units along x per
 * second for two seconds, so a position also tells the clip time. Update advances an animator by
 * hand, in seconds, while Step runs stage frames, which also move enabled animators. Tests that
 * use both disable the animator before the first Update.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class AnimatorTests : IDisposable
{
    readonly Stage stage = new();
    readonly SceneObject root, hips, hand;

    public AnimatorTests()
    {
        root = stage.World.Create("figure");
        hips = stage.World.Create("hips", root.Transform);
        hand = stage.World.Create("hand", hips.Transform);
        // A rest position other than zero tells a return to rest from a reset to the origin.
        hand.Transform.LocalPosition = new Vector3(0, 7, 0);
    }

    float HipsX => hips.Transform.LocalPosition.X;

    public void Dispose() => stage.Dispose();

    /// <summary>Moves a node from x = 0 to x = 10 in two seconds.</summary>
    static AnimationClip Slide(string path, bool loop = false) => new()
    {
        Length = 2,
        Loop = loop,
        Transforms = [new TransformTrack(path) { Positions = [new(0, Vector3.Zero), new(2, new Vector3(10, 0, 0))] }],
    };

    /// <summary>
    /// The first state given plays until a test calls Play or CrossFade.
    /// </summary>
    Animator Add(params AnimatorState[] states)
    {
        var animator = root.Add<Animator>();
        animator.Controller = new AnimatorController(states);
        return animator;
    }

    /// <summary>
    /// Clip time is seconds times speed: in the last row 0.5 s at speed 2 is 1 s, so x = 5 and the
    /// normalized time is 1 / 2. Normalized time is neither wrapped nor clamped: after 5 s it is
    /// 2.5 with and without looping, while the pose wraps to 1 s or holds at x = 10.
    /// </summary>
    [Theory]
    [InlineData(false, 1, 0.5f, 2.5f, 0.25f)]
    [InlineData(false, 1, 5, 10, 2.5f)]
    [InlineData(true, 1, 5, 5, 2.5f)]
    [InlineData(true, 2, 0.5f, 5, 0.5f)]
    public void Clips_loop_or_hold_while_normalized_time_grows(bool loop, float speed, float seconds, float x, float normalized)
    {
        var animator = Add(new AnimatorState("walk", Slide("hips", loop), speed));
        animator.Update(seconds);
        Assert.Equal((x, normalized), (HipsX, animator.CurrentState.NormalizedTime));
    }

    [Fact]
    public void Disabled_animator_moves_only_when_stepped()
    {
        var animator = Add(new AnimatorState("walk", Slide("hips")));
        stage.Step(0.1, frames: 2);
        var before = HipsX;
        Assert.True(before > 0);
        animator.Enabled = false;
        stage.Step(0.1);
        Assert.Equal(before, HipsX);
        animator.Play("walk", 0.5f);
        // Zero time still applies the pose, even on a disabled animator.
        animator.Update(0);
        Assert.Equal(5, HipsX);
    }

    [Fact]
    public void Channels_of_an_earlier_state_return_to_rest_and_others_are_left_alone()
    {
        var animator = Add(new("wave", Slide("hips/hand")), new("walk", Slide("hips")), new("odd", Slide("no/such")));
        animator.Update(1);
        hand.Transform.LocalScale = new Vector3(3);
        animator.Play("walk");
        animator.Play("missing");
        animator.Update(1);
        Assert.True(animator.CurrentState.IsName("walk"));
        Assert.Equal((5, new Vector3(0, 7, 0), new Vector3(3)), (HipsX, hand.Transform.LocalPosition, hand.Transform.LocalScale));
        // The remaining state targets a path that does not exist, so nothing drives the hips and
        // they must return to rest.
        animator.Controller = new AnimatorController([animator.Controller!.States[2]]);
        animator.Update(1);
        Assert.Equal(0, HipsX);
        Assert.False(animator.HasState("walk"));
    }

    [Fact]
    public void Cross_fade_blends_and_can_restart_the_running_state()
    {
        var animator = Add(new("walk", Slide("hips")), new("wave", Slide("hips/hand")));
        animator.Update(2);
        animator.CrossFade(Animator.StringToHash("wave"), 1);
        animator.Update(0.5f);
        // Halfway through the one-second fade both states weigh half, and a channel that one of
        // them lacks blends with its rest value. The hips are between 10 and 0; the hand is
        // between (2.5, 0, 0), where wave is after 0.5 s, and (0, 7, 0).
        Assert.Equal((5, new Vector3(1.25f, 3.5f, 0)), (HipsX, hand.Transform.LocalPosition));
        Assert.Equal(Animator.StringToHash("wave"), animator.NextState.NameHash);
        animator.Update(0.5f);
        Assert.Equal((0, 0.5f), (animator.NextState.NameHash, animator.CurrentState.NormalizedTime));
        animator.CrossFade(Animator.StringToHash("wave"), 0);
        Assert.Equal((0, 0f), (animator.NextState.NameHash, animator.CurrentState.NormalizedTime));
    }

    [Fact]
    public void Seek_applies_the_final_toggle_states_off_before_on()
    {
        var calls = new List<string>();
        foreach (var name in new[] { "late", "brief", "early" })
        {
            var node = stage.World.Create(name, root.Transform);
            node.Active = name == "early";
            node.Add(new Lamp(calls));
        }
        hand.Add(new Lamp(calls));
        ToggleTrack[] toggles =
        [
            new("late", [new(0, false), new(20, true)]),
            new("brief", [new(0, false), new(5, true), new(6, false)]),
            new("early", [new(0, true), new(20, false)]),
            new("hips/hand", [new(0, true), new(3, false)], nameof(Lamp)),
        ];
        calls.Clear();
        Add(new AnimatorState("story", new AnimationClip { Length = 30, Toggles = toggles })).Update(20);
        // A key at exactly 20 s counts. The brief node goes on at 5 and off at 6 within this
        // single update, so it ends as it began and logs nothing. The late track is listed first,
        // yet its node comes on last.
        Assert.Equal(["early off", "hand off", "late on"], calls);
        Assert.True(hand.Active);
    }

    [Fact]
    public void Figure_out_of_view_keeps_its_time_but_is_not_posed()
    {
        var animator = Add(new AnimatorState("walk", Slide("hips")));
        animator.SkipWhenInvisible = true;
        animator.Enabled = false;
        var camera = stage.World.Create("camera").Add<Camera>();
        hand.Add<MeshRenderer>().Mesh = new Mesh
        {
            Vertices = [Vector3.Zero, Vector3.UnitY, Vector3.UnitX],
            Submeshes = { new[] { 0, 1, 2 } },
        };
        // Clip time is 0.5, 1 and 1.5 s in the three rounds. Out of view, at z = 50, the hips stay
        // at 0 and later at 5 instead of 7.5. In view they jump straight to 5, which shows that
        // the unseen time was counted.
        foreach (var (cameraZ, x) in new[] { (50, 0), (-50, 5), (50, 5) })
        {
            camera.Transform.Position = new Vector3(0, 0, cameraZ);
            stage.Step(frames: 2);
            animator.Update(0.5f);
            Assert.Equal(x, HipsX);
        }

        // A pooled figure that is enabled again must not show its old pose, even for one frame.
        animator.Enabled = true;
        animator.Play("walk", 0.25f);
        animator.Update(0);
        Assert.NotEqual(5, HipsX);
    }

    [Fact]
    public void New_animator_poses_its_hierarchy_before_its_first_frame()
    {
        var animator = Add(new AnimatorState("walk", Slide("hips")));
        animator.Enabled = false;
        animator.Play("walk", 0.5f);
        animator.Enabled = true;
        // Enabling alone must apply the pose: neither Update nor Step has run.
        Assert.Equal(5, HipsX);
    }

    [Fact]
    public void Steady_frames_and_known_states_allocate_nothing()
    {
        var blink = new AnimationClip { Length = 1, Toggles = [new("hips", [new(0, true)])] };
        var animator = Add(new("walk", Slide("hips", loop: true)), new("blink", blink));
        // This first run may allocate; only the identical second run is measured.
        PlayBoth();
        var before = GC.GetAllocatedBytesForCurrentThread();
        PlayBoth();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        void PlayBoth()
        {
            animator.Play("blink");
            animator.Update(0.1f);
            animator.CrossFade(Animator.StringToHash("walk"), 0.2f);
            for (var i = 0; i < 5; i++) animator.Update(0.1f);
        }
    }

    [Fact]
    public void Player_stops_at_the_end_and_replays_from_the_start()
    {
        var player = new AnimationPlayer { Clip = Slide("hips") };
        root.Add(player);
        // These 2.5 s run past the two-second clip, and playback starts without a call to Play.
        stage.Step(0.1, frames: 25);
        Assert.Equal((10, false), (HipsX, player.IsPlaying));
        player.Play();
        Assert.Equal(0, HipsX);
        player.Stop();
        stage.Step(0.1);
        Assert.Equal(0, HipsX);
    }

    sealed class Lamp(List<string> calls) : Component
    {
        protected internal override void OnEnabled() => calls.Add($"{Object.Name} on");

        protected internal override void OnDisabled() => calls.Add($"{Object.Name} off");
    }
}
