using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A named run of cells in a texture.</summary>
/// <param name="Dries">The sprite breaks up like drying ink as its alpha falls, instead of fading.</param>
sealed record EffectSprite(string Texture, SpriteSheet Sheet, bool Dries);

/// <summary>The top-level definitions of all effect sources. Any source can use what another defines.</summary>
sealed class EffectLibrary(SourceSet sources)
{
    readonly Dictionary<(string Kind, string Name), Statement> definitions = [];
    readonly Dictionary<string, EffectSprite> sprites = [];
    readonly List<Statement> effects = [];
    int unfinishedSources;

    public Palette Palette => sources.Palette;

    /// <summary>False if a source had an error.</summary>
    public bool IsComplete => unfinishedSources == 0;

    public void Add(Source source)
    {
        unfinishedSources++;
        foreach (var statement in Statement.Parse(source))
        {
            if (statement.Keyword == "sheet") AddSheet(statement);
            else if (statement.Keyword is "effect" or "style" or "group") Define(statement);
            else throw statement.UnknownKeyword();
        }
        unfinishedSources--;
    }

    public List<Statement> EffectsOf(Source source) => effects.FindAll(effect => effect.Source == source);

    /// <summary>Reads a name and returns the statements of the style or group that has it.</summary>
    public IReadOnlyList<Statement> Body(string kind, WordReader words)
    {
        var definition = words.Reference(kind, name => definitions.GetValueOrDefault((kind, name)));
        words.ExpectEnd();
        return definition.Children;
    }

    public EffectSprite Sprite(WordReader words) => words.Reference("sprite", sprites.GetValueOrDefault);

    void Define(Statement statement)
    {
        var (kind, name) = (statement.Keyword, statement.Arguments().Word());
        if (!definitions.TryAdd((kind, name), statement)) throw statement.Error($"The {kind} '{name}' is defined twice.");
        if (kind == "effect") effects.Add(statement);
    }

    void AddSheet(Statement statement)
    {
        var words = statement.Arguments();
        var texture = words.Word();
        var grid = new SpriteSheet { Columns = words.Integer(min: 1), Rows = words.Integer(min: 1) };
        words.ExpectEnd();
        sources.Require(texture, statement, $"There is no texture '{texture}'.");
        var cells = grid.Columns * grid.Rows;
        foreach (var row in statement.Children)
        {
            var cell = row.Arguments();
            var first = cell.Integer(0, cells - 1);
            var sheet = grid with { First = first, Count = cell.AtNumber ? cell.Integer(1, cells - first) : 1 };
            var sprite = new EffectSprite(texture, sheet, Dries: cell.Accept("dries"));
            cell.ExpectEnd();
            if (!sprites.TryAdd(row.Keyword, sprite)) throw row.Error($"The sprite '{row.Keyword}' is defined twice.");
        }
    }
}
