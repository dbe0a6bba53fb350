using Vorn.Engine;
using static Vorn.Core.EffectRes;

namespace Vorn.Core;

/// <summary>Owns all effect instances and decides when each is reused, recycled or destroyed.</summary>
sealed class EffectPool(EffectRoots roots)
{
    /// <summary>Delays and run times are checked in every fifth frame only.</summary>
    const int FramesPerUpdate = 5;

    readonly Dictionary<uint, EffectRes> effectDict = [];

    /// <summary>In request order. May contain the UIDs of destroyed preloaded effects; every scan drops those.</summary>
    readonly List<uint> usingList = [];

    /// <summary>Oldest first.</summary>
    readonly List<uint> recycleList = [];

    /// <summary>The preloaded effects that nothing has used yet.</summary>
    readonly List<uint> preloadEffectList = [];
    uint effectCreatedCount;
    float lastCleanTime;

    static float Now => App.Current.Clock.Time;

    /// <summary>Reuses the most recently recycled effect with this id, or creates one and starts loading it.</summary>
    /// <param name="name">Used only if the id has no row in the UI effect table.</param>
    /// <param name="playDelayTime">Replaces the delay of a reused effect.</param>
    /// <returns>Null if there is neither a recycled effect, nor a row, nor a name.</returns>
    public EffectRes? GetEffectItem(int id, string? name = null, float? playDelayTime = null)
    {
        var effect = TakeRecycled(id);
        if (effect != null) effect.Reset(playDelayTime);
        else if ((effect = Create(id, name)) == null) return null;
        usingList.Add(effect.UID);
        effect.NotifyPlaying();
        return effect;
    }

    /// <summary>Loads an effect and recycles it at once, so that it stays invisible until a request reuses it.</summary>
    public void Preload(int id, string name)
    {
        if (GetEffectItem(id, name, 0) is not { } effect) return;
        preloadEffectList.Add(effect.UID);
        if (effect.IsLoaded) RecycleEffect(effect);
        else effect.SetPlayingCallBack((_, _) => RecycleEffect(effect));
    }

    public void RecycleEffect(EffectRes effect)
    {
        // Compared by reference: the holder of an effect may outlive its pool, and a new pool uses the same UIDs again.
        if (effect.Status == EffectStatus.Recycled || Find(effect.UID) != effect) return;
        usingList.Remove(effect.UID);
        if (!effect.IsLoaded)
        {
            Destroy(effect);
        }
        else if (!recycleList.Contains(effect.UID))
        {
            recycleList.Add(effect.UID);
            effect.Recycle(roots);
        }
    }

    public void RecycleEffect(SceneObject parent)
    {
        for (var i = usingList.Count - 1; i >= 0; i--)
        {
            if (FindOrDrop(usingList, i) is not { } effect)
            {
                CustomDebug.LogError($"[特效]特效停止失败，特效不存在！(name:{parent.Name})");
            }
            else if (effect.ParnentGameObject == parent)
            {
                RecycleEffect(effect);
                return;
            }
        }
    }

    public void DestroyEffect(SceneObject parent) => DestroyWhere(usingList, effect => effect.ParnentGameObject == parent);

    public void SetUsingEffectShow(bool toShow)
    {
        for (var i = usingList.Count - 1; i >= 0; i--)
        {
            var uid = usingList[i];
            if (FindOrDrop(usingList, i) is { } effect) effect.SetShow(toShow);
            else CustomDebug.LogError($"[特效]特效显隐失败，特效不存在！(uid:{uid}");
        }
    }

    public void Update()
    {
        if (Now - lastCleanTime > EffectManager.EFFECT_DESTROY_TIME && recycleList.Count > EffectManager.EFFECT_CLEAN_COUNT)
        {
            lastCleanTime = Now;
            CleanRecycledEffect(forceDestroy: false, destroyOldestOne: true);
        }
        if (App.Current.Clock.Frame % FramesPerUpdate != 0) return;
        for (var i = usingList.Count - 1; i >= 0; i--)
        {
            if (FindOrDrop(usingList, i) is not { } effect) continue;
            if (effect.HasRunOut) RecycleEffect(effect);
            else effect.ShowWhenDue();
        }
    }

    public void ClearWhenSwitchingScene(int newDupID)
    {
        DestroyAll(preloadEffectList);
        DestroyWhere(usingList, effect => effect.Type == EffectType.Scene && effect.DupID != newDupID);
        DestroyWhere(recycleList, effect => effect.Type == EffectType.Scene
            ? effect.DupID != newDupID
            : !effect.DontClearLeaveScene || Now - effect.RecycleTime > EffectManager.EFFECT_CHANGEDUP_DESTROY_TIME);
    }

    public void Reset()
    {
        DestroyAll(recycleList);
        DestroyAll(preloadEffectList);
    }

    public void Destroy()
    {
        foreach (var effect in effectDict.Values) effect.Destroy();
        effectDict.Clear();
        usingList.Clear();
        recycleList.Clear();
        preloadEffectList.Clear();
    }

    EffectRes? TakeRecycled(int id)
    {
        for (var i = recycleList.Count - 1; i >= 0; i--)
        {
            if (FindOrDrop(recycleList, i) is not { } effect || effect.ID != id) continue;
            recycleList.RemoveAt(i);
            preloadEffectList.Remove(effect.UID);
            if (effect.ReallyActive) return effect;
            // A recycled effect stays under its last parent, and was destroyed together with it.
            Destroy(effect);
        }
        return null;
    }

    EffectRes? Create(int id, string? name)
    {
        var row = FxTable.GetBaseInfoByTypeID(id);
        if ((name ?? row?.fx_cn_a) is not { } resName) return null;
        do effectCreatedCount++;
        while (effectDict.ContainsKey(effectCreatedCount));
        var effect = row != null
            ? new EffectRes(effectCreatedCount, row, roots.effectRootTransform)
            : new EffectRes(effectCreatedCount, id, resName, roots.effectRootTransform);
        effect.LoadRes();
        return effectDict[effect.UID] = effect;
    }

    /// <param name="forceDestroy">Also destroys effects that were recycled only recently.</param>
    /// <param name="destroyOldestOne">Stops after one effect: the most recently recycled of those that qualify.</param>
    void CleanRecycledEffect(bool forceDestroy, bool destroyOldestOne)
    {
        for (var i = recycleList.Count - 1; i >= 0; i--)
        {
            if (FindOrDrop(recycleList, i) is not { Status: EffectStatus.Recycled, RecycleTime: { } recycled } effect) continue;
            if (!forceDestroy && Now - recycled < EffectManager.EFFECT_DESTROY_TIME) continue;
            recycleList.RemoveAt(i);
            Destroy(effect);
            if (destroyOldestOne) return;
        }
    }

    void DestroyAll(List<uint> uids) => DestroyWhere(uids, static _ => true);

    void DestroyWhere(List<uint> uids, Predicate<EffectRes> match)
    {
        for (var i = uids.Count - 1; i >= 0; i--)
        {
            if (FindOrDrop(uids, i) is not { } effect || !match(effect)) continue;
            uids.RemoveAt(i);
            Destroy(effect);
        }
    }

    void Destroy(EffectRes effect)
    {
        effectDict.Remove(effect.UID);
        effect.Destroy();
    }

    EffectRes? Find(uint uid) => effectDict.GetValueOrDefault(uid);

    /// <summary>Returns the effect at an index; if it was destroyed, removes its UID from the list and returns null.</summary>
    EffectRes? FindOrDrop(List<uint> uids, int index)
    {
        var effect = Find(uids[index]);
        if (effect == null) uids.RemoveAt(index);
        return effect;
    }
}
