/*
 * Drives an NPC through a state machine whose blackboard holds the player to follow and the
 * current move record. On each update the story state may first queue a greeting, then the machine
 * steps the idle, fidget or move state. A click only sets a flag, which the story state reads on a
 * later update. A new move record changes the destination by which the idle and move states judge
 * distance.
 */
using System.Globalization;

namespace Vorn.Core;

/// <summary>Lets an NPC fidget, greet the local player, and follow that player or walk to a point on the map's orders.</summary>
public sealed class NPCAIAgent : AIAgent
{
    readonly NPCAIMachine npcAIMachine = new();

    public NPCAIAgent(Actor actor)
    {
        npcAIMachine.Init(actor);
        SetActive(true);
    }

    public override void OnProcess()
    {
        // Must run before the step: the idle state skips its fidget when it finds a greeting
        // queued.
        npcAIMachine.OnProcess();
        npcAIMachine.Update();
    }

    public void OnClick() => npcAIMachine.OnClick();

    /// <inheritdoc cref="NPCAIMachine.ChangeNpcMove"/>
    public void ChangeNpcMove(NPCMoveVO move) => npcAIMachine.ChangeNpcMove(move);

    public void SetActive(bool active) => npcAIMachine.SetActive(active);
}

/// <summary>Steps even while inactive. The blackboard's owner is the local player.</summary>
public sealed class NPCAIMachine : BaseAIMachine
{
    /// <summary>For an NPC without a row in the follow table.</summary>
    const float DefaultIdleRange = 5, DefaultFollowRange = 15, DefaultAttackTime = 1.5f;

    readonly NPCAIStoryState story = new();

    public override void SetData()
    {
        var type = sharedData.player.TypeID;
        sharedData.belongActor = ActorManager.Instance.Player;
        sharedData.npcMoveVo = DupDataManager.Instance.GetNPCMoveVo(type);
        var row = (int)NPCTable.GetNpcEContUIntByID(type, "followId");
        // A follow range of 0 counts as having no row, so that row's idle range and angle are
        // ignored too.
        if (row != 0 && NPCFollowTable.GetNpcFollowEContFloatByID(row, "followrange") is not 0 and var followRange)
        {
            sharedData.SetFollowRanges(NPCFollowTable.GetNpcFollowEContFloatByID(row, "idlerange"), followRange);
            sharedData.moveAngle = ReadFollowAngle(row);
        }
        else
        {
            sharedData.SetFollowRanges(DefaultIdleRange, DefaultFollowRange);
            sharedData.attackTime = DefaultAttackTime;
        }
    }

    public override void InitState() => SetStates(new NPCAIIdleState(), story, new NPCAIFunState(), new NPCAIMoveState());

    public override void Update() => Step();

    public override void UpdateData()
    {
        sharedData.belongActor = ActorManager.Instance.Player;
        // Without a player the NPC keeps its last speeds; otherwise it copies the leader's to keep
        // pace.
        if (sharedData.belongActor?.ActData is not { } leader) return;
        var npc = sharedData.player.ActData;
        npc.MoveSpeed = leader.MoveSpeed;
        npc.AttackSpeed = leader.AttackSpeed;
    }

    public void OnClick() => story.OnClick();

    public void OnProcess() => story.OnProcess();

    /// <summary>Ignores a record that is meant for another NPC.</summary>
    public void ChangeNpcMove(NPCMoveVO move)
    {
        // An accepted record has the same npcBornId as the one it replaces, so later checks still
        // match this NPC.
        if (move.npcBornId == sharedData.npcMoveVo.npcBornId) sharedData.npcMoveVo = move;
    }

    static int ReadFollowAngle(int row)
    {
        var text = NPCFollowTable.GetNpcFollowEContStringByID(row, "followangle");
        // Only whole numbers parse: "45" gives 45, while "45.5" or an empty text logs a warning
        // and gives 0.
        if (int.TryParse(text, CultureInfo.InvariantCulture, out var angle)) return angle;
        CustomDebug.LogWarning($"The follow angle '{text}' in row {row} of the NPC follow table is not an integer.");
        return 0;
    }
}
