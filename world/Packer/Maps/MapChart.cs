using System.Numerics;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Packing;

/// <summary>
/// Builds the two meshes that the small and the big map show of a scene. They have neither colours nor texture coordinates, so
/// a vertex's height carries both: twice the number of its layer, plus its distance from the shape's edge (negative inside).
/// The map's shader turns that into a wash with an ink outline.
/// </summary>
sealed class MapChart
{
    /// <summary>The markers are drawn up to 5.4 m below the camera, and must clear the top layer.</summary>
    const float CameraHeight = 24;

    /// <summary>Keeps a height within its layer.</summary>
    const float MaxDistance = 0.95f;

    /// <summary>In metres. A piece with foliage counts as a tree from this height, and is drawn as a crown.</summary>
    const float TreeHeight = 2.5f, CrownRadius = 1.2f;

    const int CrownCorners = 9;

    readonly List<Vector3> points = [];
    readonly List<int> triangles = [];

    /// <summary>From the bottom up. The shader has a colour for each.</summary>
    enum Layer { Wilds, Ground, Road, Water, Rock, Building, Tree }

    public static MapVO Of(SceneLayout layout)
    {
        var (terrain, extent) = (layout.Terrain, layout.Terrain.Extent);
        var (open, closed) = (new MapChart(), new MapChart());
        open.AddField(Layer.Ground, extent, terrain.BoundaryDistance);
        open.AddField(Layer.Road, extent, terrain.PathDistance);
        closed.AddBackground(extent);
        closed.AddField(Layer.Water, extent, terrain.ShoreDistance);
        // From north to south, so that crowns overlap as they do in the scene.
        foreach (var placed in layout.Models.OrderByDescending(static placed => placed.Object.Position.Z)) closed.AddPiece(placed);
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
    }

    /// <summary>Reaches far beyond the scene, so that no view shows its edge.</summary>
    void AddBackground(Rect extent)
    {
        var reach = 2 * extent.Size;
        Vector2[] corners = [-reach, reach with { X = -reach.X }, reach, reach with { Y = -reach.Y }];
        AddQuad([.. corners.Select(corner => AddPoint(Layer.Wilds, extent.Center + corner, -1))]);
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
            indices.TryGetValue(corner, out var index) ? index : indices[corner] = AddPoint(layer, corner, distance(corner));
    }

    void AddPiece(PlacedModel placed)
    {
        var (piece, model) = placed;
        var outlines = model.Obstacles.Select(outline =>
            Array.ConvertAll(outline, corner => Vector3.Transform(corner, piece.LocalToWorld).OnGround())).ToList();
        if (model.Floor.Vertices.Count > 0)
        {
            var (min, max) = model.Bounds;
            Vector3[] deck = [min, min with { Z = max.Z }, max, max with { Z = min.Z }];
            AddShape(Layer.Building, Array.ConvertAll(deck, corner => Vector3.Transform(corner, piece.LocalToWorld).OnGround()));
        }
        else if (outlines.Exists(static outline => outline.Length == 4))
        {
            outlines.ForEach(outline => AddShape(Layer.Building, outline));
        }
        else if (model.HasSolid && model.Cards.Count > 0 && model.Bounds.Max.Y * piece.Scale.Y >= TreeHeight)
        {
            var angles = Enumerable.Range(0, CrownCorners).Select(i => (i * MathF.Tau / CrownCorners) + piece.Position.X);
            AddShape(Layer.Tree, [.. angles.Select(angle =>
                piece.Position.OnGround() + (CrownRadius * piece.Scale.X * new Vector2(MathF.Cos(angle), MathF.Sin(angle))))]);
        }
        else
        {
            outlines.ForEach(outline => AddShape(Layer.Rock, outline));
        }
    }

    /// <summary>Adds a convex outline as a fan.</summary>
    void AddShape(Layer layer, Vector2[] outline)
    {
        var middle = outline.Aggregate(Vector2.Add) / outline.Length;
        var centre = AddPoint(layer, middle, -Vector2.Distance(middle, outline[0]));
        foreach (var corner in outline) AddPoint(layer, corner, 0);
        for (var i = 0; i < outline.Length; i++)
            triangles.AddRange(centre, centre + 1 + i, centre + 1 + ((i + 1) % outline.Length));
    }

    void AddQuad(int[] corners) => triangles.AddRange(corners[0], corners[1], corners[2], corners[0], corners[2], corners[3]);

    int AddPoint(Layer layer, Vector2 position, float distance)
    {
        points.Add(position.AtHeight((2 * (int)layer) + Math.Clamp(distance, -MaxDistance, MaxDistance)));
        return points.Count - 1;
    }
}
