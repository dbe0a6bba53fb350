using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>
/// Destroys actors, and decides which survive when the same map is entered again. Destroying one actor can destroy its
/// companions and runs bus handlers, so every pass works on a copy of its list.
/// </summary>
sealed class ActorLifetime(ActorCollection actors, ModelQueue models, ViewList viewList)
{
    /// <summary>In seconds.</summary>
    const float CountDownInterval = 0.33f;

    readonly List<Actor> expired = [];
    float lastCountDownTime;

    /// <summary>Such wings belong to a preview or a cut-scene, which outlives the map's actors.</summary>
    public static bool IsWingOfSceneObject(Actor? actor) =>
        actor?.ActData is WingData { BelongID: 0 } wing && wing.BelongGo.Exists();

    public void Destroy(Actor? actor)
    {
        // Everything below goes by uid, and the uid of an actor that is long gone may be in use again.
        if (actor is null || (actor.IsDestroy && actors[actor.GUID] != actor)) return;
        if (actor.IsOnlinePlayer()) viewList.Remove(actor.GUID);
        PickItemListControl.Instance.RemovePickItem(actor.GUID);
        Release(actor);
        actors.RemoveActor(actor);
    }

    public void DestroyAllOfType(EActorType type)
    {
        var doomed = actors.GetActorsOfType(type).ToArray();
        if (doomed.Length == 0) return;
        for (var i = doomed.Length - 1; i >= 0; i--) Destroy(doomed[i]);
        viewList.Report();
    }

    /// <summary>Leaves the view list alone. The wings of scene objects leave the registry but keep their models.</summary>
    public void DestroyAll()
    {
        if (actors.All.Count == 0) return;
        foreach (var actor in actors.All.ToArray())
        {
            if (!IsWingOfSceneObject(actor)) Release(actor);
        }
        actors.Clear();
        PickItemListControl.Instance.ClearData();
    }

    public void ExpireCountDowns(float now)
    {
        if (now - lastCountDownTime <= CountDownInterval) return;
        var markers = actors.GetActorsOfType(EActorType.CountDown);
        if (markers.Count == 0) return;
        lastCountDownTime = now;
        var serverSeconds = TimeManager.Instance.NowTime / 1000;
        expired.Clear();
        foreach (var marker in markers)
        {
            if (marker.ActData is CountDownActorData data && data.toDestroyTime <= serverSeconds) expired.Add(marker);
        }
        for (var i = 0; i < expired.Count; i++) Destroy(expired[i]);
        expired.Clear();
    }

    /// <summary>Monsters and gather points are never reused. Does nothing while an earlier re-entry is unfinished.</summary>
    public void BeginReuse()
    {
        if (actors.GetUnusedActors().Count > 0) return;
        DestroyAllOfType(EActorType.Monster);
        DestroyAllOfType(EActorType.Collection);
        actors.MarkAllAsUnused();
        actors.Player?.DestroyAIAgent();
    }

    /// <summary>The server never announces wings and mounts, so they are kept with their owner.</summary>
    public void Keep(Actor? actor)
    {
        if (actor is null || !actors.RemoveUnusedMark(actor)) return;
        if (actor.ActData.ActorType is EActorType.Mount or EActorType.Wing) return;
        actors.RemoveUnusedMark(actors.FindCompanion(EActorType.Wing, actor.GUID));
        actors.RemoveUnusedMark(actors.FindCompanion(EActorType.Mount, actor.GUID));
    }

    public void EndReuse()
    {
        viewList.RemoveStale(actors);
        if (actors.GetUnusedActors().Count == 0) return;
        if (actors.IsMarkedAsUnused(actors.Player))
        {
            Keep(actors.Player);
            App.Current.Log.Warning("Player is not reusing correctly, something wrong may occur.");
        }
        var unused = actors.GetUnusedActors().ToArray();
        for (var i = unused.Length - 1; i >= 0; i--)
        {
            if (IsWingOfSceneObject(unused[i])) actors.RemoveUnusedMark(unused[i]);
            else Destroy(unused[i]);
        }
        viewList.Report();
    }

    public Actor? ChangePlayerUid(uint uid)
    {
        var player = actors.Player;
        if (player != null && player.GUID != uid)
        {
            if (actors[uid] is { } holder)
            {
                App.Current.Log.Info($"New player actor id({uid}) is exist, delete the actor to avoid conflict.");
                Destroy(holder);
                viewList.Report();
            }
            actors.ChangeUid(player, uid);
        }
        UserDataManager.Instance.playeruid = uid;
        return player;
    }

    void Release(Actor actor)
    {
        actor.OnActorDestroy();
        models.Destroy(actor, saveHud: false, saveAi: false);
    }
}
