namespace Vorn.Packing;

/// <summary>The tables that maps are checked against.</summary>
sealed class MapTables(SourceSet sources)
{
    public const string MapTable = "dupconfigecontcs";

    public List<TableRow> Maps { get; } = TableRow.ReadAll(sources, MapTable);

    public List<TableRow> Monsters { get; } = TableRow.ReadAll(sources, "monsterecontcs");

    public List<TableRow> Snares { get; } = TableRow.ReadAll(sources, "snareecont");

    /// <summary>Of the fastest career on foot, in metres per second.</summary>
    public float TopSpeed { get; } = TableRow.ReadAll(sources, "charactorbaseinfoecont")
        .Select(static row => row.Number("movespeed") / 100).DefaultIfEmpty().Max();

    /// <summary>The virtual points that the patrol and grade tables send players to.</summary>
    public List<(TableRow Row, string Point)> PointReferences { get; } =
    [
        .. TableRow.ReadAll(sources, "patrolecont").Select(static row => (row, row.Text("virtualPointId"))),
        .. TableRow.ReadAll(sources, "graderangeecont")
            .SelectMany(static row => row.Text("pointId").Trim('[', ']').Split(',').Select(point => (row, point.Trim()))),
    ];
}
