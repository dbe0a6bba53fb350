using System.Globalization;
using System.Text.RegularExpressions;
using Vorn.Script;

namespace Vorn.Packing;

/// <summary>
/// Checks the rows of lua/config/tables.lua that lead to an actor's model, and the NPCs of the maps: for a missing row the game
/// shows nothing at all. Runs last, because the script loads generated ones.
/// </summary>
sealed class ScriptTableRules(MapCompiler maps) : ISourceCompiler
{
    const string Folder = "lua/", Module = "config/tables", Kind = "lua", NpcTable = "9", EntityColumn = "entityId";

    const string PrintWholeNumbers = $"""
        for number, rows in pairs(require("{Module}")) do
          for id, row in pairs(rows) do
            for column, value in pairs(row) do
              if math.type(value) == "integer" then print(number, id, column, value) end
            end
          end
        end
        """;

    static readonly Dictionary<(string Table, string Column), string> References = new()
    {
        [(NpcTable, EntityColumn)] = "entityidecont",
        [(NpcTable, "belongings")] = "belongingsecont",
        [("14", "entityID")] = "entityidecont", // mounts
        [("19", "entityID")] = "entityidecont", // followers
        [("20", "entityID")] = "entityidecont", // wings
        [("26", "entityId")] = "entityidecont", // gathering points
        [("40", "model")] = "entityidecont", // babies
        [("46", "entity")] = "entityidecont", // dragons
    };

    public IReadOnlyList<string> Kinds => [];

    public bool NeedsEarlierResults => true;

    public void Compile(SourceSet sources)
    {
        if (sources.Find(Folder + Module, Kind) is not { } script) return;
        sources.Try(script, _ =>
        {
            var cells = ReadCells(sources);
            foreach (var cell in cells) CheckReference(sources, script, cell);
            var npcs = cells.Where(static cell => (cell.Table, cell.Column) == (NpcTable, EntityColumn));
            CheckMaps(sources, [.. npcs.Select(static cell => cell.Row)]);
        });
    }

    static List<Cell> ReadCells(SourceSet sources)
    {
        var cells = new List<Cell>();
        using var runtime = new ScriptRuntime(new ScriptOptions
        {
            Read = name => sources.Find(Folder + name, Kind)?.Bytes,
            Print = line =>
            {
                var words = line.Split('\t');
                cells.Add(new Cell(words[0], words[1], words[2], words[3]));
            },
        });
        runtime.Run(PrintWholeNumbers, nameof(ScriptTableRules));
        return cells;
    }

    static void CheckReference(SourceSet sources, Source script, Cell cell)
    {
        if (!References.TryGetValue((cell.Table, cell.Column), out var target) || cell.Value == "0") return;
        if (sources.Tables.Find(target)?.Keys.Contains(cell.Value) == true) return;
        var assignment = new Regex($@"\b{cell.Column}\s*=\s*{cell.Value}\b");
        var line = Array.FindIndex(script.Lines, assignment.IsMatch) + 1;
        sources.Problems.Add(script.ProblemAt(line, 1,
            $"Row {cell.Row} of table {cell.Table} has the {cell.Column} {cell.Value}, which '{target}' lacks."));
    }

    void CheckMaps(SourceSet sources, HashSet<string> npcs)
    {
        foreach (var map in maps.Maps)
        {
            foreach (var npc in map.Nodes.npcBornArray ?? [])
            {
                var row = npc.npcTypeID.ToString(CultureInfo.InvariantCulture);
                if (npcs.Contains(row)) continue;
                var error = map.Statements[npc.id].Error(
                    $"Table {NpcTable} of {Folder}{Module}.lua has no row {row} with an {EntityColumn}.");
                sources.Problems.Add(error.ToProblem(map.Layout.Source));
            }
        }
    }

    readonly record struct Cell(string Table, string Row, string Column, string Value);
}
