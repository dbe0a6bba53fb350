/*
 * Turns the statements of the rules source into one JSON object with a section per keyword, each
 * mapping an id to its rule. Compile hands the parsed statements to a Reader, which fills the
 * sections and then checks the career, monster, item and constant tables against them. A mismatch
 * throws before anything is emitted. Herbs is filled from the finished rules, so it stays empty
 * until Compile has run.
 */
using System.Globalization;
using System.Text.Json.Nodes;

namespace Vorn.Packing;

/// <summary>
/// Compiles the ".rules" source to rules.json of the world file, which the server's FightRules class reads. The syntax is
/// documented in Content/rules/README.md.
/// </summary>
sealed class RulesCompiler : ISourceCompiler
{
    const string Kind = "rules";
    const string Monsters = "monsterecontcs", Careers = "charactorbaseinfoecont", Skills = "skillsumecontcs";
    const int SlotPriceConstant = 43010, MaxSlotsConstant = 43011;

    public IReadOnlyList<string> Kinds => [Kind];

    public bool NeedsEarlierResults => true;

    /// <summary>The ids of the herbs that give something.</summary>
    public HashSet<string> Herbs { get; } = [];

    public void Compile(SourceSet sources) => sources.ForSingle(Kind, source =>
    {
        var rules = new Reader(sources).Read(Statement.Parse(source));
        if (rules["herbs"] is JsonObject herbs) Herbs.UnionWith(herbs.Select(static herb => herb.Key));
        sources.EmitForServer("rules", source, rules);
    });

    sealed class Reader(SourceSet sources)
    {
        /// <summary>The table that contains the ids of each kind of statement. Herbs are rows of a script's table.</summary>
        static readonly Dictionary<string, string?> tables = new()
        {
            ["career"] = Careers,
            ["monster"] = Monsters,
            ["strike"] = "skilleffectecontcs",
            ["skill"] = Skills,
            ["buff"] = "buffecontcs",
            ["herb"] = null,
        };

        readonly JsonObject rules = [];

        public JsonObject Read(List<Statement> statements)
        {
            // Buffs first, because the other statements refer to them.
            foreach (var statement in statements.OrderBy(static statement => statement.Keyword != "buff")) ReadRule(statement);
            // These checks need complete sections, so they come after the last statement.
            RequireAll("career");
            RequireAll("monster");
            sources.Tables.Rows(ItemCatalog.Table).ForEach(CheckItem);
            sources.Tables.Rows("constecont").ForEach(CheckConstant);
            return rules;
        }

        /// <summary>
        /// Reads an item, a chance from 0 to 1 and an optional "count". The initialisers run in
        /// written order, which is the order of the words, so they can't be rearranged.
        /// </summary>
        JsonObject ReadDrop(WordReader words)
        {
            var item = sources.Items.Read(words);
            return new JsonObject
            {
                ["item"] = item,
                ["chance"] = words.Number(0, 1),
                ["count"] = words.Accept("count") ? sources.Items.ReadCount(words, item) : 1,
            };
        }

        /// <summary>
        /// Adds an "s" to the keyword, so "buff" gives "buffs". The section is created on first
        /// use, even by a lookup, so callers get an empty object rather than null.
        /// </summary>
        JsonObject Section(string keyword) => (rules[$"{keyword}s"] ??= new JsonObject()).AsObject();

        void ReadRule(Statement statement)
        {
            var words = statement.Arguments();
            if (!tables.TryGetValue(statement.Keyword, out var table)) throw statement.UnknownKeyword();
            var id = table is null ? words.Integer(min: 1) : sources.Tables.ReadKey(words, table);
            var rule = new JsonObject();
            if (!Section(statement.Keyword).TryAdd($"{id}", rule)) throw words.Error($"{id} is defined twice.");
            words.ExpectEnd();
            foreach (var child in statement.Children)
            {
                var values = child.Arguments();
                // Drops collect in an array because a monster may have several. Any other child is
                // a single value, and a repeated one replaces the earlier.
                if ((statement.Keyword, child.Keyword) is ("monster", "drop"))
                    (rule["drops"] ??= new JsonArray()).AsArray().Add(ReadDrop(values));
                else
                    rule[child.Keyword] = ReadValue(statement.Keyword, child, values);
                // Flags such as "timid" read no words, so this rejects anything written after
                // them.
                values.ExpectEnd();
            }
            // Checked after the children, so they may come in any order. Strikes and skills
            // require nothing.
            var required = statement.Keyword switch
            {
                "career" or "monster" => "life",
                "buff" => "lasts",
                "herb" => "item",
                _ => null,
            };
            if (required != null && !rule.ContainsKey(required)) throw statement.Error($"Expected '{required}' below this.");
        }

