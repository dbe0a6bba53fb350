/*
 * Builds the small world that scene and camera tests run in. It wraps a content stage, which owns
 * the game and the bundles, and adds a main camera, the started managers and a current map. Tests
 * install scenes, records and tables first, then add a player and load, and move time on with
 * Step. The static builders make scene objects and trees whose distances are easy to work out.
 * Disposing it disposes the content stage.
 */
using System.Numerics;
using System.Text;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Protocol;
using Vorn.Scene;

namespace Vorn.Game.Tests;

/// <summary>A player, a main camera and the scene and camera managers, on a map whose scene really loads from bundles.</summary>
sealed class SceneStage : IDisposable
{
    public const int Map = 1001;
    /// <summary>
    /// The view distances written into each tree that Tree builds. An object's distance from the
    /// player, compared with these, decides what a test can expect to see.
    /// </summary>
    public const float Near = 20, Far = 40;

    readonly ContentStage content = new();

    /// <summary>
    /// The camera gets its main tag before the camera manager starts. The current level is set to
    /// the map whose row SetMap defines, so such a row applies without further setup.
    /// </summary>
    public SceneStage()
    {
        Camera = Game.App.World.Create("camera").Add<Camera>();
        Camera.Tag = Camera.MainTag;
        Cameras.Init();
        ActorManager.Instance.OnEnter();
        LevelManager.Instance.CurrentDupID = Map;
    }

    public ContentStage Content => content;

    public GameStage Game => content.Stage;

    public Camera Camera { get; }

    public ShaderGlobals Globals => Game.App.RenderPipeline.Globals;

    public SceneResManager Scene => SceneResManager.Instance;

    public CamManager Cameras => CamManager.Instance;

    /// <summary>The names of the scene objects that are not moved away, in alphabetical order.</summary>
    public string[] Shown =>
    [
        .. Scene.RootTransform.Children.Where(static node => node.Position.Y < 500)
            .Select(static node => node.Object.Name).Order(),
    ];

    /// <summary>An object of 2 by 2 m on the line z = 10. Its template is the first word of its name.</summary>
    public static OCNodeObj Object(string name, float x, SceneObjLv importance = SceneObjLv.Middle) => new()
    {
        ojInSceneName = name,
        prefabName = name.Split(' ')[0],
        importantLevel = (int)importance,
        rotation = Quaternion.Identity,
        scale = Vector3.One,
        boundCenter = new Vector3(x, 0, 10),
        boundMin = new Vector2(x - 1, 9),
        boundMax = new Vector2(x + 1, 11),
    };

    /// <summary>A tree from -200 to 200, whose leaves are 50 m wide.</summary>
    public static OCTree Tree(params OCNodeObj[] objects)
    {
        // Overwrites any index the objects had, so a test that needs a special one has to set it
        // afterwards.
        foreach (var (index, obj) in objects.Index()) obj.indexInTree = index;
        return new OCTree { nearbyView = Near, distantView = Far, nodeArray = SceneTreeBuilder.Build(objects, default, 400) };
    }

    /// <summary>Adds a player with a model at the height of 1.</summary>
    public Actor AddPlayer(float x = 0, float z = 10)
    {
        var player = ActorManager.Instance.CreatePlayer(ActorStage.PlayerUid, null, new Vector3(x, 1, z), 0);
        // No model is loaded here, so a bare object takes its place and the flag is set by hand.
        // The object starts at the origin and has to be moved to the actor's position.
        player.ActEntity = Game.App.World.Create("model");
        player.IsEntityCreated = true;
        player.Trans!.Position = player.Pos;
        return player;
    }

