using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>
/// The blackboard that the states of one machine share. A zero position means "no goal". Distances are in metres.
/// </summary>
public sealed class AISharedData(Actor actor)
{
    /// <summary>Who started the current attack.</summary>
    public enum EAttackType
    {
        None,

        /// <summary>The attack button was pressed, and no skill has been chosen for it yet.</summary>
        ManualAtk_Step1,

        /// <summary>The basic attack continues by itself after a button press.</summary>
        ManualAtk_Step2,

        /// <summary>A skill button was pressed; the skill is in <see cref="pressSkillID"/>.</summary>
        ManualSkill,
        AIFight,
    }

    /// <summary>The actor that the machine drives, whatever its kind.</summary>
    public Actor player = actor;

    // The player's machine.

    public Vector3 navTaskPos, pickPos, patrolPos;

    /// <summary>The actor's skill groups by group index, followed by its skills that have no group.</summary>
    public List<int>? allSkillIDsOnActor;

    /// <summary>The automatic-battle switch, regardless of interruptions.</summary>
    public bool isAIActive;

    public SkillCost? skillCost;

    /// <summary>Stays chosen until it is cast or the blackboard is reset.</summary>
    public SkillSumEContCS? toUseSkill;

    public EAttackType curAttackType;
    public int pressSkillID;

    /// <summary>The chosen skill's <c>needTarget</c> column; see <see cref="SkillTargeting"/>.</summary>
    public uint battleNeedtarget;

    public float skillCastDist;

    /// <summary>A target farther than this is walked to.</summary>
    public float rushMaxDis = Config.RushStartDis;

    /// <summary>A rush or a chase ends within this distance of the target.</summary>
    public float rushEndDis = Config.RushStartDis;

    /// <summary>The chosen skill's reach, measured to the target's centre.</summary>
    public float attackMaxDis = 3;

    /// <summary>Stored only; the states work the band out anew in each decision.</summary>
    public EDisType currentDisType;

    /// <summary>Takes a group index and a motion index, or -1 and the id of a skill that has no group.</summary>
    public BaseDelegate<int, int>? useSkillCallback;

    /// <summary>Takes the start position and the offset to the goal.</summary>
    public BaseDelegate<Vector3, Vector3>? moveCallback, rushCallback;

    // The machines of companions, NPCs and scene characters.

    /// <summary>The owner that the actor follows.</summary>
    public Actor? belongActor;

    /// <summary>The actor stands still within this distance of its owner.</summary>
    public float idleDis;

    /// <summary>The distance from its owner at which the actor's moves aim.</summary>
    public float moveTargetDis;

    public float followDis;

    /// <summary>Seconds between two casts at normal attack speed.</summary>
    public float attackTime;

    public NPCMoveVO npcMoveVo;

    /// <summary>The direction of the actor's spot beside its owner, in degrees.</summary>
    public float moveAngle;

    public ESceneAIState sceneAIState;

    /// <summary>The target's uid; 0 for none.</summary>
    public uint targetID { get; set; }

    public void Reset()
    {
        OnResetBeforeManualUseSkill();
        targetID = 0;
    }

    /// <summary>Drops the chosen skill and all goals, but keeps the target.</summary>
    public void OnResetBeforeManualUseSkill()
    {
        toUseSkill = null;
        currentDisType = EDisType.None;
        navTaskPos = pickPos = patrolPos = Vector3.Zero;
    }

    /// <summary>Moves aim at half the idle distance, so that they end well within it.</summary>
    internal void SetFollowRanges(float idle, float follow)
    {
        idleDis = idle;
        moveTargetDis = idle / 2;
        followDis = follow;
    }
}
