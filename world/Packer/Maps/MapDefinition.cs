using System.Numerics;
using System.Text.Json.Nodes;
using Vorn.Core;

namespace Vorn.Packing;

/// <summary>A node's position that figures must be able to walk to.</summary>
sealed record Destination(Statement At, Vector3 Position);

/// <summary>A parsed "map" statement of a layout: the nodes of one row of the map table.</summary>
sealed class MapDefinition
{
    const int DungeonType = 2, LoginType = 3, DuelType = 4;

    public MapDefinition(Statement statement, SceneLayout layout, MapTables tables)
    {
        At = statement;
        Layout = layout;
        var words = statement.Arguments();
        Id = words.Integer(min: 1);
        Row = tables.Maps.Find(row => row.Id == Id) ?? throw words.Error($"'{MapTables.MapTable}' has no {Id}.");
        words.ExpectEnd();
        if (Row.Text("sceneName") != layout.Name) throw words.Error($"The row of map {Id} names another scene.");
        if (ConfigName == "") throw Row.Error($"Map {Id} needs a configName.");
        if (Row.Text("navName") != (IsLogin ? "" : layout.Name))
        {
            throw Row.Error(IsLogin ? "The login map has no navName." : $"The navName of map {Id} must be '{layout.Name}'.");
        }
        var reader = new NodeReader(this, tables);
        foreach (var node in statement.Children) reader.Read(node);
        Course = new PhaseReader(this, tables.Items).Read([.. statement.Children.Where(static node => node.Keyword == "phase")]);
    }

    public Statement At { get; }

    public SceneLayout Layout { get; }

    public int Id { get; }

    public TableRow Row { get; }

    public string ConfigName => Row.Text("configName");

    public bool IsDungeon => Row.Number("dupType") == DungeonType;

    public bool IsLogin => Row.Number("dupType") == LoginType;

    public bool IsDuel => Row.Number("dupType") == DuelType;

    public CopyVOData Nodes { get; } = new();

    /// <summary>The phases of a dungeon, for the server.</summary>
    public JsonArray Course { get; }

    /// <summary>The statement of each node, by node id.</summary>
    public Dictionary<int, Statement> Statements { get; } = [];

    public List<Destination> Destinations { get; } = [];

    /// <summary>Effects that mark nodes. They become objects of the scene.</summary>
    public List<PlacedObject> Effects { get; } = [];
}
