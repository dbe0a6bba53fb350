/*
 * Reports the automatic battle as off and carries out no command it is given, so the order of
 * calls to the methods here does not matter; its own state is three numbers that start at 0 and
 * change only when set from outside.
 */
using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: the local player's automatic battle.</summary>
public sealed class PlayerAIAgent : AIAgent
{
    public PlayerAIAgent(Actor actor) { }

    public void AiTriggerSkill(int groupIndex, int skillIndex) { }

    public bool IsAIActive => false;

    public bool IsAIButtonActive => false;

    public long autoFightExpSum { get; set; }

    public long autoFightAddExpRecevieNum { get; set; } // sic

    public long addExpRate { get; set; }

    /// <summary>
    /// The delegate is not kept, so no skill is started through it.
    /// </summary>
    public void SetSkillCallback(BaseDelegate<int, int> callback) { }

    public void SetMoveCallback(BaseDelegate<Vector3, Vector3> callback) { }

    public void SetRushCallback(BaseDelegate<Vector3, Vector3> callback) { }

    public void ChangeAIState(bool state, bool force) { }

    public void SetSkillID(int id, long canUseSkillTimeStamp) { }

    public void SetTargetID(uint targetID) { }

    public void Interrupt() { }

    /// <summary>
    /// Refuses every index, whatever was set before.
    /// </summary>
    public bool TryManualUseSkill(int index) => false;

    public void TryUseRushSkill() { }

    public void AddWayPoint(Vector3 pos) { }
}
