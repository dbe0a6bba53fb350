/*
 * Walks a tree of statements and flattens it into a sequence of calls to draw. Define fills the
 * dictionary that "use" looks names up in; Run then starts one definition, and RunChildren
 * dispatches its children, recursing through Repeat, RunBothSides and Use. Transform, variables
 * and progress travel down in copies of Scope, so a block can't change them for its surroundings.
 * The copies share one Random, so the order of execution decides which random numbers a statement
 * gets.
 */
using System.Numerics;

namespace Vorn.Packing;

/// <summary>
/// Runs the statements that scenery and paintings share ("group", "repeat", "mirror", "use", "let") and passes every other
/// statement on, with plain numbers and its transform. The syntax is described in Content/scene/go/README.md.
/// </summary>
/// <param name="definitions">The statements that "use" can name.</param>
/// <param name="draw">Receives the primitives.</param>
sealed class Expander(IReadOnlyDictionary<string, Statement> definitions, Action<Statement, Scope> draw)
{
    const int MaxRepeats = 2000;

    /// <summary>
    /// Holds only the definitions in progress, so that one can be used many times in a row but not
    /// from within itself.
    /// </summary>
    readonly HashSet<Statement> running = [];

    /// <summary>The files of all definitions that have run.</summary>
    public List<Source> Inputs { get; } = [];

    /// <summary>Adds the top-level statements of a source by name. Each must start with one of the keywords.</summary>
    public static void Define(Dictionary<string, Statement> definitions, Source source, params string[] keywords)
    {
        foreach (var statement in Statement.Parse(source))
        {
            if (!keywords.Contains(statement.Keyword)) throw statement.UnknownKeyword();
            var words = statement.Arguments();
            var name = words.Word();
            // The dictionary may already hold names from other sources, so a name must be unique
            // across them all, whatever its keyword.
            if (definitions.TryAdd(name, statement)) continue;
            throw words.Error($"'{name}' is already defined in {definitions[name].Source.Path}.");
        }
    }

    public void Run(Statement definition, Scope scope)
    {
        if (!running.Add(definition)) throw definition.Error("This definition uses itself.");
        // The definition that was run first comes first, and MeshTemplate emits its template for
        // inputs[0].
        if (!Inputs.Contains(definition.Source)) Inputs.Add(definition.Source);
        RunChildren(definition, scope);
        running.Remove(definition);
    }

    /// <summary>
    /// Each new matrix goes on the left, so the last option applies to a point first: "at 5 0 scale
    /// 2" takes x = 1 to 2, then to 7. The words are resolved before this call, so a variable set
    /// by "with" reaches the children but not the rest of its own statement.
    /// </summary>
    static Scope ReadOptions(WordReader words, Scope scope)
    {
        while (!words.AtEnd)
        {
            scope = words.Word() switch
            {
                "with" => scope with { Variables = scope.Variables.SetItem(words.Word(), words.Word()) },
                var option => scope with { Transform = ReadTransform(option, words, scope.Random) * scope.Transform },
            };
        }
        return scope;
    }

    static Matrix4x4 ReadTransform(string option, WordReader words, Random random) => option switch
    {
        "at" => Matrix4x4.CreateTranslation(words.Number(), words.Number(), words.NumberOr(0)),
        "scatter" => Matrix4x4.CreateTranslation(PointInside(new(words.Vector2(), words.NumberOr(0)), random)),
        "pitch" => Matrix4x4.CreateRotationX(float.DegreesToRadians(words.Number())),
        "yaw" => Matrix4x4.CreateRotationY(float.DegreesToRadians(words.Number())),
        "roll" => Matrix4x4.CreateRotationZ(float.DegreesToRadians(words.Number())),
        "scale" => Matrix4x4.CreateScale(ReadScale(words)),
        _ => throw words.UnknownOption(),
    };

