/*
 * Gives an actor its presence in the scene by picking the creater for its kind and starting it.
 * CreateEntity keeps the creater on the actor, so a later call reuses it and chooses again only
 * while that field is null. For online players the choice also depends on the state of their morph
 * and costume tasks, which the predicates read. A pending morph is tested before a pending
 * costume, so it wins when both are set.
 */
using static Vorn.Core.TransformTask.ETransTaskState;

namespace Vorn.Core;

/// <summary>Chooses the creater for an actor's kind and starts it.</summary>
public sealed class ActorEntityFactory
{
    public static ActorEntityFactory Instance => Shared.Of<ActorEntityFactory>();

    public void CreateEntity(Actor actor)
    {
        // Until the server's data is there, nothing is chosen or started, so the actor's kind is
        // not read too early.
        if (!actor.HasServerCreateActorData) return;
        (actor.EntityCreater ??= CreaterFor(actor))?.CreateActorToScene();
    }

    /// <summary>A morph that is loading or finished counts too when its model has to be built again.</summary>
    public bool IsTransformTask(Actor? actor) =>
        actor is { transTask.state: TryTrans } or { transTask.state: Loading or TransFinish, EntityCreater: null };

    /// <summary>
    /// Only a pending request counts: at Loading or TransFinish this is false, as it is for a null
    /// actor or task.
    /// </summary>
    public bool IsTransformCorssDess(Actor? actor) => actor is { trankCrossDess.state: TryCrossDress }; // sic

    /// <summary>
    /// The choice of creater does not ask this: without a pending costume, such a player falls
    /// through to OnlinePlayerEntityCreater.
    /// </summary>
    public bool IsTransformBackTask(Actor? actor) => actor is { transTask.state: TryTransBack };

    public bool IsTransformBackCorssDess(Actor? actor) => actor is { trankCrossDess.state: TryCrossDressBack }; // sic

    /// <summary>Heroes and summons get no model.</summary>
    ActorEntityCreater? CreaterFor(Actor actor) => actor.ActData.ActorType switch
    {
        EActorType.OnLinePlayer when IsTransformTask(actor) => new OnlineTransformEntityCreater(actor),
        EActorType.OnLinePlayer when IsTransformCorssDess(actor) => new OnlineCrossDressEntityCreater(actor),
        EActorType.OnLinePlayer => new OnlinePlayerEntityCreater(actor),
        EActorType.Monster => new MonsterEntityCreater(actor),
        EActorType.Story => new StoryEntityCreater(actor),
        EActorType.Npc => new NPCEntityCreater(actor),
        EActorType.Item => new ItemEntityCreater(actor),
        EActorType.Follower => new FollowerEntityCreater(actor),
        EActorType.Pet => new PetEntityCreater(actor),
        EActorType.LoginActor => new LoginEntityCreater(actor),
        EActorType.Mount => new MountEntityCreater(actor),
        EActorType.Wing => new WingEntityCreater(actor),
        EActorType.Snare => new SnareEntityCreater(actor),
        EActorType.Collection => new CollectionEntityCreater(actor),
        EActorType.CountDown => new CountDownEntityCreater(actor),
        EActorType.Escort => new EscortEntityCreater(actor),
        EActorType.Baby => new BabyEntityCreater(actor),
        EActorType.Stone => new StoneEntityCreater(actor),
        EActorType.SceneAI => new SceneAIEntityCreater(actor),
        EActorType.Dragon => new DragonEntityCreater(actor),
        EActorType.Pet2 => new Pet2EntityCreater(actor),
        _ => null,
    };
}
