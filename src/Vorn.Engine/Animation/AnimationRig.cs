using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// Applies clips to one hierarchy. Paths are resolved once per clip. A transform channel that an earlier clip animated and
/// the current clip doesn't returns to its rest value, so a pose never depends on what played before.
/// </summary>
sealed class AnimationRig(Transform root)
{
    readonly Dictionary<AnimationClip, Binding> bindings = [];
    readonly List<Node> nodes = [];
    Pose[] restPose = [], pose = [], fadePose = [];

    [Flags]
    enum Channels { None = 0, Position = 1, Rotation = 2, Scale = 4 }

    /// <summary>Poses the transforms. A null clip stands for the rest pose.</summary>
    /// <param name="time">Seconds played so far; may exceed the clip's length.</param>
    public void ApplyPose(AnimationClip? clip, double time)
    {
        Sample(clip, time, ref pose);
        Write(pose);
    }

    /// <param name="weight">0 shows only the first clip, 1 only the second.</param>
    public void ApplyBlend(AnimationClip? from, double fromTime, AnimationClip? to, double toTime, float weight)
    {
        // Binding may add nodes, which both poses must include.
        if (to != null) Bind(to);
        Sample(from, fromTime, ref pose);
        Sample(to, toTime, ref fadePose);
        for (var i = 0; i < pose.Length; i++) pose[i] = Pose.Lerp(pose[i], fadePose[i], weight);
        Write(pose);
    }

    /// <summary>Sets each toggle to its value at the time; keys that a seek skipped have no side effects.</summary>
    public void ApplyToggles(AnimationClip? clip, double time)
    {
        if (clip is not { Toggles.Length: > 0 }) return;
        var (toggles, clipTime) = (Bind(clip).Toggles, clip.Wrap(time));
        // Off before on: when one object takes over from another, the old one releases what they share first.
        foreach (var value in (ReadOnlySpan<bool>)[false, true])
        {
            foreach (var (keys, target) in toggles)
            {
                if (target.Exists() && keys.Sample(clipTime) == value) Switch(target, value);
            }
        }
    }

    static void Switch(EngineObject target, bool value)
    {
        if (target is SceneObject node && node.Active != value) node.Active = value;
        else if (target is Component component && component.Enabled != value) component.Enabled = value;
    }

    void Sample(AnimationClip? clip, double time, ref Pose[] result)
    {
        var tracks = clip == null ? [] : Bind(clip).Transforms;
        if (result.Length != restPose.Length) result = new Pose[restPose.Length];
        restPose.AsSpan().CopyTo(result);
        var clipTime = clip?.Wrap(time) ?? 0;
        foreach (var (track, node) in tracks)
        {
            ref var target = ref result[node];
            if (track.Positions.Length > 0) target.Position = track.Positions.Sample(clipTime);
            if (track.Rotations.Length > 0) target.Rotation = track.Rotations.Sample(clipTime);
            if (track.Scales.Length > 0) target.Scale = track.Scales.Sample(clipTime);
        }
    }

    void Write(Pose[] values)
    {
        for (var i = 0; i < values.Length; i++)
        {
            var (transform, channels) = nodes[i];
            if ((channels & Channels.Position) != 0) transform.LocalPosition = values[i].Position;
            if ((channels & Channels.Rotation) != 0) transform.LocalRotation = values[i].Rotation;
            if ((channels & Channels.Scale) != 0) transform.LocalScale = values[i].Scale;
        }
    }

    Binding Bind(AnimationClip clip) => bindings.TryGetValue(clip, out var binding) ? binding : bindings[clip] = Resolve(clip);

    Binding Resolve(AnimationClip clip)
    {
        var transforms = new List<(TransformTrack, int)>();
        foreach (var track in clip.Transforms)
        {
            if (Find(track.Path) is { } transform) transforms.Add((track, AddNode(transform, track)));
        }
        var toggles = new List<(TrackKey<bool>[], EngineObject)>();
        foreach (var track in clip.Toggles)
        {
            if (track.Keys.Length > 0 && FindTarget(track) is { } target) toggles.Add((track.Keys, target));
        }
        Array.Resize(ref restPose, nodes.Count);
        return new Binding([.. transforms], [.. toggles]);
    }

    int AddNode(Transform transform, TransformTrack track)
    {
        var channels = (track.Positions.Length > 0 ? Channels.Position : Channels.None)
            | (track.Rotations.Length > 0 ? Channels.Rotation : Channels.None)
            | (track.Scales.Length > 0 ? Channels.Scale : Channels.None);
        var index = nodes.FindIndex(node => node.Transform == transform);
        if (index >= 0)
        {
            nodes[index] = new Node(transform, nodes[index].Channels | channels);
            return index;
        }
        if (restPose.Length == nodes.Count) Array.Resize(ref restPose, 2 * nodes.Count + 1);
        restPose[nodes.Count] = new Pose(transform.LocalPosition, transform.LocalRotation, transform.LocalScale);
        nodes.Add(new Node(transform, channels));
        return nodes.Count - 1;
    }

    Transform? Find(string path) => path == "" ? root : root.Find(path);

    EngineObject? FindTarget(ToggleTrack track)
    {
        var node = Find(track.Path)?.Object;
        return track.Component == "" ? node : node?.Components.FirstOrDefault(found => found.GetType().Name == track.Component);
    }

    sealed record Binding((TransformTrack Track, int Node)[] Transforms, (TrackKey<bool>[] Keys, EngineObject Target)[] Toggles);

    readonly record struct Node(Transform Transform, Channels Channels);

    record struct Pose(Vector3 Position, Quaternion Rotation, Vector3 Scale)
    {
        public static Pose Lerp(in Pose from, in Pose to, float weight) => new(
            Vector3.Lerp(from.Position, to.Position, weight),
            Quaternion.Lerp(from.Rotation, to.Rotation, weight),
            Vector3.Lerp(from.Scale, to.Scale, weight));
    }
}
