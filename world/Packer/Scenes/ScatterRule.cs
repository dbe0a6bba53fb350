/*
 * Turns one statement into the settings and tests that Scatterer applies to each grid cell. The
 * constructor reads the pieces first, because they fix the seed that "patches" uses. Each child
 * row is then offered to ReadSetting, and what that declines goes to ReadCondition, which returns
 * a test bound to the terrain. Settings keep their defaults unless a row replaces them, while
 * conditions accumulate and must all hold.
 */
using System.Numerics;

namespace Vorn.Packing;

/// <summary>A parsed "scatter" statement: which pieces grow where, and how densely.</summary>
sealed class ScatterRule
{
    /// <summary>
    /// Limits the work, as Scatterer visits every cell: a spacing of 0.25 already means 16 cells
    /// for each square metre.
    /// </summary>
    const float MinSpacing = 0.25f;

    readonly List<Predicate<Vector2>> conditions = [];

    public ScatterRule(Statement statement, Terrain terrain, SceneContents contents)
    {
        Statement = statement;
        var names = statement.Arguments();
        // At least one piece is read, so Scatterer can safely take a remainder by the count.
        do
        {
            Pieces.Add(names.Reference("piece of scenery", contents.Find));
            // Each name is mixed with the seed so far. Rules with the same list of pieces share a
            // seed, and so the same throws in the same cell.
            Seed = Noise.Seed(Pieces[^1].Name, Seed);
        }
        while (!names.AtEnd);
        foreach (var child in statement.Children)
        {
            var words = child.Arguments();
            if (!ReadSetting(child.Keyword, words)) conditions.Add(ReadCondition(child, words, terrain));
            words.ExpectEnd();
        }
    }

    public Statement Statement { get; }

    public List<SceneryModel> Pieces { get; } = [];

    /// <summary>Derived from the names of the pieces, so that editing one rule does not move what the others scatter.</summary>
    public int Seed { get; }

    /// <summary>The side of the grid's cells, each of which gets at most one bunch.</summary>
    public float Spacing { get; private set; } = 1;

    /// <summary>The fraction of its cell over which a position varies.</summary>
    public float Jitter { get; private set; } = 1;

    /// <summary>
    /// Compared with one throw for each cell, so it drops whole bunches and not single pieces.
    /// </summary>
    public float Chance { get; private set; } = 1;

    public (float Min, float Max) Size { get; private set; } = (0.85f, 1.15f);

    /// <summary>The largest turn to either side, in degrees.</summary>
    public float Turn { get; private set; } = 30;

    public float Lift { get; private set; }

    /// <summary>The distance kept from the middle of every solid piece placed earlier.</summary>
    public float Gap { get; private set; }

    /// <summary>
    /// The radius is half the side of a square around the bunch's centre. Only that centre is
    /// tested by Allows, so pieces may reach past the edge of a condition.
    /// </summary>
    public (int Count, float Radius) Bunch { get; private set; } = (1, 0);

    public bool Allows(Vector2 point)
    {
        foreach (var condition in conditions)
        {
            if (!condition(point)) return false;
        }
        return true;
    }

    bool ReadSetting(string keyword, WordReader words)
    {
        switch (keyword)
        {
            case "every": Spacing = words.Number(); break;
            case "jitter": Jitter = words.Number(); break;
            case "chance": Chance = words.Number(); break;
            case "size": Size = (words.Number(), words.Number()); break;
            case "turn": Turn = words.Number(); break;
            case "up": Lift = words.Number(); break;
            case "gap": Gap = words.Number(); break;
            case "bunch": Bunch = (words.Integer(1, 20), words.Number()); break;
            // No word has been consumed here, so ReadCondition can read the row from its start.
            default: return false;
        }
        // Scatterer indexes each solid piece only as far as MaxGap around it, so a larger gap
        // would miss neighbours.
        if (Gap > Scatterer.MaxGap) throw words.Error($"The gap must be at most {Scatterer.MaxGap}.");
        return Spacing >= MinSpacing ? true : throw words.Error($"The spacing must be at least {MinSpacing}.");
    }

    Predicate<Vector2> ReadCondition(Statement condition, WordReader words, Terrain terrain)
    {
        switch (condition.Keyword)
        {
            // Comparing with the flag lets both keywords share one test: "except" accepts points
            // at the radius or beyond.
            case "within" or "except":
                var (center, radius, inside) = (words.Vector2(), words.Number(), condition.Keyword == "within");
                return point => (Vector2.Distance(point, center) < radius) == inside;
            case "patches":
                // The seed's low eight bits shift the noise by 0 to 255 on both axes, so rules
                // with different seeds can get different patches.
                var (size, threshold, offset) = (words.Number(), words.Number(), new Vector2(Seed & 255));
                return point => Noise.Value((point / size) + offset) > threshold;
            case "ahead":
                // Tests the ground this far along +z from the point, not the point itself.
                var (north, margin) = (new Vector2(0, words.Number()), words.NumberOr(0));
                return point => terrain.BoundaryDistance(point + north) > margin;
            default:
                // The keyword is resolved once, so an unknown one fails during reading and not
                // during scattering. Both limits are inclusive, and without a second number there
                // is no upper one: "shore 1 3" accepts 1 to 3, "shore 1" anything from 1.
                var field = FieldOf(condition, terrain);
                var (min, max) = (words.Number(), words.NumberOr(float.MaxValue));
                return point => field(point) is var value && value >= min && value <= max;
        }
    }

    static Func<Vector2, float> FieldOf(Statement condition, Terrain terrain) => condition.Keyword switch
    {
        "shore" => terrain.ShoreDistance,
        "path" => terrain.PathDistance,
        "clearing" => terrain.ClearingDistance,
        "boundary" => terrain.BoundaryDistance,
        "grass" => terrain.Grass,
        "x" => static point => point.X,
        "z" => static point => point.Y,
        _ => throw condition.UnknownKeyword(),
    };
}
