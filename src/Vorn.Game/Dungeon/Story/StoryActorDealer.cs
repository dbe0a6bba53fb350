using CusProtobuf;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Creates the actor of a story node, dresses it once its model is ready, and moves it with the node.</summary>
public sealed class StoryActorDealer : BaseStoryDealer
{
    const int MaxGroupIndex = 99;

    readonly StoryActorProps props = new();
    readonly StorySeat seat = new();
    readonly BusHandlers busHandlers;
    StoryCreateActorNode node = null!;

    /// <summary>Null while the node is inactive.</summary>
    Actor? actor;

    ActorOverHeadComp? actorOverHeadComp;
    WeddingEle? storyActorInfo;
    int storyID;

    /// <summary>Since the node became active: the model was dressed, and the wedding record was applied.</summary>
    bool isEntityCreate, isSetInfo;

    bool hasModelFailed;

    public StoryActorDealer() => busHandlers = new BusHandlers
    {
        Messages =
        [
            (ENotificationInfo.StoryOverHeadHead, OnStoryOverHeadHeadChange),
            (ENotificationInfo.DupPropCount, OnDupPropCountUpdate),
        ],
    };

    static StoryManager Stories => StoryManager.Instance;

    public void DealCreateActorNodeEnable(StoryCreateActorNode node, bool isEnable)
    {
        this.node = node;
        isSetInfo = false;
        isEntityCreate = false;
        hasModelFailed = false;

        if (!isEnable)
        {
            OnDestroy();
            return;
        }
        actor = ActorManager.Instance.CreateStroyActor(node.actorID);
        if (Stories.StoryActorInfo is { } couple)
        {
            storyActorInfo = couple;
            updateStoryActorInfo();
        }
        busHandlers.Register();
    }

    /// <summary>Called in the late pass, after the story's animation has moved the node.</summary>
    public void Update()
    {
        if (actor is { IsDestroy: true }) Recreate();
        if (!isEntityCreate && actor is { IsEntityCreated: true }) OnActorCreated(actor);
        else if (!hasModelFailed && actor is { EntityCreater.HasFailed: true }) OnModelFailed();
        // A listener of the step above may have stopped the story.
        if (actor == null) return;
        actor.Pos = node.Transform.Position;
        actor.Rotation = node.Transform.Rotation;
        props.Update();
        seat.Update(actor, slot: node.actorID);
        actorOverHeadComp?.OnStroyLateProcess(storyID, node.actorID);
        if (Stories.StoryActorInfo != null) Stories.ChangeActorShowState(false);
    }

    public override void OnDestroy()
    {
        // A node is disabled first and destroyed later. By then another story may have hidden the roles and taken the seats.
        if (actor == null) return;
        RemoveActor(actor);
        Stories.OnActorLeft(node.Transform);
    }

    public void OnStoryOverHeadHeadChange(int messageID, object? content)
    {
        storyActorInfo = content as WeddingEle;
        Stories.ChangeActorShowState(false);
        updateStoryActorInfo();
    }

    public void OnDupPropCountUpdate(int messageID, object? content)
    {
        if (actor == null || content is not List<PPlayCount> counters) return;
        WeddingDialog.OnStoryDialogUpdate(counters, storyActorInfo, node.actorID, actor.Bubble);
    }

    static void DestroyActor(Actor ended)
    {
        if (ended.InnerGO.Exists() && ended.InnerGO.Get<ActorStateControl>() is { } control)
        {
            control.EndState();
            // At once: the pooled model may go to the next story's actor within this frame.
            control.DestroyNow();
            ended.ActStateControl = null;
        }
        ActorManager.Instance.DestroyActor(ended);
    }

    /// <summary>A reconnect has removed all actors, and the server knows nothing of this one.</summary>
    void Recreate()
    {
        RemoveActor(actor!);
        DealCreateActorNodeEnable(node, isEnable: true);
    }

    void RemoveActor(Actor ended)
    {
        actor = null;
        isEntityCreate = false;
        busHandlers.Remove();
        OnDestroyActorOverHeadComp();
        props.Destroy();
        seat.Clear();
        DestroyActor(ended);
    }

    void OnActorCreated(Actor created)
    {
        isEntityCreate = true;
        // The model is ready, so it must be at the node before the effect is started there.
        created.Pos = node.Transform.Position;
        created.Rotation = node.Transform.Rotation;
        PlayAni(node.actorState, node.motionID);
        props.Show(created, node);
        StoryManager.EndWaitForModel();
    }

    void OnModelFailed()
    {
        hasModelFailed = true;
        StoryManager.EndWaitForModel();
    }

    void PlayAni(int stateIndex, int motionID)
    {
        if (!isEntityCreate || stateIndex != (int)ECharactorStateECont.StoryState) return;
        var (index, id) = motionID <= MaxGroupIndex ? (motionID, 0) : (0, motionID);
        actor?.EnqueueCommand(new StoryMotionCommand(0) { groupIndex = index, groupID = id });
    }

    void updateStoryActorInfo()
    {
        if (isSetInfo) return;
        isSetInfo = true;
        if (storyActorInfo is { } couple)
        {
            storyID = Stories.StroyID;
            if (WeddingPartner.InSlot(couple, node.actorID) is { } partner) CastPartner(partner);
        }
        showActorHeadComp(node.showUI);
    }

    /// <summary>Replaces the actor by one of the partner's career. The replaced actor stays until the map is left.</summary>
    void CastPartner(WeddingPartner partner)
    {
        foreach (var id in StoryTable.GetStoryActionList(storyID))
        {
            if (StoryActionTable.GetStoryConfigByID(id) is not { } row || row.career != partner.Career) continue;
            actor = ActorManager.Instance.CreateStroyActor((int)row.entityId);
            actor.ActData.NickName = partner.Nick;
            actor.ActData.honorID = ConstTable.InitWeddingHonor(partner.Career);
            PlayAni(node.actorState, (int)(node.actorID == 0 ? row.main : row.second));
            if (ActorManager.Instance.Player?.ActData.PlayerID == partner.PlayerId) actor.IsInMarryStory = true;
        }
    }

    void showActorHeadComp(int showUI)
    {
        OnDestroyActorOverHeadComp();
        if (showUI != 1 || actor == null) return;
        if (StoryEntityTable.GetEntityHeightByID(node.actorID) is not 0 and var height) actor.ActData.Height = height;
        actorOverHeadComp = new ActorOverHeadComp();
        actorOverHeadComp.Show(actor);
    }

    void OnDestroyActorOverHeadComp()
    {
        actorOverHeadComp?.OnDestroy();
        actorOverHeadComp = null;
    }
}
