using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Navigation;
using Vorn.Scene;

namespace Vorn.Packing.Tests;

public sealed class MapTests : IDisposable
{
    // A path northwards; a stream at z = 8 cuts off its end. What a test appends begins in line 12.
    const string Layout = """
        ground -16 -16 16 32
        boundary 3
        view 5 10
        path 1
          0 -10 | 0 20
        water 1.2
          -16 8 | 16 8
        map 1
          camera 100 0 9 -10 48
          size 101 -16 -16 16 32
          born 10 0 -5 turn 90

        """;

    const string MapRows = """
        [["id", "dupType", "sceneName", "navName", "configName"],
         [1, 1, "glen", "glen", "glen"],
        """;

    const string Tables = "lua/config/tables.lua";

    const string Rules = "career 1\n  life 100\nmonster 7\n  life 30";

    readonly PackWorkspace workspace = new();

    public MapTests()
    {
        Write("scene/glen.layout", Layout);
        Write("scene/mat/meadow.material.json", """{ "shader": "Diffuse" }""");
        Write("scene/mat/stream.material.json", """{ "shader": "Diffuse" }""");
        Write("exlfile/dupconfigecontcs.table.json", MapRows + "]");
        Write("exlfile/charactorbaseinfoecont.table.json", """[["id", "model", "movespeed"], [1, 1, 500]]""");
        Write("exlfile/charactorexpecont.table.json", """[["lvl", "expmax"], [1, 50]]""");
        Write("fights.rules", Rules);
        Write("exlfile/itemecont.table.json", """[["id", "stack"], [1, 9], [2, 9], [3, 9], [4, 9], [5, 9]]""");
        Write("exlfile/monsterecontcs.table.json", """[["id", "model"], [7, 1]]""");
        Write("exlfile/modelinfoecont.table.json", """[["id", "speed"], [1, 500]]""");
        Write("exlfile/snareecont.table.json", """[["id", "radius"], [1, 1.5]]""");
        Write("exlfile/skillsumecontcs.table.json", """[["id", "cd"], [1001, 6]]""");
        string[] emptyTables =
        [
            "skilleffectecontcs", "mapunlockecont", "morphecont", "morphskillecont", "mainiconecont", "guideecont", "constecont",
        ];
        foreach (var table in emptyTables) Write($"exlfile/{table}.table.json", """[["id"]]""");
    }

    string Content => Path.Combine(workspace.Sources, "Content");

    public void Dispose() => workspace.Dispose();

    [Theory]
    [InlineData("  point 1 0 15", "cannot be reached from the born point in line 11")]
    [InlineData("  spawn 1 0 8 2 7 count 3", "in water")]
    [InlineData("  point 1 3.95 -5", "off the navigation mesh")]
    [InlineData("  point 1 0 0", "origin")]
    [InlineData("  point 10 1 1", "Line 11 has node 10 already")]
    [InlineData("  spawn 1 1 1 2 8 count 3", "no monster 8")]
    [InlineData("  portal 1 1 1 1 map 2 born 10", "no map 2")]
    [InlineData("  portal 1 1 1 1 map 1 born 100", "Map 1 has no born 100")]
    [InlineData("  npc-move 1 npc 30 follow", "Map 1 has no npc 30")]
    [InlineData("  snare 1 1 1 1", "wider than 5 m")]
    [InlineData("  phase 1 until seconds 5", "Only a dungeon has phases")]
    [InlineData("  morph 1 2", "no morph 2")]
    [InlineData("  costume 1 2", "no costume 2")]
    [InlineData("  scene-ai 1 1 1 row 2", "no character 2")]
    [InlineData("  music 1 audio_storm", "no sound 'audio_storm'")]
    [InlineData("map 2", "has no 2")]
    [InlineData("  born 11 0 -40\npath 1\n  0 -10 | 0 -42", "Nothing is in view")]
    public void Wrong_node_is_reported_at_its_line(string node, string error)
    {
        Write("scene/glen.layout", Layout + node);

        AssertProblem("scene/glen.layout", 12, error);
    }

    [Theory]
    [InlineData("scene/glen.layout", "ground -16 -16 16 16\npath 2\n  0 5\nmap 1\n born 1 0 5 | size 2 0 0 1 1", 4, "'camera'")]
    [InlineData("exlfile/dupconfigecontcs.table.json", MapRows + "\n[2, 1, \"cave\"]]", 3, "'map 2' in scene/cave.layout")]
    [InlineData("exlfile/patrolecont.table.json", "[[\"id\", \"mapId\", \"virtualPointId\"],\n[1, 1, 3]]", 2, "has no point 3")]
    [InlineData("scene/len.layout", "ground -16 -16 16 16\npath 2\n  0 5", 1, "part of 'glen'")]
    public void Incomplete_map_is_reported(string path, string text, int line, string error)
    {
        Write(path, text);

        AssertProblem(path, line, error);
    }

