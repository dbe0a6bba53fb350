using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Builds the ground and water of one chunk, relative to the chunk's centre. Uv2 spans the chunk. The vertex colour holds the
/// mist that hides the end of the ground in red, and the distance from the nearest path in green.
/// </summary>
sealed class GroundMesh
{
    const float MistWidth = 7;

    // Within this distance of a shore the 1 m cells are halved, so that the bank meets the water at the painted shore line.
    const float BankReach = 0.9f;

    static readonly Vector2[] CellCorners = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];

    readonly Terrain terrain;
    readonly Rect area;
    readonly Func<Vector2, float> height;
    readonly MeshBuilder mesh = new();
    readonly Dictionary<Vector2, int> indices = [];

    GroundMesh(Terrain terrain, Rect area, Func<Vector2, float> height)
    {
        this.terrain = terrain;
        this.area = area;
        this.height = height;
    }

    public static MeshBuilder Ground(Terrain terrain, Rect area)
    {
        var ground = new GroundMesh(terrain, area, terrain.Height);
        foreach (var cell in Cells(area)) ground.AddCell(cell, middle => Math.Abs(terrain.ShoreDistance(middle)) < BankReach);
        return ground.mesh;
    }

    public static MeshBuilder Water(Terrain terrain, Rect area)
    {
        var water = new GroundMesh(terrain, area, static _ => Terrain.WaterLevel);
        foreach (var cell in WetCells(terrain, area)) water.AddCell(cell, static _ => false);
        return water.mesh;
    }

    public static IEnumerable<Vector2> WetCells(Terrain terrain, Rect area) =>
        Cells(area).Where(cell => terrain.ShoreDistance(cell + new Vector2(0.5f)) < BankReach);

    static IEnumerable<Vector2> Cells(Rect area) => area.Squares(1).Select(static cell => cell.Min);

    // Whether an edge is split depends on its middle alone, so neighbouring cells and chunks agree and no cracks open.
    void AddCell(Vector2 cell, Predicate<Vector2> splitsAt)
    {
        var rim = new List<int>();
        for (var i = 0; i < CellCorners.Length; i++)
        {
            var middle = cell + ((CellCorners[i] + CellCorners[(i + 1) % CellCorners.Length]) / 2);
            rim.Add(VertexAt(cell + CellCorners[i]));
            if (splitsAt(middle)) rim.Add(VertexAt(middle));
        }
        if (rim is [var a, var b, var c, var d])
        {
            mesh.Triangles.AddRange([a, b, c, c, d, a]);
            return;
        }
        var center = VertexAt(cell + new Vector2(0.5f));
        for (var i = 0; i < rim.Count; i++) mesh.Triangles.AddRange([center, rim[i], rim[(i + 1) % rim.Count]]);
    }

    int VertexAt(Vector2 point)
    {
        if (indices.TryGetValue(point, out var index)) return index;
        var toEdge = Vector2.Min(point - terrain.Extent.Min, terrain.Extent.Max - point);
        var mist = Noise.Smoothstep(MistWidth, 0, Math.Min(toEdge.X, toEdge.Y));
        var color = new Color(mist, Math.Clamp((terrain.PathDistance(point) + 1) / 3, 0, 1), 0, 1);
        mesh.Vertices.Add(new ShapeVertex((point - area.Center).AtHeight(height(point)), color)
        {
            Uv2 = (point - area.Min) / area.Size,
        });
        return indices[point] = mesh.Vertices.Count - 1;
    }
}
