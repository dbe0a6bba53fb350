using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using static Vorn.Core.AISharedData;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>
/// One state of an AI machine. It also holds the rules of the player's battle: which goal is waiting, who the target is, which
/// skill comes next and how to get within its reach. The rules keep all their data on the blackboard.
/// </summary>
public class BaseAIState
{
    const int NoSkill = -1;

    protected EAIState currentState;

    /// <summary>Never null after <see cref="Init"/>, like <see cref="player"/>.</summary>
    protected AISharedData aiSharedData = null!;

    /// <summary>The actor that the state drives, whatever its kind.</summary>
    protected Actor player = null!;

    public EAIState CurrentState => currentState;

    static BattleTargetManager Targets => BattleTargetManager.Instance;

    public virtual void Init(AISharedData sharedData)
    {
        aiSharedData = sharedData;
        player = sharedData.player;
    }

    public virtual void UpdateBelongActor(Actor? actor) { }

    public virtual bool StartState() => true;

    public virtual void EndState() { }

    /// <summary>Returns the next state's <see cref="EAIState"/>. Every state that a machine steps must override this.</summary>
    public virtual int JudgeCondition() => -1;

    public virtual void DoInState() { }

    public virtual void Enable() { }

    public virtual void Disable() { }

    public virtual void Reset() { }

    // Modes and goals.

    public bool IsInFullAIState() => aiSharedData is { curAttackType: EAttackType.AIFight };

    public bool IsStartFromManual() =>
        aiSharedData is { curAttackType: EAttackType.ManualAtk_Step1 or EAttackType.ManualAtk_Step2 or EAttackType.ManualSkill };

    public bool IsInWildScene() => LevelManager.Instance.IsOutdoor;

    /// <summary>Returns whether the basic attack may continue by itself after a button press.</summary>
    public bool CanContinue() => !LevelManager.Instance.IsQuizMap;

    public bool HasNavMission() => IsSet(aiSharedData.navTaskPos) || IsSet(aiSharedData.pickPos) || IsSet(aiSharedData.patrolPos);

    /// <summary>Also gives up a drop that the player has left too far behind.</summary>
    public bool HasPickMission()
    {
        if (Vector3.Distance(player.Pos, aiSharedData.pickPos) > Config.playerAutoFindTargetDis) aiSharedData.pickPos = default;
        return IsSet(aiSharedData.pickPos) || FindPicker() != null;
    }

    /// <summary>Returns the next state if there is nothing to attack.</summary>
    public int JudgeBaseState()
    {
        if (!IsInWildScene() && HasNavMission()) return (int)EAIState.Move;
        return (int)(IsInFullAIState() && PatrolTable.CheckCanPatrol() ? EAIState.Partrol : EAIState.Idle);
    }

    // The target.

    /// <summary>Also forgets a target that is gone, dead, or forbidden by the attack policy.</summary>
    public Actor? GetTargetFromTargetID()
    {
        var id = aiSharedData.targetID;
        if (id == 0) return null;
        var isAllowed = !player.IsUnderPlayControl || Targets.IsActorIDAvalableUnderPolicy(id);
        if (isAllowed && ActorManager.Instance.GetActorByUID(id) is { IsDead: false } target) return target;
        aiSharedData.targetID = 0;
        return null;
    }

    public void UpdateTarget()
    {
        if (!IsInFullAIState()) aiSharedData.targetID = Targets.GetManualTarget?.GUID ?? 0;
        else if (TooFar(GetTargetFromTargetID())) GetPlayerTarget(canAutoChange: true);
    }

    /// <summary>Gets a target from the target manager. The kept target stays if the manager offers none.</summary>
    /// <param name="canAutoChange">An unsuitable offer is replaced by a newly locked target.</param>
    public Actor? GetPlayerTarget(bool canAutoChange)
    {
        var candidate = IsStartFromManual() ? Targets.GetManualTarget
            : IsInFullAIState() ? FindBattleTarget(canAutoChange)
            : null;
        if (candidate != null) aiSharedData.targetID = candidate.GUID;
        return candidate;
    }

    /// <summary>
    /// Returns whether the actor is unsuitable as a target: gone, dead, too far away or forbidden by the policy.
    /// </summary>
    public bool IstargetCanBeChange(uint id) => !Targets.IsActorIDAvalableUnderPolicy(id)
        || ActorManager.Instance.GetActorByUID(id) is not { IsDead: false } target || TooFar(target);

    public bool TooFar(Actor? act) => act == null
        || (ActorManager.Instance.Player is { } own && Vector3.Distance(own.Pos, act.Pos) > Config.playerAutoFindTargetDis);

    // The skill.

    /// <summary>Returns the chosen skill, choosing one if necessary. Only one skill is tried in each call.</summary>
    public SkillSumEContCS? FindNextSkillToUse()
    {
        if (aiSharedData.toUseSkill is { } chosen) return chosen;
        var id = TakeNextSkillID();
        return id < 0 ? null : aiSharedData.toUseSkill = CanUseSkillByGroupID(id, GetTargetFromTargetID());
    }

    /// <summary>Returns the first skill of the priority list whose cooldown is over, or -1.</summary>
    public int FindCanUsedSkillID()
    {
        foreach (var id in SkillsOnPlayerManager.Instance.AiCanUsedSkillsUnlocked)
        {
            if (id is not (0 or NoSkill) && aiSharedData.skillCost?.IsCDEnougth(id) == true) return id;
        }
        return NoSkill;
    }

    /// <summary>The basic attack is the last entry of the priority list; -1 if the list is empty.</summary>
    public int FindNormalAttackID() => SkillsOnPlayerManager.Instance.AiCanUsedSkillsUnlocked is [.., var id] ? id : NoSkill;

