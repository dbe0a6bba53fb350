namespace Vorn.Core;

/// <summary>A request for an actor's model. Requests are compared by the actor's uid.</summary>
public readonly struct ActorCreateReq(Actor toCreateActor)
{
    public readonly Actor toCreateActor = toCreateActor;
}

/// <summary>
/// Builds models one at a time, so that a crowd causes no hitch, and drops the companion models that the policy no longer wants.
/// </summary>
sealed class ModelQueue(ActorCollection actors, ActorCreatePolicy policy, ViewList viewList)
{
    readonly List<ActorCreateReq> actorCreateRequests = new(128);
    float lastCreateTime, lastDestroyTime;

    /// <param name="urgent">Moves the request to the head. Otherwise an existing request keeps its position.</param>
    public void Request(Actor? actor, bool urgent)
    {
        if (actor is null) return;
        if (urgent)
        {
            Cancel(actor);
            actorCreateRequests.Insert(0, new ActorCreateReq(actor));
        }
        else if (IndexOf(actor) < 0)
        {
            actorCreateRequests.Add(new ActorCreateReq(actor));
        }
    }

    public int IndexOf(Actor? actor)
    {
        for (var i = 0; i < actorCreateRequests.Count; i++)
        {
            if (actorCreateRequests[i].toCreateActor.GUID == actor?.GUID) return i;
        }
        return -1;
    }

    public void Cancel(Actor? actor)
    {
        if (IndexOf(actor) is >= 0 and var index) actorCreateRequests.RemoveAt(index);
    }

    public void Clear() => actorCreateRequests.Clear();

    public void Destroy(Actor? actor, bool saveHud, bool saveAi)
    {
        Cancel(actor);
        if (actor?.EntityCreater is not { } creater) return;
        creater.BeforeDestroy(saveHud, saveAi);
        creater.Destroy();
        actor.EntityCreater = null;
    }

    public void Update(float now)
    {
        if (actorCreateRequests.Count > 0 && now - lastCreateTime > Config.createActorDT) ServeHead(now);
        if (now - lastDestroyTime > Config.destroyActorDT) DropUnwanted(now);
    }

    /// <summary>Other kinds keep their models until the actor is destroyed, regardless of the policy.</summary>
    static bool IsDroppable(EActorType type) => type is EActorType.Baby or EActorType.Hero or EActorType.LoginActor
        or EActorType.Pet or EActorType.Pet2 or EActorType.Dragon or EActorType.Follower or EActorType.Wing or EActorType.Summon
        or EActorType.Mount;

    /// <summary>A refused request moves to the tail and does not restart the timer.</summary>
    void ServeHead(float now)
    {
        var request = actorCreateRequests[0];
        var actor = request.toCreateActor;
        actorCreateRequests.RemoveAt(0);
        if (!policy.CanCreateEntity(actor))
        {
            if (policy.CanAddOnLinePlayerList(actor)) viewList.Add(actor.GUID);
            actorCreateRequests.Add(request);
            return;
        }
        lastCreateTime = now;
        if (actor.EntityCreater != null) Destroy(actor, saveHud: true, saveAi: true);
        ActorEntityFactory.Instance.CreateEntity(actor);
        var isOtherPlayer = actor.IsOnlinePlayer() && actors.Player is { } player && player != actor;
        if (isOtherPlayer) viewList.Add(actor.GUID);
    }

    /// <summary>The policy refuses a dropped model until its owner or the settings allow it again.</summary>
    void DropUnwanted(float now)
    {
        lastDestroyTime = now;
        // By index: a model can take its wings or mount out of the list.
        for (var i = 0; i < actors.All.Count; i++)
        {
            var actor = actors.All[i];
            if (actor.IsEntityCreated && IsDroppable(actor.ActData.ActorType) && policy.CanAutoDestroyEntity(actor))
            {
                Destroy(actor, saveHud: false, saveAi: false);
                // A dragon attacks whenever its model appears, so only its next skill may bring it back.
                if (actor.ActData.ActorType != EActorType.Dragon) Request(actor, urgent: false);
            }
        }
    }
}
