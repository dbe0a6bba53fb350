/*
 * Installs bundles for a man skeleton, its parts and two weapons, and then drives the model and
 * weapon pools over them. The constructor writes the shader first, then the skeleton, animation,
 * entity, textures, parts and weapons, loads the career table and steps the game. A test starts an
 * actor with StartPlayer or BuildPlayer, changes it, and calls Settle or Step so that pending
 * loads finish and the weapons follow. Started actors are kept in a list that Step walks for
 * LateUpdate, while the pools themselves are singletons reached through Instance.
 */
using System.Numerics;
using System.Text;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

/// <summary>A game with a one-triangle skeleton "man", a few parts and two weapons, and the model pools running.</summary>
sealed class ModelStage : IDisposable
{
    public const uint Man = 1;

    /// <summary>The career with a default weapon.</summary>
    public const int Axeman = 1;

    /// <summary>
    /// HandOffset repeats the position of Bone002 in the skeleton template, so both must change
    /// together. The weapon tests compare the sword's place with this offset.
    /// </summary>
    public static readonly Vector3 Spot = new(3, 1, 4), HandOffset = new(0.5f, 1, 0);

    /// <summary>
    /// The _WaveRange default of 9 differs from the 1 that the weapon test expects, so that test
    /// can tell a written value from an untouched one.
    /// </summary>
    const string SkinShader = """
        like Transparent
        keywords FLOW_LIGHT_ON
        properties
          _WaveRange float 9
          _RimColor color 0 0 0 1
          _FlowLightOn float 0
          _FlowLightTex texture black
          _FlowLightXSpeed float 0
        """;

    readonly List<Actor> actors = [];

    public ModelStage()
    {
        Content.Install("shader/skin.bndl", Asset("skin", "shader", SkinShader));
        // The skeleton has Bone002 but no Bone004. The test for a missing hand relies on that gap,
        // so adding the bone here would defeat it.
        Install("actor/go/bone_man", "template",
            """{ "children": [{ "name": "Bone002", "position": [0.5, 1, 0] }, { "name": "shadow", "MeshRenderer": {} }] }""");
        Content.Install("actor/ani/idle.bndl", ("idle", "clip", ClipFormat.Write(new AnimationClip { Length = 1 })));
        Install("actor/animatorref/atrl_charactor_man", nameof(AnimatorAndDependRes),
            """{ "aniClipArray": ["actor/ani/idle.bndl"] }""");
        Install("actor/animator/atrl_charactor_man", "controller",
            """{ "default": "idle", "states": [{ "name": "idle", "clip": "actor/ani/idle" }] }""");
        InstallEntity(Man, "man", "man_a0", "man_a1");
        foreach (var texture in new[] { "plain", "gold" })
        {
            Content.Install($"actor/tex/{texture}.bndl", (texture, "texture", Content.Texture()));
        }
        foreach (var part in new[] { "man_a0", "man_a1", "man_b0", "man_b1" }) InstallPart(part, "plain");
        // This part differs from the other four in its texture, so a model that includes it
        // depends on a further texture bundle.
        InstallPart("man_gold0", "gold");
        InstallWeapon("sword");
        InstallWeapon("axe");
        // The first row leaves its id at 0 and names no main hand, while the Axeman row names the
        // axe. Both careers use the same entity, so they differ only in the default weapon.
        Content.LoadTables(ActorTable.LoadData, new CharactorBaseInfoECont_Assemble
        {
            charactorBaseInfoEContList = { new() { entityID = Man }, new() { id = Axeman, entityID = Man, mainhand = "axe" } },
        });
        Game.Step(1);
    }

    public ContentStage Content { get; } = new();

    public GameStage Game => Content.Stage;

    public ActorResManager Pool => ActorResManager.Instance;

    public IEnumerable<string> Errors => Game.Errors;

    /// <summary>The weapon objects that exist, in hand or idle.</summary>
    public IReadOnlyList<Transform> Weapons => PropResManager.Instance.GetRootGOTrans().Children;

    /// <summary>The names of the weapons that are not parked.</summary>
    public IEnumerable<string> ShownWeapons =>
        Weapons.Where(static weapon => weapon.Position.X > -1000).Select(static weapon => weapon.Object.Name);

    /// <summary>Installs the effects "spark" and "ring" as scene effects 1 and 2, and as ornaments 1 and 2.</summary>
    public void InstallOrnaments()
    {
        Content.InstallEffect("spark");
        Content.InstallEffect("ring");
        Content.LoadTables(SceneFxTable.LoadData, new SceneFxECont_Assemble
        {
            sceneFxEContList = { new() { id = 1, name = "spark" }, new() { id = 2, name = "ring" } },
        });
        // Each ornament points through fx to the scene effect with the same id, so ornament 1
        // leads to "spark" and ornament 2 to "ring".
        Content.LoadTables(FantasyTable.LoadData, new FantasyECont_Assemble
        {
            fantasyEContList = { new() { id = 1, fx = 1 }, new() { id = 2, fx = 2 } },
        });
    }

    /// <summary>
    /// The bundle is named after the whole id, but the asset inside only after its last segment:
    /// "actor/go/sword" becomes bundle "actor/go/sword.bndl" with asset "sword".
    /// </summary>
    public void Install(string id, string type, string json) =>
        Content.Install($"{id}.bndl", Asset(Path.GetFileName(id), type, json));

