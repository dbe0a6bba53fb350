using System.Numerics;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Packing;

/// <summary>
/// Builds the two meshes that the small and the big map show of a scene. They have neither colours nor texture coordinates, so
/// a vertex's height carries both: twice the number of its layer, plus its depth inside the shape (0 at the edge, negative
/// outside). The map's shader turns that into a wash with an ink outline. Overlapping shapes of a layer look like one, because
/// the inside of each is higher than the edge of the other.
/// </summary>
sealed class MapChart
{
    /// <summary>The markers are drawn up to 5.4 m below the camera, and must clear the top layer.</summary>
    const float CameraHeight = 24;

    /// <summary>Keeps a height within its layer.</summary>
    const float MaxDepth = 0.95f;

    /// <summary>Roads are widened by this much on each side, or the grid of one metre would miss the narrow ones.</summary>
    const float RoadMargin = 0.4f;

    static readonly Vector3[] crown = [new(-1.2f, 0, -1.2f), new(-1.2f, 0, 1.2f), new(1.2f, 0, 1.2f), new(1.2f, 0, -1.2f)];

    readonly List<Vector3> points = [];
    readonly List<int> triangles = [];

    /// <summary>From the bottom up. The shader has a colour for each.</summary>
    enum Layer { Wilds, Ground, Road, Water, Rock, Building, Tree }

    public static MapVO Of(SceneLayout layout)
    {
        var (terrain, extent) = (layout.Terrain, layout.Terrain.Extent);
        var (open, closed) = (new MapChart(), new MapChart());
        open.AddField(Layer.Ground, extent, terrain.BoundaryDistance);
        open.AddField(Layer.Road, extent, RoadDistance);
        closed.AddBackground(extent);
        closed.AddField(Layer.Water, extent, terrain.ShoreDistance);
        layout.Models.ForEach(closed.AddPiece);
        return new MapVO
        {
            walkableMeshPointArray = [.. open.points],
            walkablePointIndex = [.. open.triangles],
            notWalkableMeshPointArray = [.. closed.points],
            notWalkablePointIndex = [.. closed.triangles],
            mapCamPos = extent.Center.AtHeight(CameraHeight),
            mapCamRotation = new Vector3(90, 0, 0),
            mapCamSize = Math.Max(extent.Width, extent.Height) / 2,
            mapCamFarClipPlane = 2 * CameraHeight,
        };

        // Leaves an edge of the ground visible.
        float RoadDistance(Vector2 point) =>
            Math.Max(terrain.PathDistance(point) - RoadMargin, terrain.BoundaryDistance(point) + RoadMargin);
    }

    /// <summary>Cuts the corners of an outline twice.</summary>
    static Vector2[] Round(Vector2[] outline)
    {
        return Cut(Cut(outline));

        static Vector2[] Cut(Vector2[] corners) =>
        [
            .. corners.Zip([.. corners[1..], corners[0]])
                .SelectMany(static edge => (Vector2[])[Along(edge, 0.25f), Along(edge, 0.75f)]),
        ];

        static Vector2 Along((Vector2 From, Vector2 To) edge, float fraction) => Vector2.Lerp(edge.From, edge.To, fraction);
    }

    /// <summary>Reaches far beyond the scene, so that no view shows its edge.</summary>
    void AddBackground(Rect extent)
    {
        var reach = 2 * extent.Size;
        Vector2[] corners = [-reach, reach with { X = -reach.X }, reach, reach with { Y = -reach.Y }];
        AddQuad([.. corners.Select(corner => AddPoint(Layer.Wilds, extent.Center + corner, MaxDepth))]);
    }

    /// <summary>Adds the square metres in which a signed distance is negative at some corner.</summary>
    void AddField(Layer layer, Rect extent, Func<Vector2, float> distance)
    {
        var indices = new Dictionary<Vector2, int>();
        for (var z = extent.Y; z < extent.Top; z++)
        {
            for (var x = extent.X; x < extent.Right; x++)
            {
                Vector2[] corners = [new(x, z), new(x, z + 1), new(x + 1, z + 1), new(x + 1, z)];
                if (Array.Exists(corners, corner => distance(corner) < 0)) AddQuad(Array.ConvertAll(corners, IndexOf));
            }
        }

        int IndexOf(Vector2 corner) =>
            indices.TryGetValue(corner, out var index) ? index : indices[corner] = AddPoint(layer, corner, -distance(corner));
    }

    /// <summary>The name of a piece's source file selects its layer.</summary>
    void AddPiece(PlacedModel placed)
    {
        var (piece, model) = placed;
        var (min, max) = model.Bounds;
        Vector3[] footprint = [min, min with { Z = max.Z }, max, max with { Z = min.Z }];
        switch (model.Inputs[0].Name)
        {
            case "buildings" or "village":
                foreach (var outline in model.Floor.Vertices.Count > 0 ? [footprint] : model.Obstacles)
                    AddShape(Layer.Building, OnGround(outline));
                break;
            case "trees":
                AddShape(Layer.Tree, Round(OnGround(crown)));
                break;
            default:
                foreach (var outline in model.Obstacles) AddShape(Layer.Rock, Round(OnGround(outline)));
                break;
        }

        Vector2[] OnGround(Vector3[] outline) =>
            Array.ConvertAll(outline, corner => Vector3.Transform(corner, piece.LocalToWorld).OnGround());
    }

    /// <summary>Adds a convex outline that rises to a ridge, like a hipped roof.</summary>
    void AddShape(Layer layer, Vector2[] outline)
    {
        var middle = outline.Aggregate(Vector2.Add) / outline.Length;
        Vector2[] next = [.. outline[1..], outline[0]];
        var along = outline.Zip(next, Vector2.Subtract).MaxBy(static edge => edge.LengthSquared()).Normalized();
        var across = new Vector2(-along.Y, along.X);
        var ridge = along * Math.Max(0, Reach(along) - Reach(across));
        var (start, end) = (AddPoint(layer, middle - ridge, MaxDepth), AddPoint(layer, middle + ridge, MaxDepth));
        var corners = Array.ConvertAll(outline, corner => AddPoint(layer, corner, 0));
        for (var i = 0; i < outline.Length; i++)
        {
            // Only a triangle, unless the edge runs along the ridge.
            var following = corners[(i + 1) % corners.Length];
            AddQuad([corners[i], following, RidgeNear(next[i]), RidgeNear(outline[i])]);
        }

        float Reach(Vector2 direction) => outline.Max(corner => Vector2.Dot(corner - middle, direction));

        int RidgeNear(Vector2 corner) => Vector2.Dot(corner - middle, along) < 0 ? start : end;
    }

    void AddQuad(int[] corners) => triangles.AddRange(corners[0], corners[1], corners[2], corners[0], corners[2], corners[3]);

    int AddPoint(Layer layer, Vector2 position, float depth)
    {
        points.Add(position.AtHeight((2 * (int)layer) + Math.Clamp(depth, -MaxDepth, MaxDepth)));
        return points.Count - 1;
    }
}
