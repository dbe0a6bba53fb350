using System.Numerics;

namespace Vorn.Engine;

/// <summary>The ordered bone list on the root of a bone template, shared by all skinned meshes of that figure.</summary>
public sealed class Skeleton : Component
{
    public const int MaxBones = 256;

    // How much further from the first bone than in the bind pose a vertex may get before it can be culled wrongly.
    const float PoseReach = 1.3f;

    readonly BonePalette palette = new();
    Transform[] bones = [];
    Matrix4x4[] bindPoses = [];
    long paletteStamp = -1;

    /// <summary>The first bone should be an ancestor of the others: the bounds follow it.</summary>
    [Saved]
    public Transform[] Bones
    {
        get => bones;
        set
        {
            if (value.Length > MaxBones) throw new ArgumentException($"A skeleton has at most {MaxBones} bones.");
            bones = value;
            paletteStamp = -1;
            // A live object may be animated before anything reads the bind poses.
            if (Object.ActiveInHierarchy) bindPoses = CaptureBindPoses();
        }
    }

    /// <summary>For each bone, the matrix from this object's space to the bone's. Defaults to the template's rest pose.</summary>
    [Saved]
    public Matrix4x4[] BindPoses
    {
        get => bindPoses.Length == bones.Length ? bindPoses : bindPoses = CaptureBindPoses();
        set
        {
            bindPoses = value;
            paletteStamp = -1;
        }
    }

    /// <summary>Returns the skinning matrices of the current pose, in this object's space; null without bones.</summary>
    internal BonePalette? UpdatePalette()
    {
        if (bones.Length == 0) return null;
        // Versions only grow, so their sum changes whenever a bone has moved.
        long stamp = Transform.Version;
        foreach (var bone in bones) stamp += bone.Version;
        if (stamp == paletteStamp) return palette;
        paletteStamp = stamp;
        if (!Matrix4x4.Invert(Transform.LocalToWorld, out var worldToLocal)) worldToLocal = Matrix4x4.Identity;
        var poses = BindPoses;
        var matrices = palette.Edit(bones.Length);
        for (var i = 0; i < matrices.Length; i++) matrices[i] = new BoneMatrix(poses[i] * bones[i].LocalToWorld * worldToLocal);
        return palette;
    }

    /// <summary>A world-space cube around the first bone that holds the mesh in any pose; null without bones.</summary>
    internal (Vector3 Min, Vector3 Max)? BoundsOfAnyPose((Vector3 Min, Vector3 Max) meshBounds)
    {
        if (bones.Length == 0) return null;
        var (min, max) = Aabb.Transform(meshBounds, BindPoses[0]);
        var toWorld = bones[0].LocalToWorld;
        var scaleSquared = Math.Max(toWorld.X.LengthSquared(), Math.Max(toWorld.Y.LengthSquared(), toWorld.Z.LengthSquared()));
        var reach = new Vector3(Vector3.Max(-min, max).Length() * MathF.Sqrt(scaleSquared) * PoseReach);
        return (toWorld.Translation - reach, toWorld.Translation + reach);
    }

    Matrix4x4[] CaptureBindPoses() => Array.ConvertAll(bones, bone =>
        Matrix4x4.Invert(bone.LocalToWorld, out var worldToBone) ? Transform.LocalToWorld * worldToBone : Matrix4x4.Identity);
}
