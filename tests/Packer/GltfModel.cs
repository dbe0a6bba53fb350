using System.Numerics;
using System.Runtime.InteropServices;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;

namespace Vorn.Packing.Tests;

/// <summary>Builds small glTF models, in glTF's own right-handed axes.</summary>
sealed class GltfModel
{
    public static readonly Vector3[] Corners = [new(1, 0, 0), new(2, 0, 0), new(1, 3, 0)];

    public ModelRoot Root { get; } = ModelRoot.CreateModel();

    public SharpGLTF.Schema2.Scene Scene => Root.UseScene(0);

    /// <summary>
    /// Adds a counter-clockwise triangle that faces +z to the node's mesh. The second UV set is a quarter of the first.
    /// </summary>
    public MeshPrimitive AddTriangle(Node node, Material? material = null)
    {
        node.Mesh ??= Root.CreateMesh();
        var primitive = node.Mesh.CreatePrimitive();
        primitive.Material = material;
        SetAttribute(primitive, "POSITION", Corners, DimensionType.VEC3);
        SetAttribute(primitive, "TEXCOORD_1", [Vector2.Zero, Vector2.UnitX / 4, Vector2.UnitY / 4], DimensionType.VEC2);
        SetAttribute(primitive, "TEXCOORD_0", [Vector2.Zero, Vector2.UnitX, Vector2.UnitY], DimensionType.VEC2);
        return primitive;
    }

    /// <summary>Binds each corner to joints 0 and 1, with this weight for joint 1.</summary>
    public void SetWeights(MeshPrimitive primitive, params float[] weights)
    {
        // Four bytes per vertex: the joints 0, 1, 0, 0.
        SetAttribute(primitive, "JOINTS_0", [0x100, 0x100, 0x100], DimensionType.VEC4, EncodingType.UNSIGNED_BYTE);
        var vectors = Array.ConvertAll(weights, weight => new Vector4(1 - weight, weight, 0, 0));
        SetAttribute(primitive, "WEIGHTS_0", vectors, DimensionType.VEC4);
    }

    public Material AddMaterial(string name, Vector4 color, byte[]? png = null, int uvSet = 0)
    {
        var material = Root.CreateMaterial(name);
        material.InitializePBRMetallicRoughness();
        var channel = material.FindChannel("BaseColor")!.Value;
        channel.Color = color;
        if (png != null) channel.SetTexture(uvSet, Root.UseImage(png));
        return material;
    }

    /// <summary>A ".gltf" path gets its buffers and images as separate files.</summary>
    public void Save(PackWorkspace workspace, string path)
    {
        var file = Path.Combine(workspace.Sources, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        Root.Save(file);
    }

    void SetAttribute<T>(
        MeshPrimitive primitive, string name, T[] values, DimensionType size, EncodingType type = EncodingType.FLOAT)
        where T : unmanaged
    {
        var view = Root.UseBufferView(MemoryMarshal.AsBytes(values.AsSpan()).ToArray());
        var accessor = Root.CreateAccessor();
        accessor.SetVertexData(view, 0, values.Length, new AttributeFormat(size, type));
        primitive.SetVertexAccessor(name, accessor);
    }
}