        /// <summary>
        /// Lists the allowed pairs of parent and child. "life 100 5" gives a career first 100 and
        /// perLevel 5; a monster's perLevel is 0 and reads no second number, so the 5 is left over
        /// and ExpectEnd throws.
        /// </summary>
        JsonNode ReadValue(string parent, Statement statement, WordReader words) => (parent, statement.Keyword) switch
        {
            ("career" or "monster", "life" or "attack") =>
                new JsonObject { ["first"] = words.Positive(), ["perLevel"] = parent == "career" ? words.NumberOr(0) : 0 },
            ("monster", "exp") or ("buff", "stacks") or ("skill", "summons") => words.Integer(min: 1),
            ("herb", "item") => sources.Items.Read(words),
            ("monster", "respawn") or ("strike", "damage" or "knock") => words.Positive(),
            ("buff", "lasts" or "heal" or "damage") => words.Positive(),
            ("monster", "timid") or ("buff", "stuns" or "shields") => true,
            ("strike" or "skill", "buff") => ReadBuff(words),
            ("skill", "flash") => sources.Tables.ReadKey(words, tables["buff"]!),
            ("skill", "then") => sources.Tables.ReadKey(words, Skills),
            _ => throw statement.UnknownKeyword(),
        };

        /// <summary>
        /// Accepts only buffs that have a statement, which works because Read handles all buffs
        /// before other statements. "flash" looks in the buff table instead.
        /// </summary>
        int ReadBuff(WordReader words)
        {
            var id = words.Integer();
            return Section("buff").ContainsKey($"{id}") ? id : throw words.Error($"There is no statement 'buff {id}'.");
        }

        /// <summary>
        /// Throws for the first table row without a statement. The keyword needs a table, so "herb"
        /// can't be passed.
        /// </summary>
        void RequireAll(string keyword)
        {
            if (sources.Tables.Rows(tables[keyword]!).Find(row => !Section(keyword).ContainsKey($"{row.Id}")) is { } missing)
                throw missing.Error($"There is no statement '{keyword} {missing.Id}' in the rules file.");
        }

        /// <summary>The server refuses to start with an item that it can't stack or use.</summary>
        void CheckItem(TableRow item)
        {
            if (item.Number("stack") < 1) throw item.Error($"Item {item.Id} needs a stack of 1 or more.");
            var value = item.Text("useValue");
            // An empty useType passes with any useValue. A buff is compared as text with the
            // section's keys, so "12" finds buff 12 but "012" doesn't.
            var isUsable = item.Text("useType") switch
            {
                "" => true,
                "coins" => int.TryParse(value, CultureInfo.InvariantCulture, out _),
                "buff" => Section("buff").ContainsKey(value),
                _ => false,
            };
            if (!isUsable) throw item.Error("An item is used for 'coins' with a number, or for a 'buff' of the rules file.");
        }

        /// <summary>The server refuses to start unless the price and the limit of a bag's slots are numbers.</summary>
        static void CheckConstant(TableRow constant)
        {
            var isNumber = int.TryParse(constant.Text("content"), CultureInfo.InvariantCulture, out _);
            // The "or" belongs to the pattern and binds before "&&", so a number is demanded of
            // both constants, and other rows pass with any text.
            if (constant.Id is SlotPriceConstant or MaxSlotsConstant && !isNumber)
                throw constant.Error($"The constant {constant.Id} must be a whole number.");
        }
    }
}
