using System.Numerics;
using Vorn.Engine;
using static Vorn.Core.AISharedData;

namespace Vorn.Core;

/// <summary>
/// The state machine behind the automatic battle and the skill buttons. It has no current state, and so does nothing, until the
/// first switch, press or pick request.
/// </summary>
public sealed class PlayerAIMachine
{
    /// <summary>Indexed by <see cref="EAIState"/>.</summary>
    readonly BaseAIState[] allStates =
    [
        new PlayerAIIdleState(), new PlayerAIMoveState(), new PlayerAISkillState(),
        new PlayerAIRushState(), new PlayerAIPickState(), new PlayerAIPartrolState(),
    ];

    BaseAIState? curState;

    /// <summary>Never null after <see cref="Init"/>.</summary>
    AISharedData sharedData = null!;

    public EAIState CurrentState => curState?.CurrentState ?? EAIState.Max;

    public uint SkillTarget => sharedData.targetID;

    static BattleTargetManager Targets => BattleTargetManager.Instance;

    PlayerAISkillState Attack => (PlayerAISkillState)allStates[(int)EAIState.Attack];

    public void Init(Actor player)
    {
        sharedData = new AISharedData(player);
        foreach (var state in allStates) state.Init(sharedData);
    }

    /// <param name="isAIActive">The automatic battle is on and not paused.</param>
    /// <param name="isBeInterrupt">The user has just steered the player, or a travel is running.</param>
    public void Update(bool isAIActive, bool isBeInterrupt)
    {
        if (!Attack.IsStartFromManual()) sharedData.curAttackType = isAIActive ? EAttackType.AIFight : EAttackType.None;
        else if (isBeInterrupt) return;
        else if (isAIActive && sharedData.targetID == 0) sharedData.curAttackType = EAttackType.AIFight;

        if (Attack.IsInFullAIState() && !isBeInterrupt) sharedData.navTaskPos = JumpPointManager.Instance.GetToDoPos();
        if (curState == null) return;
        var next = (EAIState)curState.JudgeCondition();
        if (next != CurrentState) ChangeState(next);
        curState.DoInState();
    }

    /// <summary>Starts the state, even if it is current already. It becomes current whatever its start returns.</summary>
    public bool ChangeState(EAIState state)
    {
        if (!IsStateTheSame(state)) curState?.EndState();
        curState = allStates[(int)state];
        return curState.StartState();
    }

    public bool IsStateTheSame(EAIState state) => curState?.CurrentState == state;

    public void SetAIActive(bool active)
    {
        sharedData.isAIActive = active;
        sharedData.curAttackType = active ? EAttackType.AIFight : EAttackType.None;
        sharedData.navTaskPos = active ? JumpPointManager.Instance.GetToDoPos() : Vector3.Zero;
        ChangeState(EAIState.Idle);
    }

    /// <param name="pressIndex">A skill id, or 0 for the attack button.</param>
    /// <returns>Whether the press was accepted.</returns>
    public bool OnPressSkillButton(int pressIndex)
    {
        FindATargetIfHasNoManualTarget();
        if (pressIndex == 0)
        {
            sharedData.curAttackType = EAttackType.ManualAtk_Step1;
        }
        else if (sharedData.skillCost?.IsCDEnougth(pressIndex) != true)
        {
            return false;
        }
        else
        {
            sharedData.pressSkillID = pressIndex;
            sharedData.curAttackType = EAttackType.ManualSkill;
        }
        return ChangeState(EAIState.Attack);
    }

    public void ClearTargetIfUnderManualState()
    {
        if (!Attack.IsStartFromManual()) return;
        sharedData.curAttackType = EAttackType.None;
        SelectByHand(null);
    }

    public void TryChangeToPickState()
    {
        var isFetching = IsStateTheSame(EAIState.Move) && !sharedData.pickPos.Near(Vector3.Zero);
        if (!isFetching && !IsStateTheSame(EAIState.Pick)) ChangeState(EAIState.Pick);
    }

    public void AiTriggerSkill(int groupIndex, int skillIndex) => Attack.UseSkill(groupIndex, skillIndex);

    public Actor? GetTargetFromTargetID() => curState?.GetTargetFromTargetID();

    public void UpdateAcotr(Actor actor) // sic
    {
        foreach (var state in allStates) state.UpdateBelongActor(actor);
    }

    public void Reset()
    {
        foreach (var state in allStates) state.Reset();
        ResetShareData();
    }

    /// <summary>Like <see cref="Reset"/>, but keeps the target.</summary>
    public void OnBeforeManualSkill()
    {
        foreach (var state in allStates) state.Reset();
        sharedData.OnResetBeforeManualUseSkill();
    }

    public void Enable()
    {
        foreach (var state in allStates) state.Enable();
    }

    public void Disable()
    {
        foreach (var state in allStates) state.Disable();
        ResetShareData();
    }

    public void ResetShareData() => sharedData.Reset();

    public void SetTargetID(uint targetID) => sharedData.targetID = targetID;

    public void AddWayPoint(Vector3 pos) => sharedData.navTaskPos = pos;

    public void setPartrolPoint(Vector3 pos) => sharedData.patrolPos = pos;

    public void SetAISkillArray(List<int>? skillIDs) => sharedData.allSkillIDsOnActor = skillIDs;

    public void SetSkillCost(SkillCost skillCost) => sharedData.skillCost = skillCost;

    public void SetSkillCallback(BaseDelegate<int, int> callback) => sharedData.useSkillCallback = callback;

    public void SetMoveCallback(BaseDelegate<Vector3, Vector3> callback) => sharedData.moveCallback = callback;

    public void SetRushCallback(BaseDelegate<Vector3, Vector3> callback) => sharedData.rushCallback = callback;

    /// <summary>Presses the skill's group without a decision, whichever state is current.</summary>
    internal void PressSkill(int id) => Attack.TryPress(id);

    void FindATargetIfHasNoManualTarget()
    {
        // The user may have selected a friend, who must not keep the attack from an enemy.
        if (!Attack.IstargetCanBeChange(Targets.GetManualTarget?.GUID ?? 0)) return;
        SelectByHand(null);
        Targets.SetLocketTarget();
        SelectByHand(Targets.LockedTarget);
    }

    void SelectByHand(Actor? target)
    {
        Targets.HandSelectLockedTarget(target);
        sharedData.targetID = target?.GUID ?? 0;
    }
}
