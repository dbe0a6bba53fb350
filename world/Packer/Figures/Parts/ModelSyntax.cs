/*
 * Turns parsed statements into models in two passes: shapes are first registered by name, then the
 * remaining statements are read as models. Reading a model walks its children, where a tube gives
 * one placed tube and a use reads the named shape again, recursively, with its own dyes and
 * placement. The rig decides whether props or figure parts are expected. Shapes and paintings stay
 * on the instance, so one instance shares them between its models.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Reads ".figure" and ".props" sources. The syntax is described in world/Content/actor/README.md.</summary>
/// <param name="rig">Null for props.</param>
sealed class ModelSyntax(SourceSet sources, Rig? rig)
{
    readonly Dictionary<string, Statement> shapes = [];
    readonly Dictionary<Source, Painting> paintings = [];

    Palette Palette => sources.Palette;

    /// <summary>The models of all files. A model can use the shapes of any of them.</summary>
    public List<Model> Read(IEnumerable<Source> files)
    {
        var statements = files.SelectMany(Statement.Parse).ToLookup(static statement => statement.Keyword == "shape");
        foreach (var shape in statements[true])
        {
            if (!shapes.TryAdd(shape.Arguments().Word(), shape)) throw shape.Error("There already is a shape of this name.");
        }
        return [.. statements[false].Select(ReadModel)];
    }

    Model ReadModel(Statement statement)
    {
        if (statement.Keyword != (rig == null ? "prop" : "part")) throw statement.UnknownKeyword();
        var words = statement.Arguments();
        var name = words.Word();
        if (rig != null && !(name.Contains(rig.Name, StringComparison.Ordinal) && name[^1] is '0' or '1'))
        {
            throw words.Error($"A part's name must contain '{rig.Name}' and end in 0 (body) or 1 (head).");
        }
        // The painting is handed down into the shapes that the model uses, so one shape can show a
        // different texture in each model.
        var painting = words.Accept("texture") ? ReadPainting(words) : null;
        words.ExpectEnd();
        var tubes = ReadTubes(statement, painting, []);
        return tubes.Count > 0 ? new Model(name, statement, painting, tubes) : throw statement.Error("This has no tubes.");
    }

    Painting ReadPainting(WordReader words)
    {
        var id = $"actor/tex/{words.Word()}";
        var source = sources.Find(id, "svg") ?? throw words.Error($"There is no '{id}.svg'.");
        return paintings.GetValueOrDefault(source) ?? (paintings[source] = new Painting(source));
    }

    /// <param name="users">The shapes that are being read, to detect a cycle.</param>
    List<PlacedTube> ReadTubes(Statement owner, Painting? painting, Statement[] users)
    {
        var tubes = new List<PlacedTube>();
        // An effect adds no tube. It is accepted only without a rig, and PropCompiler reads it
        // from the prop's own children.
        foreach (var child in owner.Children)
        {
            if (child.Keyword == "tube") tubes.Add(new(FigureTube.Read(child, Palette, rig, painting), Matrix4x4.Identity));
            else if (child.Keyword == "use") tubes.AddRange(ReadUse(child.Arguments(), painting, [.. users, owner]));
            else if (child.Keyword != "effect" || rig != null) throw child.UnknownKeyword();
        }
        return tubes;
    }

    IEnumerable<PlacedTube> ReadUse(WordReader words, Painting? painting, Statement[] users)
    {
        var shape = words.Reference("shape", shapes.GetValueOrDefault);
        // The array holds only the owners on the path down to here, so using a shape twice side by
        // side is allowed. If a uses b and b uses a, the path is model, a, b when a comes up
        // again, and the error prevents endless recursion.
        if (users.Contains(shape)) throw words.Error($"The shape '{shape.Arguments().Word()}' uses itself.");
        var (transform, dyes) = (Matrix4x4.Identity, new Dictionary<Color, Color>());
        // Moves, turns and scales apply in the order written. Moving x = 0 by 1 and then scaling
        // by 2 about the origin gives 2; the other order gives 1.
        while (!words.AtEnd)
        {
            switch (words.Word())
            {
                // The index is evaluated first, so the colour to replace comes before its
                // replacement.
                case "dye": dyes[words.Color(Palette)] = words.Color(Palette); break;
                case "move": transform *= Matrix4x4.CreateTranslation(words.Vector3()); break;
                case "turn": transform *= Matrix4x4.CreateFromQuaternion(Rotation.FromEuler(words.Vector3())); break;
                case "scale": transform *= Matrix4x4.CreateScale(words.Number(), words.Vector3()); break;
                default: throw words.UnknownOption();
            }
        }
        // An inner use acts before the outer one, both in placement and in dyes: the outer dye
        // looks up the colour that the inner one left. Within one use, dyes don't chain.
        return ReadTubes(shape, painting, users).Select(item => new PlacedTube(
            item.Tube.WithRings(ring => ring with { Color = dyes.GetValueOrDefault(ring.Color, ring.Color) }),
            item.Transform * transform));
    }
}