    /// <summary>
    /// One number scales all axes, while "scale 2 3" gives (2, 3, 1). The product is 0 as soon as
    /// one factor is; negative factors pass.
    /// </summary>
    static Vector3 ReadScale(WordReader words)
    {
        var x = words.Number();
        var scale = words.AtNumber ? new Vector3(x, words.Number(), words.NumberOr(1)) : new Vector3(x);
        return scale.X * scale.Y * scale.Z != 0 ? scale : throw words.Error("A scale can't be 0.");
    }

    /// <summary>Uniformly distributed in an ellipsoid, or in an ellipse if one radius is 0.</summary>
    static Vector3 PointInside(Vector3 radii, Random random)
    {
        // Draws from the cube around the unit sphere until a point falls inside, then stretches it
        // by the radii, which keeps the distribution even. The number of random numbers used
        // therefore varies.
        while (true)
        {
            var point = new Vector3(Coordinate(radii.X), Coordinate(radii.Y), Coordinate(radii.Z));
            if (point.LengthSquared() <= 1) return point * radii;
        }

        // A radius of 0 pins its axis without using up a random number, and leaves the sphere test
        // to the other axes.
        float Coordinate(float radius) => radius == 0 ? 0 : (random.NextSingle() * 2) - 1;
    }

    void RunChildren(Statement parent, Scope scope)
    {
        foreach (var statement in parent.Children)
        {
            switch (statement.Keyword)
            {
                // Replaces the local scope, so the variable holds for later siblings and their
                // children, and ends with this block.
                case "let": scope = Let(Arguments(statement, scope), scope); break;
                case "group": RunChildren(statement, ReadOptions(Arguments(statement, scope), scope)); break;
                case "repeat": Repeat(statement, scope); break;
                case "mirror": RunBothSides(statement, scope); break;
                case "use": Use(Arguments(statement, scope), scope); break;
                // Children of a primitive, such as the rows of a floor, never pass through
                // RunChildren, so they must get their values here.
                default: draw(scope.Resolve(statement, withChildren: true), scope); break;
            }
        }
    }

    /// <summary>
    /// Leaves the children unresolved, because "let", "with" or a round may still supply their
    /// variables before they run.
    /// </summary>
    static WordReader Arguments(Statement statement, Scope scope) => scope.Resolve(statement, withChildren: false).Arguments();

    static Scope Let(WordReader words, Scope scope)
    {
        while (!words.AtEnd) scope = scope with { Variables = scope.Variables.SetItem(words.Word(), words.Word()) };
        return scope;
    }

    void Repeat(Statement statement, Scope scope)
    {
        // The count is resolved once, outside the rounds. Each round then resolves the whole
        // statement again, so that "~" draws new numbers and ">" follows the progress, and skips
        // the count word.
        var count = Arguments(statement, scope).Integer(0, MaxRepeats);
        for (var i = 0; i < count; i++)
        {
            // Five rounds get 0, 0.25, 0.5, 0.75 and 1. A single round gets the midpoint, where
            // the formula would divide 0 by 0.
            var round = scope with { Progress = count == 1 ? 0.5f : (float)i / (count - 1) };
            var words = Arguments(statement, round);
            words.Word();
            RunChildren(statement, ReadOptions(words, round));
        }
    }

    void RunBothSides(Statement statement, Scope scope)
    {
        // The mirror applies after the statement's own options but before the surrounding
        // transform, so the plane is that of the enclosing block. Both passes resolve the words
        // and children separately, so random values differ between the sides.
        var mirrored = scope with { Transform = Mirror.Matrix * scope.Transform };
        RunChildren(statement, ReadOptions(Arguments(statement, scope), scope));
        RunChildren(statement, ReadOptions(Arguments(statement, mirrored), mirrored));
    }

    /// <summary>
    /// The name must be read before the options that follow it. The caller's variables and progress
    /// stay visible inside the definition.
    /// </summary>
    void Use(WordReader words, Scope scope) =>
        Run(words.Reference("definition", definitions.GetValueOrDefault), ReadOptions(words, scope));
}