    /// <summary>Installs the four records, and templates that share a material with a low-resolution texture.</summary>
    public void InstallScene(string scene, params OCNodeObj[] objects)
    {
        InstallRecord($"scene/info/{scene}_octree", Tree(objects));
        InstallRecord($"scene/info/{scene}_sceneinfo", new SceneInfo { fogStartDistance = 17 });
        // The raw string uses two dollar signs, so single braces are plain JSON and double braces
        // insert the scene's name. The lightmap refers to the texture named baked in the same
        // bundle.
        content.Install($"scene/info/{scene}_lightmap.bndl", Json("lighting", nameof(SceneLightmap), $$"""
            { "lightmapFar": ["scene/info/{{scene}}_lightmap#baked"], "fogColor": [1, 0, 0, 1],
              "directionalLightVO": { "angle": [0, 0, 0, 1], "intensity": 2 } }
            """), ("baked", "texture", content.Texture()));
        // Only static objects get a template. Objects that share one, such as rock 1 and rock 2,
        // yield a single entry.
        var templates = objects.Where(static obj => obj.objType == ESceneObjType.StaticObj).Select(static obj => obj.prefabName);
        // Building the list also installs the bundles, as InstallTemplate does both for each name.
        InstallRecord($"scene/info/{scene}_prefabinfo",
            new ScenePrefabInfo { PrefabAndDependResArray = [.. templates.Distinct().Select(InstallTemplate)] });
        content.Install("scene/tex/bark@low.bndl", ("bark@low", "texture", content.Texture()));
        content.Install("scene/tex/bark.bndl", ("bark", "texture", content.Texture()));
    }

    /// <summary>
    /// The id comes without an extension. The type name is taken from T, so the argument has to be
    /// declared as the record's own type and not as a base type.
    /// </summary>
    public void InstallRecord<T>(string id, T record) =>
        content.Install($"{id}.bndl", Json("record", typeof(T).Name, Records.Write(record)));

    /// <summary>
    /// Replaces the whole bundle with three bytes. The path is relative to the resource folder and
    /// includes the extension.
    /// </summary>
    public void Corrupt(string path) => content.Package.Put($"assets/res/{path}", [1, 2, 3]);

    public void LoadTables(Action<Action<bool>> load, params Message[] tables) => content.LoadTables(load, tables);

    /// <summary>
    /// Loads a map table whose only row is the stage's own map, changed by the caller, along with a
    /// weather table that is empty unless rows are given.
    /// </summary>
    public void SetMap(Action<DupConfigEContCS> change, params DupWeatherECont[] weathers)
    {
        var weatherTable = new DupWeatherECont_Assemble();
        weatherTable.dupWeatherEContList.AddRange(weathers);
        var maps = new DupConfigEContCS_Assemble { dupConfigEContCSList = { MapRows.Of(Map, EdupTypeECont.Outdoor, change) } };
        LoadTables(DupTable.LoadData, maps, weatherTable);
    }

    /// <summary>Loads a scene of these objects around a new player.</summary>
    public Actor Enter(params OCNodeObj[] objects)
    {
        // The player comes first, because a load does not complete without one. The assertion
        // stops a test here if the scene did not finish, before its own checks could mislead.
        var player = AddPlayer();
        InstallScene("glen", objects);
        Scene.LoadScene("glen");
        Step(30);
        Assert.Equal(1, Scene.LoadingPercent);
        return player;
    }

    /// <summary>
    /// Runs the managers in a fixed order after the game's own step: the camera's late update comes
    /// last, so it sees where everything has moved in that frame. Zero frames do nothing.
    /// </summary>
    public void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            Game.Step();
            Cameras.Upate();
            Scene.Update();
            EffectManager.Instance.Update();
            Cameras.LateUpate();
        }
    }

    public void Dispose() => content.Dispose();

    static (string, string, byte[]) Json(string name, string type, string json) => (name, type, Encoding.UTF8.GetBytes(json));

    /// <summary>
    /// Installs a material and a template that refers to it, and returns the entry that lists their
    /// bundles. References inside the JSON are ids without an extension, while the entry holds full
    /// paths, so both have to change together. Every material uses the same low-resolution texture,
    /// which InstallScene installs.
    /// </summary>
    PrefabAndDependRes InstallTemplate(string name)
    {
        content.Install($"scene/mat/{name}.bndl",
            Json(name, "material", """{ "shader": "Transparent", "_MainTex": "scene/tex/bark@low" }"""));
        content.Install($"scene/go/{name}.bndl",
            Json(name, "template", $$"""{ "MeshRenderer": { "sharedMaterials": ["scene/mat/{{name}}"] } }"""));
        return new PrefabAndDependRes
        {
            prefabName = name,
            prefabPath = $"scene/go/{name}.bndl",
            materialPath = [$"scene/mat/{name}.bndl"],
            texturePath = ["scene/tex/bark@low.bndl"],
        };
    }
}
