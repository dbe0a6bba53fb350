/*
 * Runs the script module config/tables in a ScriptRuntime, which prints each cell of its tables as
 * one line, and turns those lines into cells. The cells then serve three checks: references to
 * table sources, rows that the looks need, and rows with a certain column that map nodes need.
 * Herb nodes are also checked against the rules. It emits nothing; what it finds goes to the
 * problems of the source set, placed in the script or in the map's source.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Vorn.Script;

namespace Vorn.Packing;

/// <summary>
/// Checks the rows of lua/config/tables.lua that lead to an actor's model, and the looks and the nodes of the maps that refer to
/// rows: for a missing row the game shows nothing at all. Runs last, because the script loads generated ones.
/// </summary>
sealed class ScriptTableRules(MapCompiler maps, LookCompiler looks, RulesCompiler rules) : ISourceCompiler
{
    const string Module = "config/tables", EntityColumn = "entityId";
    /// <summary>
    /// Table numbers are text because they are compared with printed words.
    /// </summary>
    const string NpcTable = "9", HerbTable = "26", StoryTable = "27";

    /// <summary>
    /// The order of the printed values must stay the order in which ReadCells takes the words
    /// apart.
    /// </summary>
    const string PrintCells = $"""
        for number, rows in pairs(require("{Module}")) do
          for id, row in pairs(rows) do
            for column, value in pairs(row) do print(number, id, column, value) end
          end
        end
        """;

    /// <summary>
    /// Maps a column to the table source whose keys its cells must be among. The lookup respects
    /// case, so "entityId" and "entityID" are different columns.
    /// </summary>
    static readonly Dictionary<(string Table, string Column), string> References = new()
    {
        [(NpcTable, EntityColumn)] = "entityidecont",
        [(NpcTable, "belongings")] = "belongingsecont",
        [("14", "entityID")] = "entityidecont", // mounts
        [("19", "entityID")] = "entityidecont", // followers
        [("20", "entityID")] = "entityidecont", // wings
        [(HerbTable, EntityColumn)] = "entityidecont",
        [("40", "model")] = "entityidecont", // babies
        [("46", "entity")] = "entityidecont", // dragons
    };

    public IReadOnlyList<string> Kinds => [];

    /// <summary>
    /// Compile reads maps.Maps, looks.ScriptRows and rules.Herbs, which come from the other
    /// compilers.
    /// </summary>
    public bool NeedsEarlierResults => true;

    public void Compile(SourceSet sources)
    {
        if (sources.Find(ScriptCheck.Folder + Module, ScriptCheck.Kind) is not { } script) return;
        sources.Try(script, _ =>
        {
            var cells = ReadCells(sources);
            foreach (var cell in cells) CheckReference(sources, script, cell);
            // A row without cells prints nothing, so it counts as missing here.
            var rows = cells.Select(static cell => (cell.Table, cell.Row)).ToHashSet();
            var missing = looks.ScriptRows.Where(row => !rows.Contains((row.Table, row.Id)));
            sources.Problems.AddRange(missing.Select(row => row.Missing.ToProblem(script)));
            // The column is part of this key because a node needs a certain cell: a row that
            // exists but lacks the column is reported too.
            var filled = cells.Select(static cell => (cell.Table, cell.Column, cell.Row)).ToHashSet();
            foreach (var map in maps.Maps)
                sources.Problems.AddRange(CheckNodes(map, filled).Select(error => error.ToProblem(map.Layout.Source)));
        });
    }

    static List<Cell> ReadCells(SourceSet sources)
    {
        var cells = new List<Cell>();
        using var runtime = new ScriptRuntime(new ScriptOptions
        {
            Read = name => sources.Find(ScriptCheck.Folder + name, ScriptCheck.Kind)?.Bytes,
            Print = line =>
            {
                var words = line.Split('\t');
                cells.Add(new Cell(words[0], words[1], words[2], words[3]));
            },
        });
        try
        {
            runtime.Run(PrintCells, nameof(ScriptTableRules));
        }
        catch (ScriptError e)
        {
            // The error names a script module; this maps it to the path of its source.
            throw ScriptCheck.Locate(e, static module => $"{ScriptCheck.Folder}{module}.{ScriptCheck.Kind}");
        }
        return cells;
    }

    static void CheckReference(SourceSet sources, Source script, Cell cell)
    {
        // A value of 0 means no reference.
        if (!References.TryGetValue((cell.Table, cell.Column), out var target) || cell.Value == "0") return;
        // A target without a source gives null, which isn't true, so that is reported as well.
        if (sources.Tables.Find(target)?.Keys.Contains(cell.Value) == true) return;
        // Printed cells carry no position, so the line is searched for in the text. The word
        // boundaries keep 105 from matching in 1050. The first matching line counts, whichever row
        // it belongs to, and no match gives 0.
        var assignment = new Regex($@"\b{cell.Column}\s*=\s*{cell.Value}\b");
        var line = Array.FindIndex(script.Lines, assignment.IsMatch) + 1;
        sources.Problems.Add(script.ProblemAt(line, 1,
            $"Row {cell.Row} of table {cell.Table} has the {cell.Column} {cell.Value}, which '{target}' lacks."));
    }

    IEnumerable<SourceException> CheckNodes(MapDefinition map, HashSet<(string Table, string Column, string Row)> filled)
    {
        var (npcs, herbs, stories) = (map.Nodes.npcBornArray ?? [], map.Nodes.collectVOArray ?? [], map.Nodes.storyVOArray ?? []);
        IEnumerable<(int Node, string Table, string Column, int Row)> references =
        [
            .. npcs.Select(static npc => (npc.id, NpcTable, EntityColumn, npc.npcTypeID)),
            .. herbs.Select(static herb => (herb.id, HerbTable, EntityColumn, herb.type)),
            .. stories.Select(static story => (story.id, StoryTable, "storyName", story.storyId)),
        ];
        // A node's number is turned into text to match the cells: npcTypeID 7 needs the entry
        // ("9", "entityId", "7").
        foreach (var (node, table, column, row) in references.Where(to => !filled.Contains((to.Table, to.Column, $"{to.Row}"))))
        {
            yield return map.Statements[node].Error(
                $"Table {table} of {ScriptCheck.Folder}{Module}.lua has no row {row} with the column {column}.");
        }
        // A herb needs a statement in the rules as well as its script row, so one node can yield
        // two errors.
        foreach (var herb in herbs.Where(herb => !rules.Herbs.Contains($"{herb.type}")))
        {
            yield return map.Statements[herb.id].Error($"There is no statement 'herb {herb.type}' in the rules file.");
        }
    }

    readonly record struct Cell(string Table, string Row, string Column, string Value);
}
