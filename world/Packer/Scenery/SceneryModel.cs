/*
 * Holds everything one piece contributes to a scene: solids, cards, obstacles and a walkable
 * floor. The constructor runs the piece through an Expander, which hands each primitive to Add,
 * and Add sorts it into one of these collections with its transform applied or stored. Syntax
 * errors and random choices are settled there, while the triangles of the solids wait in builders
 * until Solid or Bounds is first read.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// One piece of scenery in its own space: the origin is at its foot and its front faces -z. Triangles are built on first use,
/// from any thread.
/// </summary>
sealed class SceneryModel
{
    const int RoundObstacleCorners = 8;

    /// <summary>
    /// Builders that have not run yet, each with the transform that BuildSolid applies to its
    /// result.
    /// </summary>
    readonly List<(Func<MeshBuilder> Build, Matrix4x4 Transform)> solids = [];
    readonly List<Card> cards = [];
    readonly List<Vector3[]> obstacles = [];
    /// <summary>
    /// The default mode of Lazy lets one thread build while others wait, and all callers then share
    /// the same mesh.
    /// </summary>
    readonly Lazy<MeshBuilder> solid;
    readonly Lazy<(Vector3, Vector3)> bounds;
    readonly Palette palette;
    readonly CardAtlas atlas;

    public SceneryModel(string name, IReadOnlyDictionary<string, Statement> definitions, Palette palette, CardAtlas atlas)
    {
        Name = name;
        this.palette = palette;
        this.atlas = atlas;
        solid = new(BuildSolid);
        bounds = new(MeasureBounds);
        // Add needs the palette and the atlas, so both must be set before the expander runs.
        var expander = new Expander(definitions, Add);
        expander.Run(definitions[name], Scope.For(name));
        // Obstacles and a floor alone don't count, since neither is drawn. MeasureBounds also
        // needs something to measure.
        if (!HasSolid && cards.Count == 0) throw definitions[name].Error("This piece has nothing to draw.");
        // Can only be read after the run, which fills the list. The atlas goes last to keep the
        // piece's own source first.
        Inputs = [.. expander.Inputs, .. atlas.Inputs];
    }

    public string Name { get; }

    /// <summary>The sources that the model depends on, starting with its own.</summary>
    public IReadOnlyList<Source> Inputs { get; }

    /// <summary>
    /// Answers without building any triangles.
    /// </summary>
    public bool HasSolid => solids.Count > 0;

    public MeshBuilder Solid => solid.Value;

    public IReadOnlyList<Card> Cards => cards;

    /// <summary>Convex outlines on the ground, which are not walkable.</summary>
    public IReadOnlyList<Vector3[]> Obstacles => obstacles;

    /// <summary>The triangles that are walked on instead of the terrain, such as a bridge's deck. They are not drawn.</summary>
    public MeshBuilder Floor { get; } = new();

    /// <summary>
    /// Covers solids and cards, but not obstacles or the floor. The first read also builds Solid.
    /// </summary>
    public (Vector3 Min, Vector3 Max) Bounds => bounds.Value;

    /// <summary>
    /// Three numbers make an octagon with the third as its radius, four a rectangle with full width
    /// and depth: "0 0 2" reaches 2 from the centre, "0 0 2 4" spans x from -1 to 1 and z from -2
    /// to 2. Both list their corners in the same direction, from +x towards +z.
    /// </summary>
    static Vector3[] ReadObstacle(WordReader words)
    {
        var (x, z, size) = (words.Number(), words.Number(), words.Number());
        var center = new Vector3(x, 0, z);
        if (words.AtEnd)
        {
            var angles = Enumerable.Range(0, RoundObstacleCorners).Select(static i => i * MathF.Tau / RoundObstacleCorners);
            return [.. angles.Select(angle => center + (size * new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle))))];
        }
        var (right, forward) = (Vector3.UnitX * size / 2, Vector3.UnitZ * words.Number() / 2);
        words.ExpectEnd();
        return [center - right - forward, center + right - forward, center + right + forward, center - right + forward];
    }

    /// <summary>A strip of a given width through "y z" rows.</summary>
    static MeshBuilder ReadFloor(Statement statement)
    {
        var words = statement.Arguments();
        var width = words.Number();
        words.ExpectEnd();
        // Each row becomes a vector whose X is the height and whose Y is the depth z. Sorting by z
        // lets the source list them in any order without folding the strip.
        var rows = statement.Children.Select(static row => row.Words().Vector2()).OrderBy(static row => row.Y).ToList();
        if (rows.Count < 2) throw statement.Error("A floor needs at least two rows.");
        var strip = new MeshBuilder();
        strip.AddGrid(1, rows.Count - 1, (column, row) =>
            new ShapeVertex(new Vector3((column - 0.5f) * width, rows[row].X, rows[row].Y), Color.White));
        return strip;
    }

    /// <summary>
    /// Receives statements whose variables and expressions are already plain values. Any keyword
    /// not listed here is left to SolidSyntax, which throws if it is unknown.
    /// </summary>
    void Add(Statement statement, Scope scope)
    {
        var transform = scope.Transform;
        switch (statement.Keyword)
        {
            case "card":
                cards.Add(ReadCard(statement.Arguments(), scope.Random).Transformed(transform));
                break;
            case "block":
                obstacles.Add([.. ReadObstacle(statement.Arguments()).Select(point => Vector3.Transform(point, transform))]);
                break;
            case "floor":
                Floor.Append(ReadFloor(statement), transform);
                break;
            default:
                // Reading now, not in BuildSolid, reports errors during construction and takes
                // random numbers in statement order, so that a later build on another thread
                // doesn't touch the shared Random.
                solids.Add((SolidSyntax.Read(statement, palette, scope.Random), transform));
                break;
        }
    }

    Card ReadCard(WordReader words, Random random)
    {
        var image = words.Reference("image", atlas.Find);
        // Half of all cards are mirrored, which doubles the variety of the atlas.
        var card = new Card(image, words.Vector3(), words.Number()) { Stretch = random.Next(2) == 0 ? 1 : -1 };
        // Options apply in order. "stretch" multiplies, so the random sign survives: -1 with
        // "stretch 1.5" gives -1.5. "tint" replaces the whole colour, so "alpha" has to come after
        // it.
        while (!words.AtEnd)
        {
            card = words.Word() switch
            {
                "roll" => card with { Roll = float.DegreesToRadians(words.Number()) },
                "stretch" => card with { Stretch = card.Stretch * words.Number() },
                "tint" => card with { Tint = words.Color(palette) },
                "alpha" => card with { Tint = card.Tint.WithAlpha(words.Number()) },
                "flat" => card with { IsFlat = true },
                _ => throw words.UnknownOption(),
            };
        }
        return card;
    }

    MeshBuilder BuildSolid()
    {
        var mesh = new MeshBuilder();
        foreach (var (build, transform) in solids) mesh.Append(build(), transform);
        // Sorts once all solids are merged, so that the order spans the whole piece and not each
        // solid by itself.
        OutsideFirst.Sort(mesh);
        return mesh;
    }

    (Vector3, Vector3) MeasureBounds()
    {
        // A piece without solids has an empty mesh here and is measured by its cards alone.
        // Aggregate has no seed and would throw if there were no points at all.
        var corners = cards.SelectMany(static card => card.Corners().Select(card.PointAt));
        var points = Solid.Vertices.Select(static vertex => vertex.Position).Concat(corners).ToList();
        return (points.Aggregate(Vector3.Min), points.Aggregate(Vector3.Max));
    }
}