    /// <summary>Returns the skill's row and records its reach, unless the skill needs a target and there is none.</summary>
    public SkillSumEContCS? CanUseSkillByGroupID(int groupID, Actor? battleTarget)
    {
        if (ActorManager.Instance.Player is not { } own) return null;
        player = own;
        if (SkillTable.GetSkillSumByID(groupID) is not { } skill) return null;
        own.SkillTarget = aiSharedData.targetID;
        if (battleTarget == null && SkillTargeting.NeedsTarget(skill.needTarget)) return null;
        aiSharedData.battleNeedtarget = skill.needTarget;
        aiSharedData.skillCastDist = skill.castDist;
        return skill;
    }

    public void SkillCasted() => aiSharedData.toUseSkill = null;

    // Distances.

    /// <summary>Derives the bounds of the distance bands from the chosen skill and the target's size.</summary>
    public void SetDis()
    {
        var (cast, radius) = (aiSharedData.skillCastDist, GetTargetFromTargetID()?.ActData.Radius ?? 0);
        aiSharedData.attackMaxDis = radius + cast;
        aiSharedData.rushEndDis = radius + (cast * Config.RushDisParm);
        aiSharedData.rushMaxDis = radius + Config.RushStartDis;
    }

    public EDisType GetDisType()
    {
        if (SkillTargeting.IsSelf(aiSharedData.battleNeedtarget)) return EDisType.AttackDis;
        var needsTarget = SkillTargeting.NeedsTarget(aiSharedData.battleNeedtarget);
        if (GetTargetFromTargetID() is not { } target) return needsTarget ? EDisType.None : EDisType.AttackDis;
        if (aiSharedData.skillCastDist <= 0) return EDisType.AttackDis;
        var isSheltered = needsTarget && target.IsOnlinePlayer()
            && DupDataManager.Instance.CheckIfIsInRange(target);
        return isSheltered ? EDisType.None : CaculateDisType(Vector3.Distance(player.Pos, target.Pos), target);
    }

    /// <param name="target">Ignored: <see cref="SetDis"/> has already added its radius to the bounds.</param>
    public EDisType CaculateDisType(float dis, Actor target) // sic
    {
        if (dis == 0 || dis <= aiSharedData.rushEndDis) return EDisType.AttackDis;
        if (dis <= aiSharedData.attackMaxDis) return currentState == EAIState.Rush ? EDisType.RushDis : EDisType.AttackDis;
        var canRush = dis <= aiSharedData.rushMaxDis && aiSharedData.skillCost?.CanUseRushSkill() == true;
        return canRush ? EDisType.RushDis : EDisType.MoveDis;
    }

    // What the actor's current motion allows.

    public bool CanChangeToMoveState() => player.ActStateControl?.IsInOrCanEnter(MoveState) ?? false;

    public bool CanChangeToSkillState() => player.ActStateControl?.IsInOrCanEnter(SkillState) ?? false;

    public bool CanChangeToRushState() => player.ActStateControl?.IsInOrCanEnter(MoveState, groupIndex: 1) ?? false;

    // Drops.

    public Actor? FindPicker() => IsInFullAIState() ? PlayerFindNearestItemToPick() : null;

    /// <summary>
    /// Leaves the drops to a pet that picks them up, except in a quick-pick map. There, nothing is found once the list has been
    /// sent, so that a refusal can't keep the player from fighting.
    /// </summary>
    public Actor? PlayerFindNearestItemToPick()
    {
        var hasWork = LevelManager.Instance.isInQuickPickMap
            ? PickItemListControl.Instance.HasUnsentList
            : !player.HasAutoPickPet();
        return hasWork ? FindNearestItemToPick() : null;
    }

    /// <inheritdoc cref="DropFinder.Near"/>
    public Actor? FindNearestItemToPick() => DropFinder.Near(player.Pos);

    public List<Actor>? FindPickerList() => IsInFullAIState() ? FindItemsToPick() : null;

    /// <inheritdoc cref="DropFinder.All"/>
    public List<Actor>? FindItemsToPick() => DropFinder.All();

    private protected static bool IsSet(Vector3 goal) => !goal.Near(Vector3.Zero);

    Actor? FindBattleTarget(bool canAutoChange)
    {
        var shown = Targets.GetTargetBySort();
        if (!canAutoChange || !IstargetCanBeChange(shown?.GUID ?? 0)) return shown;
        Targets.SetLocketTarget();
        return Targets.LockedTarget;
    }

    /// <summary>Returns the skill that the attack mode calls for, or -1, and advances a manual attack to its next mode.</summary>
    int TakeNextSkillID()
    {
        var data = aiSharedData;
        switch (data.curAttackType)
        {
            case EAttackType.AIFight:
                return FindCanUsedSkillID();
            case EAttackType.ManualAtk_Step1 when FindCanUsedSkillID() is var ready and not NoSkill:
                data.curAttackType = data.isAIActive ? EAttackType.AIFight : EAttackType.ManualAtk_Step2;
                return ready;
            case EAttackType.ManualAtk_Step2 when CanContinue() && !data.isAIActive:
                return FindNormalAttackID();
            case EAttackType.ManualAtk_Step2:
                data.curAttackType = CanContinue() ? EAttackType.AIFight : EAttackType.None;
                return NoSkill;
            case EAttackType.ManualSkill when data.pressSkillID is var pressed and not 0:
                data.pressSkillID = 0;
                data.curAttackType = EAttackType.ManualAtk_Step2;
                return pressed;
            default:
                return NoSkill;
        }
    }
}
