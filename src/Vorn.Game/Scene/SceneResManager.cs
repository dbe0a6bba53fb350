using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Core;

/// <summary>
/// Loads one scene at a time: requests its four records, hands each to the class that applies it, and reports the progress.
/// See docs/scene.md.
/// </summary>
public sealed class SceneResManager
{
    readonly SceneObjectPool pool = new();

    /// <summary>Null unless a scene is loading or loaded.</summary>
    SceneRecordRequests? records;

    LogicLayer logicLayer;
    SceneObject? sceneRoot;

    /// <summary>Kept after the scene is unloaded.</summary>
    ScenePrefabInfo? scenePrefabInfo;

    public SceneResManager() => Templates = new SceneTemplates(GetPrefabDependInfo);

    /// <summary>The bits of <see cref="logicLayer"/>. The tree stands for the template record too, which precedes it.</summary>
    enum ESceneResPrepare
    {
        OctTree,
        Lightmap,
        SceneInfo,
        MaxNum,
    }

    public static SceneResManager Instance => Shared.Of<SceneResManager>();

    public string SceneName { get; set; } = "";

    /// <summary>The number of template loads started for this scene.</summary>
    public int LoadingSceneGoCount { get => Templates.Started; set => Templates.Started = value; }

    /// <summary>The number of those loads that have ended.</summary>
    public int LoadedSceneGoCount { get => Templates.Ended; set => Templates.Ended = value; }

    /// <summary>From 0 to 1: the loaded fraction of the objects in view, once the records have arrived.</summary>
    public float LoadingPercent =>
        LoadingSceneGoCount == 0 || !HasStartedStreaming ? 0 : (float)LoadedSceneGoCount / LoadingSceneGoCount;

    /// <summary>The parent of all scene objects.</summary>
    public Transform RootTransform =>
        (sceneRoot.Exists() ? sceneRoot : sceneRoot = App.Current.World.Create("[Scene]")).Transform;

    internal SceneTemplates Templates { get; private set; }

    /// <inheritdoc cref="AbstractLoadFactory.Failure"/>
    internal string? Failure
    {
        get
        {
            if (records?.FailedPath is { } path) return $"The scene record '{path}' is missing or broken.";
            if (records == null || !logicLayer.IsAllReady) return null;
            if (!OCTreeManager.Instance.CanStream) return $"The object tree of scene '{SceneName}' is unusable.";
            return HasStartedStreaming && LoadingSceneGoCount == 0 ? $"Scene '{SceneName}' has no object in view." : null;
        }
    }

    bool HasStartedStreaming => logicLayer.IsAllReady && !OCTreeManager.Instance.NeedCheckOnce;

    public void LoadScene(string sceneName)
    {
        if (records != null)
        {
            CustomDebug.LogError($"[场景] 无法加载新场景，当前场景尚未释放.(curScene:{SceneName} newScene:{sceneName})");
            return;
        }
        SceneName = sceneName;
        Templates = new SceneTemplates(GetPrefabDependInfo);
        logicLayer = new LogicLayer((int)ESceneResPrepare.MaxNum);
        records = new SceneRecordRequests(sceneName);
        records.Request<SceneLightmap>("lightmap", OnLightmapLoaded);
        records.Request<SceneInfo>("sceneinfo", OnSceneInfoLoaded);
        records.Request<ScenePrefabInfo>("prefabinfo", OnDepInfoLoaded);
    }

    /// <summary>The lightmaps, the light and the background colour stay until the next scene replaces them.</summary>
    public void UnloadScene()
    {
        OCTreeManager.Instance.Destory();
        SceneInfoManager.Instance.OnLeaveScene();
        DestroyRecycledSceneGO();
        records?.Release();
        records = null;
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        if (scenePrefabInfo == null) return;
        SceneInfoManager.Instance.Update();
        OCTreeManager.Instance.Update();
        MapRenderManager.Instance.Update();
    }

    public void Reset()
    {
        SetFogColor(Color.Clear);
        pool.DestroyAll();
    }

    public void Destroy()
    {
        pool.DestroyAll();
        Shared.Forget<SceneResManager>();
    }

    /// <summary>Sets the main camera's background colour.</summary>
    public void SetFogColor(Color color) => CamManager.Instance.MainCam?.Background = color;

    /// <summary>Logs an error and returns a row without paths if the scene does not use the template.</summary>
    public PrefabAndDependRes GetPrefabDependInfo(string prefabName)
    {
        if (scenePrefabInfo?.PrefabAndDependResArray is not { } rows)
        {
            CustomDebug.LogError($"[资源] 获取场景物件依赖信息失败，场景依赖信息尚未加载！(场景:{SceneName})");
            return new PrefabAndDependRes();
        }
        foreach (var row in rows)
        {
            if (row?.prefabName == prefabName) return row;
        }
        CustomDebug.LogError($"[资源] 找不到指定场景物件的依赖信息！(场景:{SceneName} 物件:{prefabName})");
        return new PrefabAndDependRes();
    }

    public SceneGameObject CreateSceneGO(OCNodeObj nodeObjData) => pool.Take(nodeObjData);

    public void RecycleSceneGO(SceneGameObject sceneGO) => pool.Recycle(sceneGO);

    public void DestroyRecycledSceneGO() => pool.DestroyRecycled();

    public void OnLightmapLoaded(string resPath, object? obj)
    {
        if (!CheckSceneName(resPath, "灯光贴图")) return;
        logicLayer.SetLayerReady((int)ESceneResPrepare.Lightmap);
        if (obj is not SceneLightmap lighting) return;
        var pipeline = App.Current.RenderPipeline;
        pipeline.LightmapMode = lighting.lightMapMode;
        if (lighting.ToSlots() is { Length: > 0 } slots) pipeline.Lightmaps = slots;
        SetFogColor(lighting.fogColor);
        LightController.Instance.SetLight(lighting.directionalLightVO);
    }

    public void OnSceneInfoLoaded(string resPath, object? obj)
    {
        if (!CheckSceneName(resPath, "场景信息")) return;
        logicLayer.SetLayerReady((int)ESceneResPrepare.SceneInfo);
        SceneInfoManager.Instance.InitSceneInfo(obj as SceneInfo);
    }

    public void OnDepInfoLoaded(string resPath, object? obj)
    {
        if (!CheckSceneName(resPath, "场景物件依赖信息") || obj is not ScenePrefabInfo templates) return;
        scenePrefabInfo = templates;
        MapRenderManager.Instance.SetMapVO(templates.mapVO);
        records?.Request<OCTree>("octree", OnOCTreeLoaded);
    }

    public void OnOCTreeLoaded(string name, object? obj)
    {
        logicLayer.SetLayerReady((int)ESceneResPrepare.OctTree);
        OCTreeManager.Instance.Init(obj as OCTree);
    }

    /// <summary>Logs a record that belongs to another scene.</summary>
    bool CheckSceneName(string resPath, string recordKind)
    {
        if (resPath.Contains(SceneName)) return true;
        CustomDebug.LogError($"[加载]加载的{recordKind}与场景名字不符！（ResName:{resPath} SceneName:{SceneName}）");
        return false;
    }
}