    [Theory]
    [InlineData("with 10 until seconds 1", "no node 10 of the kind wall or goal")]
    [InlineData("until slain 2", "no node 2 of the kind spawn")]
    [InlineData("until story 2", "one of the phase's nodes")]
    [InlineData("with 2", "Expected 'until'")]
    [InlineData("reward 6 1 until seconds 1", "There is no item 6")]
    [InlineData("reward 1 10 until seconds 1", "A stack of item 1 has at most 9")]
    public void Phase_that_would_never_end_or_act_is_reported(string phase, string error)
    {
        Write("exlfile/dupconfigecontcs.table.json", MapRows.Replace("[1, 1,", "[1, 2,", StringComparison.Ordinal) + "]");
        Write("scene/glen.layout", $"{Layout}  phase 1 {phase}\n  story 2 7");

        AssertProblem("scene/glen.layout", 12, error);
    }

    [Fact]
    public void Login_scene_needs_its_stage()
    {
        Write("exlfile/dupconfigecontcs.table.json", MapRows + """[2, 3, "login", "", "login"]]""");
        Write("scene/go/prefab_xj.template.json", """{ "children": [{ "name": "campos" }] }""");
        Write("scene/login.layout", "ground -16 -16 16 16\npath 2\n  0 5\nmap 2\nput\n  prefab_xj 0 5");

        AssertProblem("scene/login.layout", 6, "child named 'actorpos'");
    }

    [Fact]
    public void Game_loads_the_records_and_only_the_server_gets_the_world_file()
    {
        Write("scene/glen.layout", Layout + "  spawn 1 1 2 1.5 7 count 3\n  portal 2 0 -9 1 map 1 born 10");
        Assert.Empty(PublishRun.Run(workspace.Sources, workspace.Output, TimeProvider.System).Problems);

        using var game = new BundleLoader(Path.Combine(workspace.Output, "packed", "Content"));
        var born = Assert.Single(Load<CopyConfig>("dup/info/glen").copyVOData.playerBornVOArray!);
        var templates = Load<ScenePrefabInfo>("scene/info/glen_prefabinfo").PrefabAndDependResArray!;
        var objects = Load<OCTree>("scene/info/glen_octree").nodeArray!.SelectMany(static node => node.ObjInNode ?? []).ToList();
        Assert.Equivalent(objects.Select(static item => item.prefabName), templates.Select(static row => row.prefabName));
        Assert.All(objects, static item => Assert.Contains(item.lightMapIndex, item.childLightmapIndexArray!));
        Assert.NotNull(Load<SceneLightmap>("scene/info/glen_lightmap").lightmapFar[0]);

        var world = Server.WorldFile.Read(Path.Combine(workspace.Output, WorldFileWriter.Name));
        var (_, nodes, navigation) = world.Maps[1];
        Assert.Equal([new Server.MapPoint(10, born.position, 90)], nodes.BornPoints);
        Assert.Equal((3, 10), (nodes.Spawns[0].Count, nodes.Portals[0].BornPointId));
        Assert.Equal(500, world.Monsters[nodes.Spawns[0].MonsterId].Model.speed);
        Assert.Equal(Load<NavmeshVOData>("scene/nav/glen").serializer.ToArray(), navigation.ToArray());
        Assert.Empty(nodes.Npcs);
        var published = workspace.Files().Keys.Where(static file => !file.StartsWith("packed/"));
        Assert.DoesNotContain(published, static file => file.Contains("/server/"));

        T Load<T>(string id) => Assert.IsType<T>(game.Open(id + ".bndl").LoadAll()[0]);
    }

    [Fact]
    public void Feet_are_on_the_ground_throughout_the_sample_maps()
    {
        var files = FileTree.Files(SampleTests.Content()).OrderBy(static file => file.Name, StringComparer.Ordinal);
        var sources = new SourceSet(files.Select(static file => new Source(file.Name, file.Path)));
        var compilers = SourceCompilers.Create();
        var generated = sources.Compile(compilers);
        Assert.Empty(sources.Problems);
        foreach (var layout in compilers.OfType<SceneCompiler>().Single().Layouts.Where(static layout => layout.Name != "login"))
        {
            using var mesh = NavMeshSerializer.Read(generated.Single(source => source.Id == $"scene/nav/{layout.Name}").Bytes)
                .Reconstitute();
            using var query = new NavMeshQuery(mesh);
            var feet = layout.WalkableExtent.Squares(0.3f).Select(square => query.FindVertically(square.Center.AtHeight(0)));
            var gaps = feet.OfType<Vector3>().Select(foot => (Gap: Math.Abs(foot.Y - layout.Floor(foot.OnGround()) ?? 0), foot))
                .OrderByDescending(static sample => sample.Gap).ToList();
            // Only at a step, where the floor jumps, does the mesh need a ramp.
            var (usual, worst) = (gaps[gaps.Count / 100], gaps[0]);
            Assert.True(usual.Gap < 0.05f && worst.Gap < 0.3f, $"{layout.Name}: {usual}, at worst {worst}");
        }
    }

