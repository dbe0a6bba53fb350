/*
 * Checks scenes, map tables and single maps, and ties each mistake to the statement or row to
 * correct. CheckScene, CheckTables and CheckMap return lazy sequences: nothing runs until
 * MapCompiler enumerates them, and one call can yield several errors. CheckReachability throws at
 * the first bad node instead, since it runs while a map's server file is baked. References are
 * looked up in MapDefinition.Statements through Has, so all maps must be parsed first.
 */
using System.Numerics;
using Vorn.Engine;
using Vorn.Navigation;
using Vorn.Scene;

namespace Vorn.Packing;

/// <summary>Finds mistakes that the game would not report: it would load forever, or do nothing.</summary>
static class MapRules
{
    const string LoginStage = "prefab_xj";

    /// <summary>How close the mesh must come to a node, in metres. The game counts a waypoint as reached within this.</summary>
    const float Tolerance = 0.1f;

    /// <summary>Where the game puts the figures that it shows in panels.</summary>
    static readonly Rect PreviewArea = Rect.Between(new Vector2(-590, 60), new Vector2(-60, 140));

    public static IEnumerable<SourceException> CheckScene(SceneLayout layout, IEnumerable<SceneLayout> all)
    {
        var at = layout.GroundStatement;
        // Matches any part of a name, so "town" is refused beside "town_night", with the error at
        // the shorter name.
        if (all.FirstOrDefault(other => other != layout && other.Name.Contains(layout.Name)) is { } longer)
        {
            yield return at.Error($"The name '{layout.Name}' is part of '{longer.Name}': the game would confuse them.");
        }
        if (layout.Objects.Count > OCTree.MaxObjects)
        {
            // The index equals the limit, so this is the first object too many: with a limit of
            // 100 it would be the 101st.
            yield return layout.Objects[OCTree.MaxObjects].At.Error($"A scene holds at most {OCTree.MaxObjects} objects.");
        }
        if (layout.Terrain.Extent.Overlaps(PreviewArea)) yield return at.Error("The ground reaches into the previews' area.");
    }

    public static IEnumerable<SourceException> CheckTables(MapTables tables, List<MapDefinition> maps)
    {
        foreach (var row in tables.Maps.Where(row => !maps.Exists(map => map.Id == row.Id)))
        {
            yield return row.Error($"Map {row.Id} needs a statement 'map {row.Id}' in scene/{row.Text("sceneName")}.layout.");
        }
        foreach (var (row, point) in tables.PointReferences)
        {
            // A row whose map was not parsed has no nodes to search and is skipped. The point is
            // text, so one that is not a whole number counts as missing.
            if (maps.Find(map => map.Id == row.Number("mapId")) is not { } map) continue;
            if (!int.TryParse(point, out var id) || !Has(map, "point", id)) yield return row.Error(Missing(map, "point", point));
        }
    }

    public static IEnumerable<SourceException> CheckMap(MapDefinition map, List<MapDefinition> maps, SourceSet sources) =>
        map.IsLogin ? CheckLogin(map, sources) : CheckRequiredNodes(map).Concat(CheckReferences(map, maps));

    /// <summary>Throws unless a player can walk from the first born point to every node.</summary>
    public static void CheckReachability(MapDefinition map, NavMeshSerializer stored)
    {
        using var mesh = stored.Reconstitute();
        using var query = new NavMeshQuery(mesh);
        var start = map.Destinations.First(static node => node.At.Keyword == "born");
        // The start comes first, so that a born point off the mesh is reported itself, and not as
        // other nodes being unreachable.
        foreach (var (at, position) in map.Destinations.Prepend(start))
        {
            if (query.FindNearest(position) is not { } nearest || Vector3.Distance(nearest, position) > Tolerance)
            {
                throw at.Error($"This {at.Keyword} is off the navigation mesh: move it further from edges and obstacles.");
            }
            // The end is compared with the nearest mesh point, because the node itself may lie up
            // to 0.1 m from it. An empty path, or one that stops short, counts as unreachable.
            if (query.FindPath(start.Position, position) is not [.., var end] || Vector3.Distance(end, nearest) > Tolerance)
            {
                throw at.Error($"This {at.Keyword} cannot be reached from the born point in line {start.At.Line}.");
            }
        }
    }

