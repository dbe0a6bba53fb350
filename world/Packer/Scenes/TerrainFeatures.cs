using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A value that falls smoothly from <paramref name="Amount"/> at the centre to 0 at the radius.</summary>
readonly record struct Bump(Vector2 Center, float Radius, float Amount)
{
    public static float Sum(List<Bump> bumps, Vector2 point)
    {
        var sum = 0f;
        foreach (var (center, radius, amount) in bumps)
        {
            sum += amount * Noise.Smoothstep(radius, 0, Vector2.Distance(point, center));
        }
        return sum;
    }
}

/// <summary>The statements of a layout that shape the ground.</summary>
sealed class TerrainFeatures
{
    /// <summary>The side of a chunk of ground, in metres.</summary>
    public const int ChunkSize = 16;

    public Rect Extent { get; private set; }

    /// <summary>The materials in scene/mat.</summary>
    public string GroundMaterial { get; private set; } = "meadow";
    public string WaterMaterial { get; private set; } = "stream";

    /// <summary>The boundary of the walkable area runs at this distance around all paths and clearings.</summary>
    public float Verge { get; private set; }

    /// <summary>How far the ground rises outside the boundary.</summary>
    public float BankHeight { get; private set; }

    /// <summary>How much deeper the grass is outside the boundary.</summary>
    public float OuterWash { get; private set; }

    public List<Course> Paths { get; } = [];

    public List<Course> Waters { get; } = [];

    /// <summary>Level areas that scatter rules leave empty.</summary>
    public List<Course> Clearings { get; } = [];

    public IEnumerable<Leg> WalkableLegs => Paths.Concat(Clearings).SelectMany(static course => course.Legs);

    public List<Bump> Hills { get; } = [];

    /// <summary>Where the grass is deeper or thinner than elsewhere.</summary>
    public List<Bump> Washes { get; } = [];

    /// <summary>Returns false if the statement is not about the terrain.</summary>
    public bool Read(Statement statement)
    {
        switch (statement.Keyword)
        {
            case "ground": ReadGround(statement.Arguments()); break;
            case "boundary": ReadBoundary(statement.Arguments()); break;
            case "path": Paths.Add(Course.Parse(statement)); break;
            case "water": Waters.Add(Course.Parse(statement)); break;
            case "clearing": Clearings.Add(Course.Parse(statement)); break;
            case "hills": Hills.AddRange(statement.Children.Select(ReadBump)); break;
            case "washes": Washes.AddRange(statement.Children.Select(ReadBump)); break;
            default: return false;
        }
        return true;
    }

    static Bump ReadBump(Statement row)
    {
        var words = row.Words();
        var bump = new Bump(words.Vector2(), words.Positive(), words.Number());
        words.ExpectEnd();
        return bump;
    }

    void ReadGround(WordReader words)
    {
        Extent = Rect.Between(words.Vector2(), words.Vector2());
        if (Extent.Width <= 0 || Extent.Height <= 0 || Extent.Width % ChunkSize != 0 || Extent.Height % ChunkSize != 0)
        {
            throw words.Error($"The ground's width and depth must be positive multiples of {ChunkSize}.");
        }
        if (words.Accept("paint"))
        {
            GroundMaterial = words.Word();
            WaterMaterial = words.Word();
        }
        words.ExpectEnd();
    }

    void ReadBoundary(WordReader words)
    {
        Verge = words.Number();
        if (words.Accept("bank")) BankHeight = words.Number();
        if (words.Accept("wash")) OuterWash = words.Number();
        words.ExpectEnd();
    }
}
