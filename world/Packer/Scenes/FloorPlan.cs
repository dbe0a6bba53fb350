/*
 * Records the outlines of placed models in world coordinates and answers point queries about them.
 * Add files a model's obstacles and floor triangles in two cell indexes; IsBlocked and FloorHeight
 * fetch the candidates near a point and test each one exactly. A query sees only the models added
 * before it, so the order of placing matters.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Where the placed pieces block the ground, and where they provide a floor above it.</summary>
sealed class FloorPlan
{
    readonly CellIndex<Vector2[]> obstacles = new();
    readonly CellIndex<(Vector2[] Outline, Plane Plane)> floors = new();

    public void Add(SceneryModel model, Matrix4x4 transform)
    {
        foreach (var obstacle in model.Obstacles)
        {
            var outline = Array.ConvertAll(obstacle, corner => Vector3.Transform(corner, transform).OnGround());
            obstacles.Add(GroundPlane.BoundsOf(outline), outline);
        }
        foreach (var triangle in model.Floor.Triangles.Chunk(3))
        {
            var corners = Array.ConvertAll(triangle, index => Vector3.Transform(model.Floor.Vertices[index].Position, transform));
            var outline = Array.ConvertAll(corners, Vectors.OnGround);
            var plane = Plane.CreateFromVertices(corners[0], corners[1], corners[2]);
            // Near-vertical triangles are left out because FloorHeight divides by Normal.Y. Abs
            // accepts either winding.
            if (Math.Abs(plane.Normal.Y) > 0.1f) floors.Add(GroundPlane.BoundsOf(outline), (outline, plane));
        }
    }

    public bool IsBlocked(Vector2 point) => obstacles.Near(point).Exists(outline => GroundPlane.ConvexContains(outline, point));

    /// <summary>The height of the highest deck, step or terrace at the point, if there is one.</summary>
    public float? FloorHeight(Vector2 point)
    {
        float? highest = null;
        foreach (var (outline, plane) in floors.Near(point))
        {
            if (!GroundPlane.ConvexContains(outline, point)) continue;
            // Solves the plane equation for y. A level floor at height 3 with the normal (0, 1, 0)
            // has D = -3, which gives 3.
            var height = -Plane.DotCoordinate(plane, point.AtHeight(0)) / plane.Normal.Y;
            highest = Math.Max(highest ?? height, height);
        }
        return highest;
    }
}