    [Theory]
    [InlineData("task 1", "task 2", 1, "Expected 1")]
    [InlineData("from 1 30", "from 9 30", 2, "no map 9")]
    [InlineData("from 1 30", "from 1 10", 2, "no npc 10")]
    [InlineData("\"Hi\"", "\"好\"", 4, "contains Chinese")]
    [InlineData("reach 1 30", "kill 1 30", 5, "no spawn 30")]
    [InlineData("reach 1 30", "lead 1 30", 5, "needs an npc-move node")]
    [InlineData("exp 5", "duel \"战\" \"Fight\"", 9, "only one goal")]
    [InlineData("exp 5", "exp 5 | item 1 | item 2 | item 3 | item 4 | item 5", 1, "at most 5 rewards")]
    [InlineData("exp 5", "item 6", 9, "There is no item 6")]
    [InlineData("exp 5", "gift 60 1 count 10", 9, "A stack of item 1 has at most 9")]
    public void Wrong_task_is_reported_at_its_line(string right, string wrong, int line, string error)
    {
        const string task = """
            task 1 "一" "One"
              from 1 30
                npc "好"
                    "Hi"
              reach 1 30 "去" "Go"
              to 1 30
                player "别"
                       "Bye"
              exp 5
            """;
        Write("scene/glen.layout", Layout + "  npc 30 0 -3 row 1");
        Write("main.tasks", task.Replace(right, wrong, StringComparison.Ordinal));

        AssertProblem("main.tasks", line, error);
    }

    [Theory]
    [InlineData(Tables, "belongings = 2", "belongings = 3", Tables, 3, "'belongingsecont' lacks")]
    [InlineData(Tables, "entityId = 5", "entityId = 6", Tables, 4, "'entityidecont' lacks")]
    [InlineData(Tables, "return", "error('twice')", Tables, 2, "twice")]
    [InlineData(Tables, "[9]", "[10]", "scene/glen.layout", 12, "Table 9 of lua/config/tables.lua has no row 2")]
    [InlineData(Tables, "[26]", "[25]", "scene/glen.layout", 13, "Table 26 of lua/config/tables.lua has no row 1")]
    [InlineData(Tables, "[27]", "[28]", "scene/glen.layout", 14, "Table 27 of lua/config/tables.lua has no row 1")]
    [InlineData("fights.rules", "herb 1", "herb 2", "scene/glen.layout", 13, "no statement 'herb 1'")]
    public void Missing_row_that_a_node_needs_is_reported(
        string edited, string right, string wrong, string path, int line, string error)
    {
        Write("npcs.texts", "npc.elder \"长老\" \"Elder\"");
        Write("exlfile/entityidecont.table.json", """[["id"], [5]]""");
        Write("exlfile/belongingsecont.table.json", """[["lookingId"], [2]]""");
        Write("scene/glen.layout", Layout + "  npc 30 0 -3 row 2\n  herb 31 1 -3 row 1\n  story 32 1");
        Write("fights.rules", $"{Rules}\nherb 1\n  item 1");
        Write(Tables, """
            local texts = require("text_data")
            return {
              [9] = { { entityId = 5, txt = texts["npc.elder"].id }, { entityId = 5, belongings = 2 } },
              [26] = { { entityId = 5 } },
              [27] = { { storyName = "end" } },
            }
            """);
        Assert.Empty(PackRun.Run(Content, workspace.Output).Problems);
        var text = File.ReadAllText(Path.Combine(Content, edited));
        var last = text.LastIndexOf(right, StringComparison.Ordinal);
        Write(edited, text[..last] + wrong + text[(last + right.Length)..]);

        AssertProblem(path, line, error);
    }

    void Write(string path, string text) => workspace.Write($"Content/{path}", text);

    void AssertProblem(string path, int line, string error)
    {
        var problem = Assert.Single(PackRun.Run(Content, workspace.Output).Problems);
        Assert.Contains(error, problem.Text);
        Assert.Equal((path, line), (problem.Path, problem.Line));
    }
}
