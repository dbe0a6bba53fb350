using System.Numerics;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Gallery.Sheets;

/// <summary>Shows a packed scene from its records: light, fog, lightmaps, and the objects within the far view radius.</summary>
sealed class SceneView
{
    const string LowSuffix = "@low";

    readonly Transform root;
    readonly OCTree tree;
    readonly OCNodeObj[] records;
    readonly Dictionary<OCNodeObj, SceneObject> instances = [];
    Vector2? lastCheck;

    public SceneView(string scene, Transform parent)
    {
        root = App.Current.World.Create("[Scene]", parent).Transform;
        tree = Art.Find<OCTree>($"scene/info/{scene}_octree");
        records = [.. tree.nodeArray!.Where(static node => node.inUse).SelectMany(static node => node.ObjInNode!)];
        var lighting = Art.Find<SceneLightmap>($"scene/info/{scene}_lightmap");
        App.Current.RenderPipeline.Lightmaps = Array.ConvertAll(lighting.lightmapFar, static texture => new Lightmap(texture));
        var light = App.Current.World.Create("light", parent).Add<DirectionalLight>();
        (light.Transform.Rotation, light.Color) = (lighting.directionalLightVO.angle, lighting.directionalLightVO.lightColor);
        Camera = App.Current.World.Create("camera", parent).Add<Camera>();
        (Camera.Clear, Camera.Background, Camera.Layers, Camera.Msaa) = (CameraClear.Color, lighting.fogColor, ~Layers.UI, true);
        Publish(Art.Find<SceneInfo>($"scene/info/{scene}_sceneinfo"));
    }

    public Camera Camera { get; }

    public Transform Find(string path) => root.Find(path) ?? throw new InvalidOperationException($"There is no '{path}'.");

    /// <summary>Like the game, examines the objects only after a move of 0.7 times the near radius.</summary>
    public void Follow(Vector3 player)
    {
        App.Current.RenderPipeline.Globals.SetVector("_CharacterPos", new Vector4(player, 0));
        var point = new Vector2(player.X, player.Z);
        if (lastCheck is { } last && Vector2.Distance(point, last) < 0.7f * tree.nearbyView) return;
        lastCheck = point;
        foreach (var record in records)
        {
            var inView = Vector2.Distance(point, Vector2.Clamp(point, record.boundMin, record.boundMax)) <= tree.distantView;
            if (inView && !instances.ContainsKey(record)) instances[record] = Instantiate(record);
            else if (!inView && instances.Remove(record, out var instance)) instance.Destroy();
        }
    }

    /// <summary>Clears the fog and the follow light, which are global and would stay on the next sheet.</summary>
    public static void Leave() => Publish(new SceneInfo());

    static void Publish(SceneInfo info)
    {
        var globals = App.Current.RenderPipeline.Globals;
        globals.SetColor("_FogColor", info.fogColor);
        globals.SetFloat("_FogStart", info.fogStartDistance);
        globals.SetFloat("_FogDamping", info.fogDamping);
        globals.SetColor("_FollowColor", info.followColor);
        globals.SetFloat("_FollowEnd", info.followEndDistance);
        globals.SetFloat("_FollowDamping", info.followDamping);
    }

    static void UseHighTexture(Material? material)
    {
        if (material?.MainTexture?.Name is not { } name || !name.EndsWith(LowSuffix, StringComparison.Ordinal)) return;
        material.MainTexture = Art.Find<Texture2D>($"scene/tex/{name[..^LowSuffix.Length]}");
    }

    SceneObject Instantiate(OCNodeObj record)
    {
        var folder = record.objType == ESceneObjType.Effect ? "fx/go" : "scene/go";
        var instance = Art.Find<SceneObject>($"{folder}/{record.prefabName}").Copy(root);
        instance.Name = record.ojInSceneName;
        foreach (var emitter in instance.GetAll<ParticleEmitter>()) emitter.Play();
        var transform = instance.Transform;
        (transform.Position, transform.Rotation, transform.LocalScale) = (record.boundCenter, record.rotation, record.scale);
        foreach (var (index, renderer) in instance.GetAll<MeshRenderer>().Index())
        {
            UseHighTexture(renderer.SharedMaterial);
            if (record.childLightmapIndexArray is not { Length: > 0 } slots) continue;
            (renderer.LightmapIndex, renderer.LightmapScaleOffset) = (slots[index], record.childLightMapOffsetArray![index]);
        }
        foreach (var emitter in instance.GetAll<ParticleEmitter>()) emitter.Play();
        return instance;
    }
}