    static IEnumerable<SourceException> CheckLogin(MapDefinition map, SourceSet sources)
    {
        if (map.Layout.Objects.Find(static placed => placed.Template == LoginStage) is not { } stage)
        {
            yield return map.At.Error($"The login scene needs the object '{LoginStage}'.");
        }
        else if (SceneTemplate.Find(sources, LoginStage) is { } template)
        {
            string[] required = ["campos", "actorpos"];
            foreach (var name in required.Except(template.ChildNames))
            {
                yield return stage.At.Error($"'{LoginStage}' needs a child named '{name}'.");
            }
        }
    }

    static IEnumerable<SourceException> CheckRequiredNodes(MapDefinition map)
    {
        string[] required = ["camera", "size", "born"];
        foreach (var kind in required.Except(map.Statements.Values.Select(static node => node.Keyword)))
        {
            yield return map.At.Error($"Map {map.Id} needs a '{kind}' node.");
        }
        // Without a fighter array the count is null, which also differs from 2. Two fighters of
        // the same camp count once and are refused.
        if (map.IsDuel && map.Nodes.clientBornPositionVOArray?.DistinctBy(static fighter => fighter.camp).Count() != 2)
        {
            yield return map.At.Error("A duel needs a 'fighter' node for each of the camps 1 and 2.");
        }
        foreach (var born in map.Nodes.playerBornVOArray ?? [])
        {
            if (IsAnythingInView(map.Layout, born.position.OnGround())) continue;
            yield return map.Statements[born.id].Error("Nothing is in view here, so the map would never finish loading.");
        }
    }

    /// <summary>
    /// Clamping gives the point of the bounds nearest to the given one. For bounds from (0, 0) to
    /// (10, 10) and the point (13, 14) that is (10, 10), at a distance of 5, so the object is in
    /// view if DistantView is at least 5. Effects do not count.
    /// </summary>
    static bool IsAnythingInView(SceneLayout layout, Vector2 point) => layout.Objects.Exists(placed => !placed.IsEffect &&
        Vector2.Distance(point, Vector2.Clamp(point, placed.Bounds.Min, placed.Bounds.Max)) <= layout.Environment.DistantView);

    static IEnumerable<SourceException> CheckReferences(MapDefinition map, List<MapDefinition> maps)
    {
        // Map is where the node To must exist, for a portal the target map. From is a node of the
        // checked map, and the error is reported there.
        var references = new List<(int From, MapDefinition Map, string Kind, int To)>();
        foreach (var portal in map.Nodes.transferOutVOArray ?? [])
        {
            var target = maps.Find(other => other.Id == portal.toCopyID);
            if (target == null) yield return map.Statements[portal.id].Error($"There is no map {portal.toCopyID}.");
            else references.Add((portal.id, target, "born", portal.toBornPointID));
        }
        foreach (var move in map.Nodes.npcMoveVOArray ?? [])
        {
            references.Add((move.id, map, "npc", move.npcBornId));
            // Zero means that the move names no point.
            if (move.VirtualPointId != 0) references.Add((move.id, map, "point", move.VirtualPointId));
        }
        foreach (var play in map.Nodes.playSceneAIVOArray ?? []) references.Add((play.id, map, "scene-ai", play.sceneAINodeID));
        foreach (var (from, target, kind, to) in references)
        {
            if (!Has(target, kind, to)) yield return map.Statements[from].Error(Missing(target, kind, to));
        }
    }

    /// <summary>
    /// All kinds of node share one set of ids in a map, so the keyword must match too: if 7 is an
    /// npc, a reference to point 7 fails, as does an unknown id.
    /// </summary>
    static bool Has(MapDefinition map, string kind, int id) => map.Statements.GetValueOrDefault(id)?.Keyword == kind;

    static string Missing(MapDefinition map, string kind, object id) => $"Map {map.Id} has no {kind} {id}.";
}
