/*
 * Turns model and item statements into the Models and Items lists. Read is the entry point and
 * takes models before items, because ReadValue looks up model ids in Models. Names of tables and
 * texts are resolved at once through the shared SourceSet, while rows of the numbered script
 * tables are only noted in ScriptRows for a later check. LookCompiler calls Read once and then
 * serializes the lists.
 */
namespace Vorn.Packing;

/// <param name="Model">A skin part, a prop, or the id of a pet's entity.</param>
/// <param name="OffHand">The prop in the other hand.</param>
sealed record LookModel(int Id, string Model, string? OffHand);

/// <param name="Values">For each property one value, or one value for each career.</param>
sealed record LookItem(int Id, string Key, int Quality, bool Start, string Slot, Dictionary<string, int[]> Values);

/// <summary>A row of lua/config/tables.lua that an item needs, with the error for a missing one.</summary>
sealed record ScriptRow(string Table, string Id, SourceException Missing);

/// <summary>Reads the statements of a ".looks" source, and checks what they refer to.</summary>
sealed class LookReader(SourceSet sources)
{
    const string ModelReference = "model", Careers = "charactorbaseinfoecont", Entities = "entityidecont";
    const int MaxQuality = 6;

    /// <summary>What each property refers to: a model, a table, or the number of a table of lua/config/tables.lua.</summary>
    static readonly Dictionary<string, string> references = new()
    {
        ["cloth"] = ModelReference,
        ["head"] = ModelReference,
        ["weapon"] = ModelReference,
        ["pet"] = ModelReference,
        ["pet2"] = ModelReference,
        ["glow"] = "fowinglightecont",
        ["shimmer"] = "dressflowecont",
        ["footprints"] = "footmarkfxecont",
        ["ornament"] = "fantasyecont",
        ["morph"] = "morphecont",
        ["costume"] = "changeclothesecont",
        ["mount"] = "14",
        ["wing"] = "20",
        ["title"] = "21",
        ["honor"] = "23",
        ["medal"] = "41",
        ["follower"] = Entities,
        ["baby"] = Entities,
        ["escort"] = Entities,
        ["dragon"] = Entities,
        ["follower-halo"] = "42",
        ["baby-halo"] = "43",
    };

    public List<LookModel> Models { get; } = [];

    public List<LookItem> Items { get; } = [];

    /// <summary>Checked by <see cref="ScriptTableRules"/>, once all scripts exist.</summary>
    public List<ScriptRow> ScriptRows { get; } = [];

    /// <summary>
    /// False sorts before true, so the test puts models first, and OrderBy is stable, so each group
    /// keeps its source order. An unknown keyword throws only after all models have been read.
    /// </summary>
    public void Read(List<Statement> statements)
    {
        // Models first, because the items refer to them.
        foreach (var statement in statements.OrderBy(static statement => statement.Keyword != "model"))
        {
            if (statement.Keyword == "model") Models.Add(ReadModel(statement));
            else if (statement.Keyword == "item") Items.Add(ReadItem(statement));
            else throw statement.UnknownKeyword();
        }
    }

    /// <summary>The server's enum and the scripts spell a property without hyphens.</summary>
    static string NameOf(Statement property) => property.Keyword.Replace("-", "");

    LookModel ReadModel(Statement statement)
    {
        var words = statement.Arguments();
        var id = words.Integer(min: 1);
        if (Models.Exists(model => model.Id == id)) throw words.Error($"The model {id} is defined twice.");
        // A number is read as a key of the entity table and stored as text; a word names a part or
        // prop.
        var name = words.AtNumber ? $"{sources.Tables.ReadKey(words, Entities)}" : ReadAsset();
        var offHand = words.AtEnd ? null : ReadAsset();
        words.ExpectEnd();
        return new LookModel(id, name, offHand);

        string ReadAsset()
        {
            var asset = words.Word();
            // Parts are looked up first, under their prefix. Only a name that is no part has to
            // exist as a prop.
            var isPart = sources.FindAsset(ActorAssets.PartPrefix + asset) != null;
            if (!isPart) sources.Require($"actor/goref/{asset}", statement, $"There is no part or prop '{asset}'.");
            return asset;
        }
    }

    LookItem ReadItem(Statement statement)
    {
        var words = statement.Arguments();
        var id = words.Integer(min: 1);
        if (Items.Exists(item => item.Id == id)) throw words.Error($"The item {id} is defined twice.");
        var key = words.Word();
        // An item with the key "hat" needs both "item.hat" and "item.hat_about", so the catalog
        // must be filled before looks are read.
        sources.Texts.Require($"item.{key}", statement.Line);
        sources.Texts.Require($"item.{key}_about", statement.Line);
        var quality = words.Accept("quality") ? words.Integer(1, MaxQuality) : 1;
        var start = words.Accept("start");
        words.ExpectEnd();
        if (statement.Children.Count == 0) throw statement.Error("Expected a property below this.");
        var values = new Dictionary<string, int[]>();
        foreach (var property in statement.Children)
        {
            // ReadValues runs before TryAdd, so a bad value is reported ahead of a duplicate.
            // Names are stored without hyphens: "baby-halo" becomes "babyhalo".
            if (!values.TryAdd(NameOf(property), ReadValues(property))) throw property.Error("This property is set twice.");
        }
        sources.Items.AddLook(id);
        // The first property below the item decides its slot, so the order of properties matters.
        return new LookItem(id, key, quality, start, NameOf(statement.Children[0]), values);
    }

    /// <summary>
    /// Reads at least one value, up to the end of the arguments. With three career rows, one or
    /// three values are accepted and two are refused; a single value is not repeated here.
    /// </summary>
    int[] ReadValues(Statement property)
    {
        if (!references.TryGetValue(property.Keyword, out var reference)) throw property.UnknownKeyword();
        var words = property.Arguments();
        List<int> values = [ReadValue(words, reference)];
        while (!words.AtEnd) values.Add(ReadValue(words, reference));
        return values.Count == 1 || values.Count == sources.Tables.Rows(Careers).Count
            ? [.. values]
            : throw property.Error("Expected one value, or one for each career.");
    }

    /// <summary>
    /// The reference picks the check: "model" needs an id in Models, a leading digit as in "14"
    /// notes a script row, and other names are tables whose key is read. Zero skips all of this.
    /// </summary>
    int ReadValue(WordReader words, string reference)
    {
        if (words.Accept("0")) return 0;
        var isScriptTable = char.IsAsciiDigit(reference[0]);
        if (reference != ModelReference && !isScriptTable) return sources.Tables.ReadKey(words, reference);
        var id = words.Integer(min: 1);
        if (isScriptTable)
        {
            // Built while the reader still stands at this word, but not thrown, so that the later
            // check can report the right place.
            var missing = words.Error($"Table {reference} of lua/config/tables.lua has no row {id}.");
            ScriptRows.Add(new ScriptRow(reference, $"{id}", missing));
        }
        else if (!Models.Exists(model => model.Id == id))
        {
            throw words.Error($"There is no model {id}.");
        }
        return id;
    }
}
