/*
 * Expands one parsed effect statement into a flat list of layers. Read takes the effect's own
 * arguments, then AddLayers walks the child statements, descending into groups at "use" and
 * creating a layer for every other statement. Apply then feeds each layer its settings, descending
 * into styles at "like". The order of settings decides the result, since most later values replace
 * earlier ones.
 */
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>One effect statement, with its groups and styles expanded into layers.</summary>
sealed class EffectSource
{
    /// <summary>Deeper than this, styles or groups must be using each other.</summary>
    const int MaxNesting = 8;

    readonly EffectLibrary library;

    /// <summary>What each layer starts from.</summary>
    EmitterSettings defaults = new();

    EffectSource(string name, EffectLibrary library)
    {
        Name = name;
        this.library = library;
    }

    public string Name { get; }

    /// <summary>The effect is drawn among the panels, and its lengths are pixels.</summary>
    public bool IsInterface { get; private set; }

    public List<EffectLayer> Layers { get; } = [];

    public static EffectSource Read(Statement statement, EffectLibrary library)
    {
        var words = statement.Arguments();
        var effect = new EffectSource(words.Word(), library) { IsInterface = words.Accept("interface") };
        // Must precede AddLayers, because CreateLayer starts each emitter from these defaults. The
        // words have a fixed order: name, "interface", "loop" with its duration.
        if (words.Accept("loop")) effect.defaults = new EmitterSettings { Loop = true, Duration = words.Positive() };
        words.ExpectEnd();
        effect.AddLayers(statement.Children, overrides: [], depth: 0);
        return effect.Layers.Count > 0 ? effect : throw statement.Error("An effect needs at least one layer.");
    }

    /// <param name="overrides">Settings that are applied to each layer after its own.</param>
    void AddLayers(IReadOnlyList<Statement> statements, IReadOnlyList<Statement> overrides, int depth)
    {
        foreach (var statement in statements)
        {
            // The effect's own statements have depth 0 and each "use" adds 1, so the statements of
            // a ninth nested group fail. Without this limit a group that uses itself would recurse
            // until the stack overflows.
            if (depth > MaxNesting) throw statement.Error("This group uses itself.");
            if (statement.Keyword == "use")
            {
                // Outer overrides go last and so win: with "size 1" in the group, "size 2" below
                // this "use" and "size 3" from an outer one, the size is 3. "at" and "delay" add
                // up instead.
                AddLayers(library.Body("group", statement.Arguments()), [.. statement.Children, .. overrides], depth + 1);
                continue;
            }
            var layer = CreateLayer(statement);
            Apply(layer, [.. statement.Children, .. overrides], depth: 0);
            // Waits until the overrides are applied, because the checks combine several settings.
            layer.Validate(statement);
            Layers.Add(layer);
        }
    }

    EffectLayer CreateLayer(Statement statement)
    {
        var (words, emitter) = (statement.Arguments(), new EmitterSyntax(defaults, library.Palette));
        EffectLayer layer = statement.Keyword switch
        {
            "sprites" => new SpriteLayer(emitter, library.Sprite(words), BillboardMode.Facing),
            "mark" => new SpriteLayer(emitter, library.Sprite(words), BillboardMode.Flat),
            "arc" => new StrokeLayer(emitter, StrokePath.Arc(words), library.Palette),
            "ribbon" => new StrokeLayer(emitter, StrokePath.Through(words), library.Palette),
            _ => throw statement.UnknownKeyword(),
        };
        words.ExpectEnd();
        return layer;
    }

    void Apply(EffectLayer layer, IReadOnlyList<Statement> settings, int depth)
    {
        foreach (var setting in settings)
        {
            if (depth > MaxNesting) throw setting.Error("This style uses itself.");
            if (setting.Children is [var child, ..]) throw child.Error("A setting has no statements below it.");
            var words = setting.Arguments();
            // The style is expanded in place, so settings after "like" override it and those
            // before it are overridden.
            if (setting.Keyword == "like") Apply(layer, library.Body("style", words), depth + 1);
            else if (!layer.Read(setting.Keyword, words)) throw setting.UnknownKeyword();
            words.ExpectEnd();
        }
    }
}