    /// <summary>
    /// Each part name is quoted before the join, so two parts give "man_a0","man_a1" and no parts
    /// give an empty array. The bone name must match a skeleton template under actor/go.
    /// </summary>
    public void InstallEntity(uint id, string bone, params string[] parts) =>
        Install($"actor/config/entity_{id}", nameof(EntityVO),
            $$"""{ "boneName": "{{bone}}", "partNames": [{{string.Join(',', parts.Select(static part => $"\"{part}\""))}}] }""");

    /// <summary>
    /// One name ties together the mesh, the part, the material's dependency list and the material.
    /// A part that lacks any of the four could not be resolved from its name.
    /// </summary>
    public void InstallPart(string name, string texture)
    {
        var mesh = new Mesh { Vertices = [Vector3.Zero, Vector3.UnitX, Vector3.UnitY], Submeshes = { new[] { 0, 1, 2 } } };
        Content.Install($"actor/mesh/{name}.bndl", (name, "mesh", MeshFormat.Write(mesh)));
        Install($"actor/part/part_{name}", nameof(PartAsset), $$"""{ "meshName": "{{name}}", "matName": "{{name}}" }""");
        // The dependency list names bundles with their .bndl ending, whereas the material below
        // refers to the same shader and texture without it.
        Install($"actor/matref/{name}", nameof(MatAndDependRes),
            $$"""{ "shaderArray": ["shader/skin.bndl"], "textureArray": ["actor/tex/{{texture}}.bndl"] }""");
        Install($"actor/mat/{name}", "material", $$"""{ "shader": "shader/skin", "_MainTex": "actor/tex/{{texture}}" }""");
    }

    /// <summary>
    /// May also be called after construction, which is how a test makes a weapon available that was
    /// missing at first.
    /// </summary>
    public void InstallWeapon(string name)
    {
        Install($"actor/go/{name}", "template", """{ "MeshRenderer": { "sharedMaterials": ["actor/mat/blade"] } }""");
        // Every weapon shares this material, so a second call installs the same bundle id again
        // with the same text.
        Install("actor/mat/blade", "material", """{ "shader": "shader/skin" }""");
        Install($"actor/goref/{name}", nameof(PropAsset), $$"""
            { "prefabAndDependRes": { "prefabName": "{{name}}", "prefabPath": "actor/go/{{name}}.bndl",
              "shaderPath": ["shader/skin.bndl"], "materialPath": ["actor/mat/blade.bndl"] } }
            """);
    }

    /// <summary>Starts the model of another player, or of the local one.</summary>
    public Actor StartPlayer(Action<ActorData>? prepare = null, bool isOwn = false)
    {
        // Uids start at 100 and grow with the list, which Start extends and nothing shortens. A
        // destroyed player's uid is therefore not handed out again by this stage.
        var (registry, uid) = (ActorManager.Instance, (uint)actors.Count + 100);
        var actor = isOwn ? registry.CreatePlayer(uid, null, Spot, 90) : registry.CreatePlayerHero(uid, null, Spot, 90);
        if (isOwn) UserDataManager.Instance.playeruid = uid;
        // Runs before Start, so weapons and career are already in the actor's data when its entity
        // is created.
        prepare?.Invoke(actor.ActData);
        return Start(actor);
    }

    /// <summary>
    /// Unlike StartPlayer, returns only after the frames of Settle, so the model can be inspected
    /// at once.
    /// </summary>
    public Actor BuildPlayer(Action<ActorData>? prepare = null, bool isOwn = false)
    {
        var actor = StartPlayer(prepare, isOwn);
        Settle();
        return actor;
    }

    /// <summary>
    /// Can be called again for the same actor to rebuild its model. The Contains check keeps such
    /// an actor from getting two LateUpdate calls per frame.
    /// </summary>
    public Actor Start(Actor actor)
    {
        if (!actors.Contains(actor)) actors.Add(actor);
        // The old entity goes before a new one is requested, but the actor keeps its HUD and AI.
        ActorManager.Instance.DestroyEntity(actor, saveHud: true, saveAi: true);
        ActorEntityFactory.Instance.CreateEntity(actor);
        return actor;
    }

    /// <summary>Requests a model from the pool and waits for it to load.</summary>
    public ActorRes Request(params string[] parts)
    {
        ActorRes? res = null;
        // A null result leaves res null, so the wait below does not count a failed load as an
        // answer.
        Pool.RequestActorRes("man", parts, (_, result) => res = (ActorRes?)result);
        Game.StepUntil(() => res != null);
        return res!;
    }

    /// <summary>Runs enough frames for every pending load.</summary>
    public void Settle() => Step(60);

    /// <summary>
    /// Weapon requests are advanced before the game frame, and actors get LateUpdate after it,
    /// since that is the call that moves a held weapon to the hand. Actors destroyed by a test stay
    /// in the list and are still updated.
    /// </summary>
    public void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            PropResManager.Instance.Update();
            Game.Step();
            foreach (var actor in actors) actor.LateUpdate();
        }
    }

    public void Dispose() => Content.Dispose();

    static (string, string, byte[]) Asset(string name, string type, string text) => (name, type, Encoding.UTF8.GetBytes(text));
}
