using Vorn.Scene;

namespace Vorn.Core;

/// <summary>All instances of a scene's templates. Hidden instances are kept for reuse until the scene is unloaded.</summary>
sealed class SceneObjectPool
{
    /// <summary>By object index: the instance that shows the object, or that was last recycled from it.</summary>
    readonly SceneGameObject?[] sceneGoArray = new SceneGameObject?[OCTree.MaxObjects];

    /// <summary>The indices of the hidden instances, oldest first.</summary>
    readonly List<int> recycledSceneGoList = new(1024);

    /// <summary>Prefers the object's own last instance, then the oldest hidden one of its template, then a new one.</summary>
    public SceneGameObject Take(OCNodeObj record)
    {
        var entry = recycledSceneGoList.LastIndexOf(record.indexInTree);
        if (entry < 0) entry = FindOldest(record.prefabName);
        if (entry < 0) return sceneGoArray[record.indexInTree] = new SceneGameObject(record);
        var slot = recycledSceneGoList[entry];
        recycledSceneGoList.RemoveAt(entry);
        var instance = sceneGoArray[slot]!;
        sceneGoArray[slot] = null;
        sceneGoArray[record.indexInTree] = instance;
        instance.Reuse(record);
        return instance;
    }

    public void Recycle(SceneGameObject instance)
    {
        // After DestroyAll, the streaming may still hand back instances that are gone.
        if (sceneGoArray[instance.IndexInTree] != instance) return;
        instance.SetActive(false);
        recycledSceneGoList.Add(instance.IndexInTree);
    }

    public void DestroyRecycled()
    {
        foreach (var slot in recycledSceneGoList) Destroy(slot);
        recycledSceneGoList.Clear();
    }

    public void DestroyAll()
    {
        recycledSceneGoList.Clear();
        for (var slot = 0; slot < sceneGoArray.Length; slot++) Destroy(slot);
    }

    int FindOldest(string prefabName)
    {
        for (var entry = 0; entry < recycledSceneGoList.Count; entry++)
        {
            if (sceneGoArray[recycledSceneGoList[entry]]!.PrefabName == prefabName) return entry;
        }
        return -1;
    }

    void Destroy(int slot)
    {
        sceneGoArray[slot]?.Destroy();
        sceneGoArray[slot] = null;
    }
}
