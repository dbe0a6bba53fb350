using System.Drawing;
using System.Numerics;

namespace Vorn.Navigation;

/// <summary>Bakes a map's navigation mesh with Recast, as a single tile.</summary>
public static class NavMeshBaker
{
    static readonly BakeSettings Settings = new(
        CellSize: 0.2f, CellHeight: 0.01f, AgentRadius: 0.2f, AgentHeight: 1.8f, MaxClimb: 0.4f, MaxSlope: 50, MaxEdgeLength: 5,
        MaxHeightError: 0.025f, MinIslandArea: 12);

    /// <param name="extent">The x and z range to cover.</param>
    /// <param name="floor">Returns the height at which a figure stands at an x and z, or null where it cannot stand.</param>
    /// <returns>Null if nothing is walkable.</returns>
    public static NavMeshSerializer? Bake(RectangleF extent, Func<Vector2, float?> floor)
    {
        var (vertices, indices) = Triangulate(extent, floor);
        if (indices.Length == 0 || RunRecast(vertices, indices) is not { } tile) return null;
        SnapToFloor(tile.NavVerts, floor);
        SnapToFloor(tile.NavDVerts, floor);
        var size = tile.Header.BMax - tile.Header.BMin;
        using var mesh = new NavMesh(new NavMeshParams
        {
            Orig = tile.Header.BMin,
            TileWidth = size.X,
            TileHeight = size.Z,
            MaxTiles = 1,
            MaxPolys = tile.Header.PolyCount,
        });
        return mesh.AddTile(tile) ? new NavMeshSerializer(mesh) : throw new InvalidDataException("Recast baked an invalid tile.");
    }

    /// <summary>Samples the floor on Recast's own grid, and covers each cell whose four corners have a floor.</summary>
    static (Vector3[] Vertices, int[] Indices) Triangulate(RectangleF extent, Func<Vector2, float?> floor)
    {
        var columns = (int)MathF.Ceiling(extent.Width / Settings.CellSize) + 1;
        var rows = (int)MathF.Ceiling(extent.Height / Settings.CellSize) + 1;
        var vertexAt = new int?[columns, rows];
        var (vertices, indices) = (new List<Vector3>(), new List<int>());
        for (var z = 0; z < rows; z++)
        {
            for (var x = 0; x < columns; x++)
            {
                var point = new Vector2(extent.X, extent.Y) + (new Vector2(x, z) * Settings.CellSize);
                if (floor(point) is not { } height) continue;
                var corner = vertices.Count;
                vertexAt[x, z] = corner;
                vertices.Add(new Vector3(point.X, height, point.Y));
                if (x == 0 || z == 0) continue;
                if ((vertexAt[x - 1, z - 1], vertexAt[x - 1, z], vertexAt[x, z - 1]) is ({ } opposite, { } left, { } near))
                {
                    indices.AddRange(opposite, left, corner, opposite, corner, near);
                }
            }
        }
        return ([.. vertices], [.. indices]);
    }

    static unsafe NavMeshBuilder? RunRecast(Vector3[] vertices, int[] indices)
    {
        if (!vertices.All(MeshValidator.IsInRange)) throw new InvalidDataException("A floor height is out of range.");
        var data = Native.Bake(vertices, vertices.Length, indices, indices.Length / 3, Settings, out var size);
        if (data == null) return null;
        var tile = DetourTile.Decode(new ReadOnlySpan<byte>(data, size));
        Native.FreeTile(data);
        return tile;
    }

    /// <summary>Recast rounds each cell up to its highest point, which would leave feet floating on every slope.</summary>
    static void SnapToFloor(Vector3[] vertices, Func<Vector2, float?> floor)
    {
        foreach (ref var vertex in vertices.AsSpan())
        {
            if (floor(new Vector2(vertex.X, vertex.Z)) is { } height) vertex.Y = height;
        }
    }
}
