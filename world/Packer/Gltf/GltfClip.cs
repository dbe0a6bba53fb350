using SharpGLTF.Animations;
using SharpGLTF.Schema2;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Converts a glTF animation to a clip. Our keys are linear, so splines, slerps and steps are resampled. The clip starts at the
/// animation's first key, which modelling programs often put at frame 1 or anywhere on a common timeline.
/// </summary>
static class GltfClip
{
    const float SamplesPerSecond = 30;

    public static byte[] Write(GltfFile file, Animation animation, bool loop)
    {
        var start = animation.Channels.Select(FirstKey).OfType<float>().DefaultIfEmpty().Min();
        var length = animation.Duration - start;
        var intervals = Math.Max(1, (int)MathF.Round(length * SamplesPerSecond));
        var tracks = file.Nodes.Select(node => (Path: file.PathOf(node)!, Curves: node.GetCurveSamplers(animation)))
            .Where(static node => node.Curves.HasTransformCurves)
            .Select(node => new TransformTrack(node.Path)
            {
                Positions = Sample(node.Curves.Translation, Mirror.Of),
                Rotations = Sample(node.Curves.Rotation, Mirror.Of),
                Scales = Sample(node.Curves.Scale, static scale => scale),
            });
        return ClipFormat.Write(new AnimationClip { Length = length, Loop = loop, Transforms = [.. tracks] });

        TrackKey<T>[] Sample<T>(IAnimationSampler<T>? sampler, Func<T, T> convert)
        {
            if (sampler?.CreateCurveSampler(isolateMemory: true) is not ICurveSampler<T> curve) return [];
            var times = Enumerable.Range(0, intervals + 1).Select(i => length * i / intervals);
            return [.. times.Select(time => new TrackKey<T>(time, convert(curve.GetPoint(start + time))))];
        }
    }

    /// <summary>In seconds; null for a channel that moves no node.</summary>
    static float? FirstKey(AnimationChannel channel) => FirstKey(channel.GetTranslationSampler())
        ?? FirstKey(channel.GetRotationSampler()) ?? FirstKey(channel.GetScaleSampler());

    static float? FirstKey<T>(IAnimationSampler<T>? sampler) => sampler switch
    {
        null => null,
        { InterpolationMode: AnimationInterpolationMode.CUBICSPLINE } => sampler.GetCubicKeys().First().Key,
        _ => sampler.GetLinearKeys().First().Key,
    };
}
