/*
 * Turns a clip into keys evenly spaced in time, for the engine to play. Bake has LooseBones play
 * the clip once, and the tracks then pick their values from those shared postures. A posture
 * leaves out the figure's spin, so Spin and RootPosition add it at the root bone, from which the
 * other bones inherit it.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Samples a clip into the engine's tracks of local transforms.</summary>
static class ClipBaker
{
    // A blade turns some 25 degrees per frame even at this rate.
    const float FramesPerSecond = 60;

    // Idle clips move so little that a third of the keys is enough.
    const float SlowClipSeconds = 2.5f, SlowFramesPerSecond = 20;

    public static AnimationClip Bake(Clip clip)
    {
        var rig = clip.Rig;
        // Rounding up leaves at least one interval for a positive length. A clip of 1 s gets 60
        // intervals and so 61 keys, and one of 2.5 s gets 50 intervals.
        var frames = (int)MathF.Ceiling(clip.Length * (clip.Length < SlowClipSeconds ? FramesPerSecond : SlowFramesPerSecond));
        var postures = new LooseBones(clip).Play(frames);
        var tracks = Enumerable.Range(0, rig.Bones.Count).Select(bone => new TransformTrack(rig.PathOf(bone))
        {
            Positions = bone == 0 ? Keys(RootPosition) : [],
            Rotations = Keys(posture => bone == 0 ? Spin(posture) * posture.Rotations[0] : posture.LocalRotation(bone)),
            Scales = rig.Skirt?.IsHem(rig.Bones[bone]) == true ? Keys(posture => new Vector3(posture.Scales[bone])) : [],
        }).ToList();
        if (rig.ShadowRadius.HasValue)
        {
            // The blot follows the root's shift over the ground but not its height, so it stays
            // down when the figure jumps.
            tracks.Add(new TransformTrack(InkBlot.ObjectName)
            {
                Positions = Keys(posture => (RootPosition(posture) - rig.Bones[0].Position) with { Y = 0 }),
                Scales = Keys(static posture => new Vector3(posture.Figure.Shadow, 1, posture.Figure.Shadow)),
            });
        }
        return new AnimationClip { Length = clip.Length, Loop = clip.Loops, Transforms = [.. tracks] };

        TrackKey<T>[] Keys<T>(Func<Posture, T> select) =>
            [.. postures.Select((posture, frame) => new TrackKey<T>(clip.Length * frame / frames, select(posture)))];
    }

    static Quaternion Spin(Posture posture) => Rotation.FromYaw(posture.Figure.Spin);

    static Vector3 RootPosition(Posture posture) => Spin(posture).Rotate(posture.Joints[0]);
}
