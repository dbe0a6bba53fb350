using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The template of one weapon and its idle copies.</summary>
sealed class PropStock
{
    readonly AssetLeases assets = new(failed: null);
    SceneObject? template;

    public Stack<SceneObject> Idle { get; } = [];

    public bool HasFailed => assets.HasFailed;

    public void Load(string name) =>
        assets.Request<PropAsset>(ScriptableObjLab.Instance, PathManager.PropResInfoPath(name), LoadPropResInfoFinish);

    /// <summary>Returns the copy that was given back last, or a new one; null until the template has loaded.</summary>
    public SceneObject? Take()
    {
        if (template == null) return null;
        while (Idle.TryPop(out var idle))
        {
            if (idle.Exists()) return idle;
        }
        var copy = template.Copy();
        copy.Name = template.Name;
        return copy;
    }

    public void Destroy()
    {
        while (Idle.TryPop(out var idle)) idle.Destroy();
        assets.Release();
    }

    void LoadPropResInfoFinish(PropAsset record)
    {
        FxOnGoDataManager.Instance.AddData(record.prefabAndDependRes.prefabName, record.stateWithFXArray);
        var dependencies = new DependenceInfo();
        dependencies.SetPrefabInfo(record.prefabAndDependRes);
        assets.Request<SceneObject>(PrefabLab.Instance, dependencies.resPath, OnPrefabFinish, dependencies);
    }

    void OnPrefabFinish(SceneObject model) => template = model;
}
