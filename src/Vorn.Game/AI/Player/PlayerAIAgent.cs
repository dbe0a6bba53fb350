using System.Numerics;
using Vorn.Engine;
using Vorn.UI;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>
/// The local player's agent. It holds the automatic-battle switch and the skills' cooldowns, and passes the skill buttons to its
/// machine: manual and automatic casts take the same path.
/// </summary>
public sealed class PlayerAIAgent : AIAgent
{
    /// <summary>The number of skill groups that are read from the model.</summary>
    const int maxTry = 20;

    /// <summary>Seconds after a manual interruption for which the automatic battle pauses, and a manual attack waits.</summary>
    const float pauseTime = 0.1f, actionAfterMove = 0.25f;

    readonly Clock clock = App.Current.Clock;
    readonly PlayerAIMachine playerAIMachine = new();
    readonly SkillCost skillCost = new();
    readonly AutoMount mount;
    readonly BusHandlers busHandlers;

    Actor player;
    float lastBreakTime = float.NegativeInfinity;

    public PlayerAIAgent(Actor actor)
    {
        player = actor;
        mount = new AutoMount(clock);
        playerAIMachine.Init(actor);
        playerAIMachine.SetSkillCost(skillCost);
        busHandlers = new BusHandlers
        {
            Messages = [(ENotificationInfo.UpdateNearBossState, onUpdateNearBossState)],
            Commands =
            [
                (NoticeCommand.PlayerDie, _ => ResetSkill()),
                (NoticeCommand.PlayerRelive, OnRevived),
                (NoticeCommand.RESETAUTOFIGHTEXP, OnResetAutoFightExp),
                (NoticeCommand.SendDestroyWall, onDestroyWall),
            ],
        };
        busHandlers.Register();

        TakeSkillsFromModel();
        if (actor.IsUnderPlayControl) Bus.PostMessage(ENotificationInfo.AutoFightChange, false);
    }

    /// <summary>The automatic-battle switch.</summary>
    public bool IsAIButtonActive { get; private set; }

    /// <summary>The switch is on, and neither the user nor a travel is steering the player.</summary>
    public bool IsAIActive => IsAIButtonActive && clock.Time - lastBreakTime > pauseTime && !Travel.IsJumping;

    public bool IsAIBeInterrupt => clock.Time - lastBreakTime < actionAfterMove || Travel.IsJumping;

    public EAIState CurrentState => playerAIMachine.CurrentState;

    /// <summary>The target's uid; 0 for none.</summary>
    public uint SkillTarget => playerAIMachine.SkillTarget;

    /// <summary>The experience gained while the switch was on.</summary>
    public long autoFightExpSum { get; set; }

    /// <summary>The number of gains in <see cref="autoFightExpSum"/>.</summary>
    public long autoFightAddExpRecevieNum { get; set; } // sic

    /// <summary>The bonus of the latest gain, in percent.</summary>
    public int addExpRate { get; set; }

    static NotificationManager Bus => NotificationManager.Instance;

    static SkillsOnPlayerManager Skills => SkillsOnPlayerManager.Instance;

    static JumpPointManager Travel => JumpPointManager.Instance;

    public override void ResetSkill() => playerAIMachine.Reset();

    public override void UpdateData(Actor actor)
    {
        ResetSkill();
        player = actor;
        playerAIMachine.UpdateAcotr(actor);
        TakeSkillsFromModel();
    }

    public override void OnProcess()
    {
        // The server ignores the moves and casts of a stunned player.
        if (player.IsDead || player.IsUnused || player.ActData.IsDizzy) return;
        mount.Update(player);
        playerAIMachine.Update(IsAIActive, IsAIBeInterrupt);
    }

    public override void OnDestroy() => busHandlers.Remove();

    /// <param name="force">Restarts the machine and notifies the listeners even if the switch doesn't change.</param>
    public void ChangeAIState(bool state, bool force)
    {
        if (state == IsAIButtonActive && !force) return;
        if (state) Travel.Stop();
        else StandDown();
        ResetSkill();
        IsAIButtonActive = state;
        Bus.PostMessage(ENotificationInfo.AutoFightChange, state);
        // A listener may have changed the switch again.
        playerAIMachine.SetAIActive(IsAIButtonActive);
    }

    /// <summary>The user steers the player: ends a manual attack, and pauses the automatic battle.</summary>
    public void Interrupt()
    {
        lastBreakTime = clock.Time;
        ResetSkill();
        playerAIMachine.ClearTargetIfUnderManualState();
    }

    /// <param name="panelIndex">The slot on the skill panel; 0 is the attack button.</param>
    /// <returns>Whether the press was accepted. The skill is cast in a later step, once its target is within reach.</returns>
    public bool TryManualUseSkill(int panelIndex)
    {
        playerAIMachine.OnBeforeManualSkill();
        return SkillInSlot(panelIndex) is { } id && playerAIMachine.OnPressSkillButton(panelIndex == 0 ? 0 : id);
    }

    /// <summary>Casts the career's dash at once, bypassing the machine.</summary>
    public void TryUseRushSkill()
    {
        var id = SkillTable.GetRushGroupIDByEntityID((uint)player.TypeID);
        if (!Skills.SkillsUnlocked.Contains(id))
        {
            CustomDebug.Log($"entityID:{player.TypeID},skillGroupID:{id}不包含闪烁技能");
            return;
        }
        ResetSkill();
        TryUseSkillByGroupID(id);
    }

