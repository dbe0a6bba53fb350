using System.Runtime.InteropServices;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The registered actors by uid, by kind and in creation order. The lists that it returns are live.</summary>
public sealed class ActorCollection
{
    readonly Dictionary<uint, Actor> actorsIDMap = [];
    readonly Dictionary<EActorType, List<Actor>> actorsTypeMap = [];
    readonly List<Actor> unusedActors = [];

    public List<Actor> All { get; } = [];

    internal Actor? Player => this[UserDataManager.Instance.playeruid];

    public Actor? this[uint uid] => actorsIDMap.TryGetValue(uid, out var actor) ? actor : null;

    public List<Actor> GetActorsOfType(EActorType type) =>
        CollectionsMarshal.GetValueRefOrAddDefault(actorsTypeMap, type, out _) ??= [];

    /// <summary>The actor must have its record. The first actor under a uid keeps it.</summary>
    public void AddActor(Actor? actor)
    {
        if (actor is null) return;
        AddOnce(All, actor);
        actorsIDMap.TryAdd(actor.GUID, actor);
        AddOnce(GetActorsOfType(actor.ActData.ActorType), actor);
    }

    public void RemoveActor(Actor? actor)
    {
        if (actor is null) return;
        All.Remove(actor);
        actorsIDMap.Remove(actor.GUID);
        RemoveUnusedMark(actor);
        GetActorsOfType(actor.ActData.ActorType).Remove(actor);
    }

    public void MarkAsUnused(Actor? actor)
    {
        if (actor is null) return;
        actor.IsUnused = true;
        AddOnce(unusedActors, actor);
    }

    public void MarkAllAsUnused() => All.ForEach(MarkAsUnused);

    /// <summary>Returns whether the actor was marked.</summary>
    public bool RemoveUnusedMark(Actor? actor)
    {
        if (actor is null) return false;
        actor.IsUnused = false;
        return unusedActors.Remove(actor);
    }

    public List<Actor> GetUnusedActors() => unusedActors;

    public bool IsMarkedAsUnused(Actor? actor) => actor != null && unusedActors.Contains(actor);

    public void Clear()
    {
        All.Clear();
        actorsIDMap.Clear();
        foreach (var actors in actorsTypeMap.Values) actors.Clear();
        unusedActors.Clear();
    }

    internal Actor? FindByTypeId(EActorType type, int typeId) => GetActorsOfType(type).Find(actor => actor.TypeID == typeId);

    /// <summary>Returns the first actor of the kind that belongs to the owner.</summary>
    internal Actor? FindCompanion(EActorType type, uint owner) =>
        GetActorsOfType(type).Find(actor => actor.ActData is ICompanionData data && data.BelongID == owner);

    /// <summary>Registers the actor under another uid. Its wings and mount stay with it.</summary>
    internal void ChangeUid(Actor actor, uint uid)
    {
        foreach (var type in (ReadOnlySpan<EActorType>)[EActorType.Wing, EActorType.Mount])
        {
            if (FindCompanion(type, actor.GUID)?.ActData is ICompanionData data) data.BelongID = uid;
        }
        RemoveActor(actor);
        actor.GUID = actor.ActData.GUID = uid;
        if (actor.ActEntity.Exists()) actor.ActEntity.Name = $"{actor.ActData.ActorType}_{uid}";
        AddActor(actor);
    }

    static void AddOnce(List<Actor> actors, Actor actor)
    {
        if (!actors.Contains(actor)) actors.Add(actor);
    }
}
