using Vorn.Scene;

namespace Vorn.Core;

/// <summary>One object of the scene. While shown, it borrows an instance of its template or a scene effect from a pool.</summary>
public sealed class SceneObj(OCNodeObj objData)
{
    int lod;
    SceneGameObject? sceneGO;
    EffectRes? effectGO;

    public bool IsShow { get; set; }

    /// <summary>Null once destroyed.</summary>
    public OCNodeObj? objData { get; set; } = objData;

    /// <param name="lod">2 for the near view, 1 for the far view.</param>
    public void Show(int lod)
    {
        if (objData is not { } record || (IsShow && this.lod == lod)) return;
        IsShow = true;
        this.lod = lod;
        if (record.objType == ESceneObjType.StaticObj)
        {
            sceneGO ??= SceneResManager.Instance.CreateSceneGO(record);
            sceneGO.ChangeLODLevel(lod);
        }
        else if (record.objType == ESceneObjType.Effect)
        {
            var effects = EffectManager.Instance;
            effectGO ??= effects.CreateSceneEffect(record.prefabName, record.boundCenter, record.scale, record.rotation);
        }
    }

    public void Hide()
    {
        if (effectGO != null) EffectManager.Instance.StopEffect(effectGO);
        if (sceneGO != null) SceneResManager.Instance.RecycleSceneGO(sceneGO);
        IsShow = false;
        lod = -1;
        effectGO = null;
        sceneGO = null;
    }

    internal bool Blocks(in Sightline line) => sceneGO?.Blocks(line) == true;

    /// <summary>Hides the object for good.</summary>
    public void Destroy()
    {
        Hide();
        objData = null;
    }
}
