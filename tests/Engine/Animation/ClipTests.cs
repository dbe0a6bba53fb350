/*
 * Checks that clips survive being written and read back, directly or through a bundle and its
 * controller, and that damaged ones are refused. Curves are tested for their evaluation, and for
 * equality after a JSON round trip.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class ClipTests
{
    static readonly AnimationClip Turn = new()
    {
        Length = 3,
        Loop = true,
        Transforms =
        [
            new TransformTrack("hips")
            {
                Positions = [new(0, Vector3.Zero), new(1, Vector3.Zero), new(2, Vector3.Zero), new(3, Vector3.UnitY)],
                Rotations = [new(0, Rotation.FromYaw(350)), new(3, Rotation.FromYaw(30))],
                Scales = [new(0, Vector3.One), new(3, Vector3.One)],
            },
        ],
        Toggles = [new("hips", [new(0, false), new(1, true)], "Camera")],
    };

    [Fact]
    public void Controller_loads_its_clips_without_their_redundant_keys()
    {
        using var stage = new Stage();
        var writer = new BundleWriter("ani");
        writer.Add("turn", "clip", ClipFormat.Write(Turn));
        writer.Add("figure", "controller", """
            { "default": "b", "states": [{ "name": "a", "clip": "closed" }, { "name": "b", "clip": "ani#turn", "speed": 2 }] }
            """u8.ToArray());
        var controller = (AnimatorController)stage.App.Bundles.Open(writer.ToArray(), "ani")!.Load("figure")!;
        // A clip name that cannot be resolved leaves the state without a clip and does not stop
        // the controller from loading.
        Assert.Null(controller.States[0].Clip);
        var (name, clip, speed) = controller.DefaultState!;
        Assert.Equal(("b", 2, 3, true), (name, speed, clip!.Length, clip.Loop));
        var track = Assert.Single(clip.Transforms);
        // The key at 1 s lies between equal neighbours and is dropped; the one at 2 s stays
        // because the movement starts there.
        Assert.Equal([0, 2, 3], track.Positions.Select(key => key.Time));
        Assert.Single(track.Scales);
        // Halfway from 350 to 30 degrees the short way, 20 of 40 degrees, is 10; the long way
        // would give 190.
        Assert.Equal(10, track.Rotations.Sample(1.5f).ToEuler().Y, 0.01);
        Assert.Equal(("hips", "Camera"), (clip.Toggles[0].Path, clip.Toggles[0].Component));
        Assert.Equal(Turn.Toggles[0].Keys, clip.Toggles[0].Keys);
    }

    [Fact]
    public void Truncated_or_unsorted_clips_are_refused()
    {
        var data = ClipFormat.Write(Turn);
        for (var length = 0; length < data.Length; length++) Assert.ThrowsAny<Exception>(() => ClipFormat.Read(data[..length]));
        var unsorted = new AnimationClip { Toggles = [new("", [new(2, false), new(1, true)])] };
        Assert.Throws<InvalidDataException>(() => ClipFormat.Read(ClipFormat.Write(unsorted)));
    }

    /// <summary>
    /// At 0.5 both tangents equal the slope of 2, so the segment is straight. At 2.5, a quarter
    /// into a segment with flat tangents, the eased share is 0.15625, and 4 - 2 * 0.15625 = 3.6875.
    /// </summary>
    [Theory]
    [InlineData(-1, 0)]
    [InlineData(0.5f, 1)]
    [InlineData(2.5f, 3.6875f)]
    [InlineData(9, 2)]
    public void Curve_follows_its_tangents_and_holds_its_ends(float time, float value) =>
        Assert.Equal(value, new AnimationCurve(new(0, 0, 0, 2), new(2, 4, 2, 0), new(4, 2)).Evaluate(time), 1e-5);

    [Fact]
    public void Curves_with_equal_keys_are_equal_after_a_JSON_round_trip()
    {
        // The later key comes first here, so reading must sort by time for EndTime to be 1.
        var curve = Records.Read<AnimationCurve>("[[1, 5], [0, 2, 3, 4]]")!;
        var expected = new AnimationCurve(new(0, 2, 3, 4), new(1, 5));
        Assert.Equal(expected, Records.Read<AnimationCurve>(Records.Write(curve)));
        Assert.Equal((expected.GetHashCode(), 1), (curve.GetHashCode(), curve.EndTime));
        Assert.NotEqual(new AnimationCurve(new(0, 2), new(1, 5)), curve);
    }
}