    /// <inheritdoc cref="PlayerAISkillState.UseSkill"/>
    public void AiTriggerSkill(int groupIndex, int skillIndex) => playerAIMachine.AiTriggerSkill(groupIndex, skillIndex);

    public void SetSkillCallback(BaseDelegate<int, int> callback) => playerAIMachine.SetSkillCallback(callback);

    public void SetMoveCallback(BaseDelegate<Vector3, Vector3> callback) => playerAIMachine.SetMoveCallback(callback);

    public void SetRushCallback(BaseDelegate<Vector3, Vector3> callback) => playerAIMachine.SetRushCallback(callback);

    public void SetTargetID(uint targetID) => playerAIMachine.SetTargetID(targetID);

    public void AddWayPoint(Vector3 pos) => playerAIMachine.AddWayPoint(pos);

    public void ApplyCacheData()
    {
        if (Travel.GetToDoPos() is var goal && !goal.Near(Vector3.Zero)) AddWayPoint(goal);
    }

    public void TryChangeToPickState() => playerAIMachine.TryChangeToPickState();

    /// <param name="canUseSkillTimeStamp">Server time in milliseconds.</param>
    public void SetSkillID(int id, long canUseSkillTimeStamp) => skillCost.SetSkillCDFromSrv(id, canUseSkillTimeStamp);

    /// <returns>Seconds; -1 for a slot without a skill.</returns>
    public float GetRemainCDOnPanel(int index) => SkillInSlot(index) is { } id ? skillCost.GetRemainCD(id) : -1;

    /// <inheritdoc cref="GetRemainCDOnPanel"/>
    public float GetMaxCD(int index) => SkillInSlot(index) is { } id ? skillCost.GetMaxCD(id) : -1;

    public void ClearSkillCD() => skillCost.ClearCD();

    /// <summary>A skill without a motion never enters the skill state, which is what dismounts the player elsewhere.</summary>
    public void CheckActorRiderStateInAnswerDupGroup()
    {
        if (LevelManager.Instance.IsQuizMap) mount.Dismount();
    }

    static void onUpdateNearBossState(int id, object? isNear) => ActorManager.Instance.SetIsNearBoss(isNear is true);

    int? SkillInSlot(int index) =>
        Skills.AllManualSkillIDS is var panel && (uint)index < panel.Length && panel[index] != 0 ? panel[index] : null;

    /// <summary>A morph has other skills than the player's own shape, and a panel of its own.</summary>
    void TakeSkillsFromModel()
    {
        var skillIDs = GetAllSkillIDsOnActor();
        playerAIMachine.SetAISkillArray(skillIDs);
        skillCost.UpdateSkillsID(skillIDs);
        if (!player.IsUnderPlayControl) return;
        // A costume may have no motions for skills; the first extra skill is not an attack.
        if (player.ActStateControl?.GetSkillID(0) is > 0 and var basicAttack) Skills.AllManualSkillIDS[0] = basicAttack;
        ApplyServerCooldowns();
    }

    /// <summary>Returns the model's skill groups in index order and then the extra skills; null if there are none.</summary>
    List<int>? GetAllSkillIDsOnActor()
    {
        List<int> ids = [];
        while (ids.Count < maxTry && player.ActStateControl?.GetSkillID(ids.Count) is > 0 and var id) ids.Add(id);
        foreach (var extra in ActorTable.GetExtIdByEntityID(player.EntityID) ?? [])
        {
            if (!ids.Contains(extra)) ids.Add(extra);
        }
        return ids.Count > 0 ? ids : null;
    }

    void ApplyServerCooldowns()
    {
        foreach (var cooldown in Skills.GetCDFromSrv() ?? []) SetSkillID(cooldown.skillID, cooldown.cdTime);
    }

    void StandDown()
    {
        if (player.ActStateControl is not { currentState: MoveState or IdleState } control) return;
        control.ReportEndOfWalk();
        player.EnqueueCommand(new StopMotionCommand(0) { faceDir = player.ToFaceDir, idlePos = player.Pos });
    }

    /// <summary>Casts nothing if the skill would first have to be brought within reach of a monster.</summary>
    void TryUseSkillByGroupID(int id)
    {
        if (!skillCost.IsCDEnougth(id) || SkillTable.GetSkillSumByID(id) is not { } skill) return;
        var target = BattleTargetManager.Instance.GetTarget();
        if (target != null) player.SkillTarget = target.GUID;
        if (skill.needTarget is not (SkillTargeting.Optional or SkillTargeting.Required)) return;
        if (target == null && skill.needTarget == SkillTargeting.Required)
        {
            WarningTextManager.Instance.Show(PlayerAISkillState.NoTargetText);
        }
        else if (skill.castDist <= 0 || target?.ActData.ActorType != EActorType.Monster)
        {
            playerAIMachine.PressSkill(id);
        }
    }

    /// <summary>The switch may have been used while the player was dead.</summary>
    void OnRevived(string command)
    {
        ResetSkill();
        if (player.IsUnderPlayControl) Skills.ApplyCacheAIState();
    }

    void OnResetAutoFightExp(string command)
    {
        autoFightExpSum = 0;
        autoFightAddExpRecevieNum = 0;
    }

    /// <summary>Nudges the player, so that the machine drops a route that ended at the wall and plans a new one.</summary>
    void onDestroyWall(string command)
    {
        if (playerAIMachine.GetTargetFromTargetID() is not { Pos: var target }) return;
        PlayerIToAController.Instance.MoveJoystrick(new Vector2(target.X, target.Y));
    }
}
