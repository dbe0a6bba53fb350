/*
 * Works in two passes over the layouts that SceneCompiler has parsed. Compile first turns the map
 * statements of all layouts into MapDefinitions, since a portal may lead to a map of another
 * layout, and goes on only if no problem is recorded. CompileScene then checks and writes one
 * scene at a time, with a navigation mesh if it has a map other than a login map. EmitNodes uses
 * that mesh to check a map before its nodes are written for the server.
 */
using System.Drawing;
using Vorn.Core;
using Vorn.Navigation;
using Vorn.Scene;

namespace Vorn.Packing;

/// <summary>
/// Derives what the game and the server load for a map from the parsed layouts: scene records, navigation meshes and node data.
/// Runs after all compilers that generate scene templates or materials.
/// </summary>
sealed class MapCompiler(SceneCompiler scenes) : ISourceCompiler
{
    readonly List<MapDefinition> maps = [];

    public IReadOnlyList<string> Kinds => [];

    public bool NeedsEarlierResults => true;

    public IReadOnlyList<MapDefinition> Maps => maps;

    public void Compile(SourceSet sources)
    {
        if (scenes.Layouts.Count == 0) return;
        var tables = new MapTables(sources.Tables, sources.Items);
        foreach (var layout in scenes.Layouts)
        {
            // Each statement has its own Try, so one bad map does not keep the others from being
            // parsed. Parse looks for a duplicate id before the map is added, so the first map
            // with an id stays and the second is reported.
            layout.MapStatements.ForEach(statement => sources.Try(layout.Source, _ => maps.Add(Parse(statement, layout))));
        }
        // With a map missing, each portal to that map would be reported as well.
        if (sources.Problems.Count > 0) return;
        foreach (var layout in scenes.Layouts) sources.Try(layout.Source, _ => CompileScene(sources, layout));
        Report(sources, scenes.Layouts[0].Source, MapRules.CheckTables(tables, maps));

        MapDefinition Parse(Statement statement, SceneLayout layout)
        {
            var map = new MapDefinition(statement, layout, tables);
            return maps.Exists(other => other.Id == map.Id) ? throw statement.Error($"Map {map.Id} is defined twice.") : map;
        }
    }

    /// <summary>
    /// AddRange enumerates the errors, and only that makes the lazy checks of MapRules run.
    /// </summary>
    static void Report(SourceSet sources, Source source, IEnumerable<SourceException> errors) =>
        sources.Problems.AddRange(errors.Select(error => error.ToProblem(source)));

    void CompileScene(SourceSet sources, SceneLayout layout)
    {
        var own = maps.FindAll(map => map.Layout == layout);
        // Effects must join the layout's objects before the checks and SceneRecords below, or the
        // object limit would not count them.
        foreach (var effect in own.SelectMany(static map => map.Effects))
        {
            sources.Require($"fx/go/{effect.Template}", effect.At, $"There is no effect '{effect.Template}'.");
            layout.Objects.Add(effect);
        }
        foreach (var map in own)
        {
            foreach (var music in map.Nodes.playBGMVOArray ?? [])
                sources.Require($"audio/{music.bgmName}", map.Statements[music.id], $"There is no sound '{music.bgmName}'.");
        }
        Report(sources, layout.Source, MapRules.CheckScene(layout, scenes.Layouts));
        Report(sources, layout.Source, own.SelectMany(map => MapRules.CheckMap(map, maps, sources)));

        // Several outputs need the mesh; the first one that has to be rebuilt bakes it.
        var isWalkable = own.Exists(static map => !map.IsLogin);
        // Null if the scene has no map or only login maps; then no mesh is baked or written. Lazy
        // also keeps an exception, so a failed bake is thrown again to each output that asks for
        // the mesh.
        var navigation = isWalkable ? new Lazy<NavMeshSerializer>(() => BakeNavigation(layout)) : null;
        var (records, info) = (new SceneRecords(layout, sources), $"scene/info/{layout.Name}");
        sources.EmitRecord($"{info}_sceneinfo", layout.Source, records.Info);
        sources.Emit($"{info}_lightmap.{nameof(SceneLightmap)}.json", layout.Source, () => AssetJson.BytesOf(records.Lightmap()));
        var inputs = records.PrefabInputs();
        sources.Bake($"{info}_octree.{nameof(OCTree)}.json", inputs, () => AssetJson.BytesOf(records.Tree()));
        sources.Bake($"{info}_prefabinfo.{nameof(ScenePrefabInfo)}.json", inputs,
            () => AssetJson.BytesOf(records.PrefabInfo(hasMap: isWalkable)));
        if (navigation != null)
        {
            string[] paths = [$"scene/nav/{layout.Name}.navmesh", $"{WorldFileWriter.Folder}nav/{layout.Name}.file.navmesh"];
            foreach (var path in paths) sources.Bake(path, layout.Inputs, () => navigation.Value.ToArray());
        }
        // A login map still gets its node data, but the null keeps it from the reachability check
        // and the server files, even if the scene has a walkable map too.
        foreach (var map in own) EmitNodes(sources, map, map.IsLogin ? null : navigation);
    }

    static void EmitNodes(SourceSet sources, MapDefinition map, Lazy<NavMeshSerializer>? navigation)
    {
        var config = new CopyConfig { copyVOData = map.Nodes };
        sources.EmitRecord($"dup/info/{map.ConfigName}", map.Layout.Source, () => config);
        if (navigation == null) return;
        if (map.Course.Count > 0) sources.EmitForServer($"courses/{map.Id}", map.Layout.Source, map.Course);
        sources.Bake($"{WorldFileWriter.Folder}maps/{map.Id}.file.json", map.Layout.Inputs, () =>
        {
            // Must come before the bytes are made, so that an unreachable node throws and no data
            // is returned.
            MapRules.CheckReachability(map, navigation.Value);
            return AssetJson.BytesOf(map.Nodes);
        });
    }

    /// <summary>
    /// The rectangle lies on the ground, so its Y and height hold z and depth. A null from Bake
    /// becomes an error at the ground statement.
    /// </summary>
    static NavMeshSerializer BakeNavigation(SceneLayout layout)
    {
        var (x, z, width, depth) = layout.WalkableExtent;
        return NavMeshBaker.Bake(new RectangleF(x, z, width, depth), layout.Floor)
            ?? throw layout.GroundStatement.Error("No part of this ground is wide enough to walk on.");
    }
}
