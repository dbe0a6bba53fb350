using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Effects that are bound to the bones of one model, each with a delay and a run time. The owner decides how an effect is created
/// and moved. Effects are positioned every frame and never parented, so they stay under the pool's root.
/// </summary>
/// <param name="create">Called once for an entry whose delay is over.</param>
/// <param name="follow">Called in every update for each entry that is playing.</param>
sealed class BoundEffectList(Action<RunningSkillEffect> create, Action<RunningSkillEffect> follow)
{
    /// <summary>Seconds. A run time up to this is endless.</summary>
    const float NoTime = 0.001f;

    readonly List<RunningSkillEffect> entries = [];

    /// <summary>Also remembers the names that were not found.</summary>
    readonly Dictionary<string, Transform?> cachedBones = [];

    static float Now => App.Current.Clock.Time;

    /// <summary>Ignores a record without an effect name. A missing bone binds the effect to <paramref name="root"/>.</summary>
    public void Add(in BindArtEffectVO effect, Transform? root, BaseDelegate<string, object?>? created)
    {
        if (string.IsNullOrEmpty(effect.effectName)) return;
        var entry = RunningSkillEffect.From(effect);
        entry.castTime = Now;
        entry.fxGOCreatedCallback = created;
        entry.parent = FindBone(root, effect.parentBoneName) ?? root;
        entries.Add(entry);
    }

    public void Update()
    {
        var now = Now;
        // A creation callback may remove entries.
        for (var i = entries.Count - 1; i >= 0; i = Math.Min(i, entries.Count) - 1)
        {
            var entry = entries[i];
            var start = entry.castTime + entry.delayTime;
            if (now < start) continue;
            if (!entry.isPlaying) Start(entry);
            if (entry.lastTime > NoTime && now >= start + entry.lastTime) Remove(entry);
            else follow(entry);
        }
    }

    /// <summary>Ends the oldest entry that matches, and returns whether there was one.</summary>
    public bool RemoveFirst(Predicate<RunningSkillEffect> match)
    {
        if (entries.Find(match) is not { } entry) return false;
        Remove(entry);
        return true;
    }

    /// <summary>Returns all effects to the pool. The endless ones start again in the next <see cref="Update"/>.</summary>
    public void Suspend()
    {
        for (var i = entries.Count - 1; i >= 0; i--)
        {
            entries[i].Stop();
            entries[i].isPlaying = false;
            if (entries[i].lastTime > NoTime) entries.RemoveAt(i);
        }
    }

    public void Clear()
    {
        for (var i = entries.Count - 1; i >= 0; i--) entries[i].Stop();
        entries.Clear();
        cachedBones.Clear();
    }

    void Start(RunningSkillEffect entry)
    {
        entry.isPlaying = true;
        if (entry.parent == null || !entry.parent.Object.Exists()) return;
        create(entry);
        if (entry.effectPrefab is { } effect) entry.fxGOCreatedCallback?.Invoke(entry.bindEffectName!, effect);
    }

    void Remove(RunningSkillEffect entry)
    {
        entry.Stop();
        entries.Remove(entry);
    }

    Transform? FindBone(Transform? root, string? name)
    {
        if (name is null or "" or "parent") return root;
        if (!cachedBones.TryGetValue(name, out var bone)) bone = cachedBones[name] = root?.FindDeep(name);
        return bone;
    }
}
