using System.Numerics;

namespace Vorn.Core;

public sealed class NPCAIIdleState : FollowIdleState
{
    /// <summary>Seconds of idling before each fidget.</summary>
    const float moveGap = 10;

    float moveTime;

    private protected override Vector3? LeaderPos => NPCAIMoveState.Destination(aiSharedData);

    public override bool StartState()
    {
        moveTime = Now;
        return base.StartState();
    }

    private protected override EAIState JudgeInRange()
    {
        // The queue deals only its newest command, so a fidget would displace a greeting that was queued in this update.
        if (!player.ActKeyFrameQueue.IsEmpty || Now - moveTime < moveGap) return EAIState.Idle;
        if (player.ActStateControl?.currentState != ECharactorStateECont.IdleState) return EAIState.Idle;
        moveTime = Now;
        return EAIState.Fun;
    }
}

public sealed class NPCAIMoveState : FollowMoveState
{
    private protected override Vector3? LeaderPos => Destination(aiSharedData);

    /// <summary>Returns the position of the player or of the point, or the NPC's own if it has nowhere to go.</summary>
    internal static Vector3 Destination(AISharedData data) => data.npcMoveVo switch
    {
        { isFollower: true } => (data.belongActor ?? data.player).Pos,
        { VirtualPointId: not 0 and var point } => DupDataManager.Instance.GetPosByID(point),
        _ => data.player.Pos,
    };

    private protected override Vector3 Side(Vector3 leader) =>
        aiSharedData.npcMoveVo.isFollower && Owner is { } owner ? owner.SideAt(aiSharedData.moveAngle) : base.Side(leader);

    private protected override Vector3? TeleportPos(Vector3 goal, Vector3 leader) => null;
}

/// <summary>Plays the fidget to its end, however far the player goes meanwhile.</summary>
public sealed class NPCAIFunState : BaseAIState
{
    public NPCAIFunState() => currentState = EAIState.Fun;

    public override bool StartState()
    {
        player.EnqueueCommand(FunMotionCommand.InPlace(player));
        return true;
    }

    public override int JudgeCondition() =>
        (int)(player.ActStateControl?.currentState == ECharactorStateECont.FunState ? EAIState.Fun : EAIState.Idle);
}

/// <summary>Greets a player who taps the NPC or comes near. It is never current; the machine runs it before each step.</summary>
public sealed class NPCAIStoryState : BaseAIState
{
    /// <summary>The constant that holds the greeting distance.</summary>
    const int actionDisID = 40002;

    /// <summary>Ids of the entity's story groups; 0 for none.</summary>
    int toPlayIDOnGetClose, toPlayIDOnGetClick;

    float areaDis;
    bool isPlayerClose, toClickDirty;

    public NPCAIStoryState() => currentState = EAIState.Story;

    public override void Init(AISharedData sharedData)
    {
        base.Init(sharedData);
        toPlayIDOnGetClose = (int)NPCTable.GetNpcEContUIntByID(player.TypeID, "close");
        toPlayIDOnGetClick = (int)NPCTable.GetNpcEContUIntByID(player.TypeID, "click");
        areaDis = toPlayIDOnGetClose == 0 ? 0 : ConstText.Float(actionDisID) ?? 0;
    }

    public override int JudgeCondition() => (int)EAIState.Idle;

    public void OnClick() => toClickDirty = true;

    public void OnProcess()
    {
        if (toClickDirty && toPlayIDOnGetClick != 0)
        {
            toClickDirty = false;
            Play(toPlayIDOnGetClick);
        }
        else if (areaDis > 0 && ActorManager.Instance.Player is { } visitor)
        {
            var wasClose = isPlayerClose;
            isPlayerClose = Vector3.Distance(visitor.Pos, player.Pos) < areaDis;
            if (isPlayerClose && !wasClose) Play(toPlayIDOnGetClose);
        }
    }

    void Play(int storyID) => player.EnqueueCommand(new StoryMotionCommand(0) { pos = player.Pos, groupID = storyID });
}
