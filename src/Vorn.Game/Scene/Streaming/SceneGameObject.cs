using System.Numerics;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Core;

/// <summary>A pooled instance of a scene template. It remembers what it is asked to show until the template has loaded.</summary>
public sealed class SceneGameObject
{
    /// <summary>A hidden instance is moved out of view, which costs less than deactivating it.</summary>
    static readonly Vector3 INACTIVE_POS_DELTA = new(1000);

    AssetLeases? lease;
    OCNodeObj objData;
    TemplateCopy? copy;
    MatWithLOD[] matArray = [];
    bool goActive = true;
    int lod = -1;

    public SceneGameObject(OCNodeObj objData)
    {
        this.objData = objData;
        PrefabName = objData.prefabName;
        IndexInTree = objData.indexInTree;
        RequestTemplate();
    }

    /// <summary>The index of the object that the instance shows, or showed last.</summary>
    public int IndexInTree { get; set; }

    public string PrefabName { get; set; }

    /// <summary>Makes the instance show another object of the same template.</summary>
    public void Reuse(OCNodeObj objData)
    {
        this.objData = objData;
        IndexInTree = objData.indexInTree;
        copy?.InitWithObjData(objData);
        if (lease is not { HasFailed: false }) RequestTemplate();
    }

    /// <summary>Shows the instance. The near level switches to high-resolution textures, which then stay.</summary>
    public void ChangeLODLevel(int toUseLod)
    {
        lod = toUseLod;
        ApplyLevel();
        SetActive(true);
    }

    public void SetActive(bool isActive)
    {
        goActive = isActive;
        copy?.Object.Transform.Position = isActive ? objData.boundCenter : objData.boundCenter + INACTIVE_POS_DELTA;
    }

    internal bool Blocks(in Sightline line) => goActive && copy?.Blocks(line) == true;

    public void Destroy()
    {
        foreach (var material in matArray) material.Destroy();
        if (copy != null && copy.Object.Exists()) copy.Object.Destroy();
        matArray = [];
        copy = null;
        lease?.Release();
    }

    void RequestTemplate() => lease = SceneResManager.Instance.Templates.Request(PrefabName, OnResLoaded);

    void OnResLoaded(SceneObject template)
    {
        copy = new TemplateCopy(template, SceneResManager.Instance.RootTransform);
        CollectMaterials(copy);
        copy.InitWithObjData(objData);
        ApplyLevel();
        SetActive(goActive);
    }

    void CollectMaterials(TemplateCopy loaded) =>
        matArray = [.. loaded.Materials.Select(static material => new MatWithLOD(material))];

    void ApplyLevel()
    {
        if (lod != (int)SceneNodeState.InsideNearbyView) return;
        foreach (var material in matArray) material.ChangeToHigh();
    }
}
