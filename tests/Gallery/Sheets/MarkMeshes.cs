using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>The meshes that the game builds for its preloaded materials, with the same texture coordinates.</summary>
static class MarkMeshes
{
    public static Mesh TargetRing() => Sector(0.85f, 1.15f, 360, repeats: 4);

    /// <summary>Centred on +z. V runs from the inner edge to the outer one.</summary>
    public static Mesh Sector(float inner, float outer, float degrees, float repeats = 0) => Strip(48, (along, v) =>
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians((0.5f - along) * degrees));
        return (new Vector3(sin, 0, cos) * float.Lerp(inner, outer, v), new Vector2(along * repeats, v));
    });

    public static Mesh Lane(float width, float length) =>
        Strip(1, (along, v) => (new Vector3((along - 0.5f) * width, 0, v * length), new Vector2(0, v)));

    /// <summary>Three metres high, fading out at both ends.</summary>
    public static Mesh Wall(float width)
    {
        var wall = Strip(30, (along, v) => (new Vector3((along - 0.5f) * width, v * 3, 0), new Vector2(along * width / 3, v)));
        wall.Colors = Array.ConvertAll(
            wall.Vertices, vertex => new Color32(255, 255, 255, Math.Abs(vertex.X) < width / 2 ? (byte)255 : (byte)0));
        return wall;
    }

    /// <summary>Upright on the map at a yaw of 90 degrees.</summary>
    public static Mesh MapMarker() => Strip(1, (u, v) => (new Vector3(1 - (v * 2), 0, (u * 2) - 1), new Vector2(u, v)));

    static Mesh Strip(int quads, Func<float, float, (Vector3 Position, Vector2 Uv)> vertexAt)
    {
        var vertices = Enumerable.Range(0, (quads + 1) * 2).Select(i => vertexAt((float)(i / 2) / quads, i % 2)).ToArray();
        int[] corners = [0, 1, 3, 3, 2, 0];
        var mesh = new Mesh
        {
            Vertices = [.. vertices.Select(static vertex => vertex.Position)],
            Uv = [.. vertices.Select(static vertex => vertex.Uv)],
            Submeshes = { Enumerable.Range(0, quads * 6).Select(i => (i / 6 * 2) + corners[i % 6]).ToArray() },
        };
        mesh.MarkChanged();
        return mesh;
    }
}
