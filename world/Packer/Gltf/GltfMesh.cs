using System.Numerics;
using SharpGLTF.Schema2;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Converts glTF primitives to our axes, texture origin and colour space.</summary>
static class GltfMesh
{
    const float Gamma = 2.2f;

    /// <summary>Returns the node's primitives without its points and lines.</summary>
    public static IEnumerable<MeshPrimitive> Primitives(Node node) =>
        node.Mesh?.Primitives.Where(static primitive => primitive.DrawPrimitiveType >= PrimitiveType.TRIANGLES) ?? [];

    /// <summary>The material's base colour is multiplied into the vertex colours, so that it works with any shader.</summary>
    /// <param name="bones">The skeleton's bone index for each joint of the skin; null ignores the weights.</param>
    public static MeshBuilder Read(MeshPrimitive primitive, int[]? bones = null)
    {
        var positions = primitive.GetVertexAccessor("POSITION")?.AsVector3Array() ??
            throw new SourceException($"Mesh '{primitive.LogicalParent.Name}' has no positions.");
        var normals = primitive.GetVertexAccessor("NORMAL")?.AsVector3Array();
        var paint = primitive.Material?.FindChannel("BaseColor");
        var uv = primitive.GetVertexAccessor($"TEXCOORD_{paint?.TextureCoordinate ?? 0}")?.AsVector2Array();
        var uv2 = primitive.GetVertexAccessor("TEXCOORD_1")?.AsVector2Array();
        var colors = primitive.GetVertexAccessor("COLOR_0")?.AsColorArray();
        var joints = primitive.GetVertexAccessor("JOINTS_0")?.AsVector4Array();
        var weights = primitive.GetVertexAccessor("WEIGHTS_0")?.AsVector4Array();
        var baseColor = paint?.Color ?? Vector4.One;

        var mesh = new MeshBuilder();
        mesh.Vertices.AddRange(positions.Select((position, i) =>
            new ShapeVertex(position, FromLinear(baseColor * (colors?[i] ?? Vector4.One)))
            {
                Normal = normals?[i] ?? default,
                Uv = uv == null ? default : FlipV(uv[i]),
                Uv2 = uv2 == null ? default : FlipV(uv2[i]),
                Weight = bones == null || joints == null || weights == null ? default : ToWeight(joints[i], weights[i], bones),
            }));
        foreach (var (a, b, c) in primitive.GetTriangleIndices()) mesh.Triangles.AddRange([a, b, c]);
        var mirrored = new MeshBuilder();
        mirrored.Append(normals == null ? WithFlatNormals(mesh) : mesh, Mirror.Matrix);
        return mirrored;
    }

    static Vector2 FlipV(Vector2 uv) => uv with { Y = 1 - uv.Y };

    static Color FromLinear(Vector4 color) =>
        new(MathF.Pow(color.X, 1 / Gamma), MathF.Pow(color.Y, 1 / Gamma), MathF.Pow(color.Z, 1 / Gamma), color.W);

    /// <summary>The weights are scaled to sum to 1, because influences beyond the first four are dropped.</summary>
    static BoneWeight ToWeight(Vector4 joints, Vector4 weights, int[] bones) => new(
        bones[(int)joints.X], bones[(int)joints.Y], bones[(int)joints.Z], bones[(int)joints.W],
        Vector4.Sum(weights) is var sum and > 0 ? weights / sum : Vector4.UnitX);

    static MeshBuilder WithFlatNormals(MeshBuilder mesh)
    {
        var flat = new MeshBuilder();
        foreach (var corners in mesh.Triangles.Select(index => mesh.Vertices[index]).Chunk(3))
        {
            var normal = Vector3.Cross(corners[1].Position - corners[0].Position, corners[2].Position - corners[0].Position);
            flat.Vertices.AddRange(corners.Select(corner => corner with { Normal = normal.Normalized() }));
        }
        flat.Triangles.AddRange(Enumerable.Range(0, flat.Vertices.Count));
        return flat;
    }
}
