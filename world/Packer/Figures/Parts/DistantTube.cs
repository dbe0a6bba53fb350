using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Selects the rows and columns of a tube's vertices that suffice where the figure is small on the screen.</summary>
sealed class DistantTube
{
    // In metres. Both are less than a pixel from the game's camera, but faces and hands show more.
    const float Tolerance = 0.009f, SkinTolerance = 0.004f;
    const float ColorTolerance = 0.1f, OutlineTolerance = 0.25f;

    // In texture coordinates, and in folds and lengths of the tube.
    const float PaintTolerance = 0.004f, FoldTolerance = 0.1f;

    // More would let legs show through a skirt.
    const float WeightTolerance = 0.15f;

    readonly List<ShapeVertex> vertices;
    readonly int columns, rows;
    readonly float tolerance;

    DistantTube(List<ShapeVertex> vertices, int columns, float tolerance)
    {
        this.vertices = vertices;
        this.columns = columns;
        this.tolerance = tolerance;
        rows = vertices.Count / columns;
    }

    /// <param name="tube">The mesh of a <see cref="Tube"/>, which is one grid on top of another.</param>
    public static void AddTriangles(MeshBuilder tube, int sides, bool isSkin) =>
        new DistantTube(tube.Vertices, sides + 1, isSkin ? SkinTolerance : Tolerance).AddTriangles(tube.DistantTriangles);

    void AddTriangles(List<int> triangles)
    {
        // Fewer than three sides would leave no outline when seen edge-on.
        var longest = Math.Max(1, (columns - 1) / 3);
        var keptColumns = Select(columns, longest, Enumerable.Range(0, rows), IndexAt);
        var keptRows = Select(rows, rows, keptColumns, (row, column) => IndexAt(column, row));
        foreach (var (lower, upper) in keptRows.Zip(keptRows.Skip(1)))
        {
            foreach (var (left, right) in keptColumns.Zip(keptColumns.Skip(1)))
            {
                Add(IndexAt(left, lower), IndexAt(left, upper), IndexAt(right, upper));
                Add(IndexAt(right, upper), IndexAt(right, lower), IndexAt(left, lower));
            }
        }

        // Leaves out triangles without an area, at tips and between the grids.
        void Add(int a, int b, int c)
        {
            if (!IsSamePosition(a, b) && !IsSamePosition(b, c) && !IsSamePosition(c, a)) triangles.AddRange([a, b, c]);
        }
    }

    int IndexAt(int column, int row) => (row * columns) + column;

    bool IsSamePosition(int a, int b) => Vector3.Distance(vertices[a].Position, vertices[b].Position) < 1e-5f;

    /// <summary>Returns the first line of vertices, the last, and as few as possible between them.</summary>
    /// <param name="longest">The most lines that one step may cover.</param>
    /// <param name="crossings">The lines of the other direction at which the surface is compared.</param>
    /// <param name="indexAt">Takes a line and a crossing.</param>
    List<int> Select(int count, int longest, IEnumerable<int> crossings, Func<int, int, int> indexAt)
    {
        var kept = new List<int> { 0 };
        while (kept[^1] < count - 1)
        {
            var from = kept[^1];
            var to = from + 1;
            while (to < count - 1 && to - from < longest && CanSkipBetween(from, to + 1)) to++;
            kept.Add(to);
        }
        return kept;

        bool CanSkipBetween(int from, int to) => crossings.All(crossing =>
            Enumerable.Range(from + 1, to - from - 1).All(line => IsBetween(
                vertices[indexAt(line, crossing)], vertices[indexAt(from, crossing)], vertices[indexAt(to, crossing)])));
    }

    /// <summary>True if a straight edge from one vertex to the other looks and moves like the vertex between them.</summary>
    bool IsBetween(in ShapeVertex vertex, in ShapeVertex from, in ShapeVertex to)
    {
        var edge = to.Position - from.Position;
        var along = Vector3.Dot(vertex.Position - from.Position, edge) / MathF.Max(edge.LengthSquared(), 1e-10f);
        var t = Math.Clamp(along, 0, 1);
        var color = Color.Lerp(from.Color, to.Color, t);
        return Vector3.Distance(vertex.Position, Vector3.Lerp(from.Position, to.Position, t)) < tolerance
            && Vector3.Distance(vertex.Color.ToVector().AsVector3(), color.ToVector().AsVector3()) < ColorTolerance
            && MathF.Abs(vertex.Color.A - color.A) < OutlineTolerance
            && Vector2.Distance(vertex.Uv, Vector2.Lerp(from.Uv, to.Uv, t)) < PaintTolerance
            && Vector2.Distance(vertex.Uv2, Vector2.Lerp(from.Uv2, to.Uv2, t)) < FoldTolerance
            && IsBetween(vertex.Weight, from.Weight, to.Weight, t);
    }

    static bool IsBetween(BoneWeight weight, BoneWeight from, BoneWeight to, float t)
    {
        int[] bones = [weight.Bone0, weight.Bone1, weight.Bone2, weight.Bone3];
        return Array.TrueForAll(bones, bone =>
            MathF.Abs(WeightOf(bone, weight) - float.Lerp(WeightOf(bone, from), WeightOf(bone, to), t)) < WeightTolerance);
    }

    static float WeightOf(int bone, BoneWeight weight)
    {
        var (bone0, bone1, bone2, bone3, weights) = weight;
        return (bone0 == bone ? weights.X : 0) + (bone1 == bone ? weights.Y : 0)
            + (bone2 == bone ? weights.Z : 0) + (bone3 == bone ? weights.W : 0);
    }
}
