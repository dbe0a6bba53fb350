using System.Numerics;
using System.Runtime.InteropServices;
using System.Text.Json.Nodes;
using SharpGLTF.Schema2;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Imports a skinned glTF file as a skeleton named like the file, with clips and a part per primitive.</summary>
sealed class GltfFigure(SourceSet sources, GltfFile file)
{
    readonly string name = file.Source.Name;
    readonly GltfMaterials materials = new(sources, file, $"actor/tex/{file.Source.Name}", isFigure: true);

    // A node is listed twice if two skins bind it differently.
    readonly List<(Node Node, Matrix4x4 BindPose)> bones = [];

    public void Emit()
    {
        // The skeleton's bounds follow its first bone, so that must be the topmost joint.
        var skin = file.Nodes.First(static node => node.Skin != null).Skin;
        BoneIndex(Joints(skin).MinBy(joint => file.Nodes.IndexOf(joint.Node)));
        foreach (var node in file.Nodes) EmitParts(node);

        var root = file.ToTemplate();
        root[nameof(Animator)] = new JsonObject();
        root[nameof(Skeleton)] = new JsonObject
        {
            ["bones"] = AssetJson.Of(bones.Select(bone => file.PathOf(bone.Node))),
            ["bindPoses"] = AssetJson.Of(bones.Select(static bone => Mirror.Of(bone.BindPose))),
        };
        sources.EmitJson($"{ActorAssets.BoneTemplateId(name)}.template.json", file.Source, root);

        ActorAssets.EmitAnimator(sources, file.Source, name, file.Animations.Keys);
        foreach (var (state, animation) in file.Animations)
        {
            var loop = new BaseMotionData { aniName = state }.Loops;
            sources.Bake($"{ActorAssets.ClipId(name, state)}.clip", file.Inputs, () => GltfClip.Write(file, animation, loop));
        }
    }

    static IEnumerable<(Node Node, Matrix4x4 BindPose)> Joints(Skin skin) =>
        Enumerable.Range(0, skin.JointsCount).Select(skin.GetJoint);

    static byte[] WritePart(MeshPrimitive primitive, int[] boneOfJoint, bool isSkinned)
    {
        var mesh = GltfMesh.Read(primitive, isSkinned ? boneOfJoint : null);
        foreach (ref var vertex in CollectionsMarshal.AsSpan(mesh.Vertices))
        {
            // The figure shader reads the outline width from the alpha, and cloth folds from the second UV set.
            vertex = vertex with { Color = vertex.Color with { A = 1 / ShapeVertex.MaxOutline }, Uv2 = default };
            if (!isSkinned) vertex.Weight = new BoneWeight(boneOfJoint[0], 0, 0, 0, Vector4.UnitX);
        }
        return MeshBuilder.Write(mesh);
    }

    void EmitParts(Node node)
    {
        var primitives = GltfMesh.Primitives(node).ToList();
        if (primitives.Count == 0) return;
        // A mesh without a skin, such as a helmet, follows its own node.
        int[] boneOfJoint = node.Skin == null
            ? [BoneIndex((node, Matrix4x4.Identity))]
            : [.. Joints(node.Skin).Select(BoneIndex)];
        foreach (var (index, primitive) in primitives.Index())
        {
            var part = PartName(file.NameOf(node), index);
            sources.Bake(
                $"{ActorAssets.MeshId(part)}.mesh", file.Inputs, () => WritePart(primitive, boneOfJoint, node.Skin != null));
            materials.EmitForPart(part, primitive.Material);
            ActorAssets.EmitPart(sources, file.Source, part);
        }
    }

    /// <summary>The game expects the skeleton's name in a part's, and a final 0 for a body or 1 for a head.</summary>
    string PartName(string nodeName, int primitive)
    {
        var (stem, kind) = nodeName[^1] is '0' or '1' ? (nodeName[..^1], nodeName[^1]) : (nodeName, '0');
        return primitive == 0 ? $"{name}_{stem}{kind}" : $"{name}_{stem}_{primitive + 1}_{kind}";
    }

    int BoneIndex((Node Node, Matrix4x4 BindPose) bone)
    {
        if (file.PathOf(bone.Node) == null) throw new SourceException($"Joint '{bone.Node.Name}' is not in the scene.");
        if (!bones.Contains(bone)) bones.Add(bone);
        return bones.IndexOf(bone);
    }
}
