namespace Vorn.Packing;

/// <summary>The tables that maps are checked against.</summary>
sealed class MapTables(TableCatalog tables, ItemCatalog items)
{
    public const string MapTable = "dupconfigecontcs";

    public ItemCatalog Items => items;

    public List<TableRow> Maps { get; } = tables.Rows(MapTable);

    public List<TableRow> Monsters { get; } = tables.Rows("monsterecontcs");

    public List<TableRow> Snares { get; } = tables.Rows("snareecont");

    public List<TableRow> Morphs { get; } = tables.Rows("morphecont");

    public List<TableRow> Costumes { get; } = tables.Rows("changeclothesecont");

    /// <summary>The characters of "scene-ai" nodes.</summary>
    public List<TableRow> SceneCharacters { get; } = tables.Rows("sceneaiecont");

    /// <summary>Of the fastest career on foot, in metres per second.</summary>
    public float TopSpeed { get; } = tables.Rows("charactorbaseinfoecont")
        .Select(static row => row.Number("movespeed") / 100).DefaultIfEmpty().Max();

    /// <summary>The virtual points that the patrol and grade tables send players to.</summary>
    public List<(TableRow Row, string Point)> PointReferences { get; } =
    [
        .. tables.Rows("patrolecont").Select(static row => (row, row.Text("virtualPointId"))),
        .. tables.Rows("graderangeecont")
            .SelectMany(static row => row.Text("pointId").Trim('[', ']').Split(',').Select(point => (row, point.Trim()))),
    ];
}
