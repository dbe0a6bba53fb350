using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Vorn.Engine;
using Vorn.UI;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>
/// Turns motion commands into the states of one model, and decides what follows when a state ends. The component is pooled with
/// the skeleton's object, so it serves several actors in turn; while it serves none, it refuses every command.
/// </summary>
public class ActorStateControl : Component
{
    const int SafeAreaWarningText = 7034;

    readonly IdleChecks idleChecks = new();
    readonly StateMachine states;
    readonly GroupLookup groups;
    ModelDrivers? drivers;
    Actor? actor;

    public ActorStateControl()
    {
        states = new StateMachine(idleChecks.stateWatcher);
        groups = new GroupLookup(states);
    }

    public ECharactorStateECont currentState => states.State;

    /// <summary>The current state would give way to Idle.</summary>
    public bool HasNoMissonToDo => states.IsFree; // sic

    /// <summary>Stored for tab targeting.</summary>
    public Actor? AttackTarget { get; set; }

    public CatchResultVO lastGetHurtVO { get; set; }

    bool IsDeathDeferred => states.nextToDoState == DieState && states[DieState] != null;

    /// <summary>Call it once the actor's model objects are linked: the motions look for the animator and the bones.</summary>
    public void Init(Actor actor, EntityVO? entityVO)
    {
        if (this.actor != null && this.actor != actor) EndState();
        this.actor = actor;
        states.Bind(actor, entityVO);
        (drivers ??= new ModelDrivers()).Bind(actor);
        SynMountState();
        if (actor.ActData is { MaxHP: not 0, HP: 0 }) actor.EnqueueCommand(new DieMotionCommand(0) { pos = actor.Pos });
        else Idle(new IdleMotionCommand(0) { idlePos = actor.Pos });
    }

    public void StartLoop() => Enter(IdleState);

    /// <summary>Unbinds the actor. The handlers and drivers are kept for the next one.</summary>
    public void EndState()
    {
        actor?.StopFx();
        drivers?.Unbind();
        idleChecks.Clear();
        states.Unbind();
        actor = null;
    }

    public void DelayUpdate()
    {
        drivers?.actorFXDealer.OnDelayUpdate();
        states.chooseStateHandler?.OnDelayUpdate();
    }

    /// <param name="baseGroupIndex">-1 for the first group, or for whichever is playing if the state is already current.</param>
    /// <param name="isForce">Skips the level test.</param>
    public bool ChangeCharactorState(ECharactorStateECont state, int baseGroupIndex, bool isForce) => // sic
        states.Change(state, baseGroupIndex, isForce);

    public bool CanChangeToState(ECharactorStateECont state, int baseGroupIndex) => states.CanChange(state, baseGroupIndex);

    public bool PlaySameGroupInState(int baseGroupIndex) => states.lastStateHandler?.CurrentGroupIndex == baseGroupIndex;

    /// <summary>Ends the current state unless it is <paramref name="state"/>.</summary>
    public void ForceEndCurrentHandler(ECharactorStateECont state) => states.MakeWayFor(state);

    internal bool IsInOrCanEnter(ECharactorStateECont state, int groupIndex = 0) =>
        currentState == state || CanChangeToState(state, groupIndex);

    /// <summary>Queues the command that follows a state; it takes effect in the actor's next update.</summary>
    public void DoWhenStateFinish(ECharactorStateECont finishedState)
    {
        if (actor == null || !FollowUp.Queue(actor, finishedState, IsDeathDeferred)) return;
        if (finishedState == MoveState && actor.ActData.IsPlayer) SendStopActionToServer();
        if (finishedState == SkillState && actor.ActData.ActorType == EActorType.Dragon) actor.HideActStateControl();
    }

    public void SendStopActionToServer()
    {
        if (actor != null) MoveRequests.SendStopMoveReqToServer(actor, actor.Pos);
    }

    /// <summary>
    /// Call it before stopping the local player in any other way than at the end of a route: the server would otherwise walk the
    /// player on to the last reported waypoint.
    /// </summary>
    internal void ReportEndOfWalk()
    {
        if (currentState == MoveState) SendStopActionToServer();
    }

    /// <summary>Starts the wait after which the idle player meditates. From then on the player never enters Hit.</summary>
    public void StartCheckOLBattle()
    {
        if (actor is { IsUnderPlayControl: true }) idleChecks.AwaitMeditation(actor);
    }

    // Group lookups.

    public BaseGroup? GetBaseGroupByIndex(ECharactorStateECont state, int groupIndex) =>
        states[state]?.GetGroupByIndex(groupIndex);

    public BaseStateHandler? GetSkillHandler() => states[SkillState];

    /// <returns>-1 if there is no such skill.</returns>
    public int GetSkillID(int index) => groups.SkillByIndex(index)?.GroupID ?? -1;

    /// <inheritdoc cref="GetSkillID"/>
    public int GetSkillIndex(int id) => groups.SkillByID(id)?.GroupIndex ?? -1;

    public BaseGroup? GetSkillBgGroupBySkillEffectId(int skillEffectId) => groups.SkillByEffectID(skillEffectId);

    public void OnPlayerPressButtonDown(int buttonID)
    {
        if (GetSkillHandler() is { } skills) skills.HandlePressDown(buttonID);
        else CustomDebug.Log("SkillHandler is null");
    }

    // One entry point per command. True means that the state is current and its handler has received the command.

    public bool Idle(IdleMotionCommand command)
    {
        var entered = Enter(IdleState);
        (states.chooseStateHandler as IdleHandler)?.AdjustData(command);
        actor?.NavAgent?.SetIdlePos(actor.Pos);
        StartCheckOLBattle();
        return entered;
    }

    public bool RunToward(MoveMotionCommand command)
    {
        states.Change(MoveState, StateMachine.AnyGroup, command.isForce);
        if (currentState != MoveState) return false;
        AsynRunToward(command);
        return true;
    }

    public void AsynRunToward(MoveMotionCommand command)
    {
        var start = command.basePos;
        if (!start.Near(Vector3.Zero) && !start.Near(command.deltaPos))
        {
            actor?.NavAgent?.GeneratePath(start, start + command.deltaPos);
        }
        (states.chooseStateHandler as MoveHandler)?.AdjustData(command);
    }

    public bool RushToward(RushMotionCommand command)
    {
        // Monsters rush with the run animation.
        var hasRushGroup = GetBaseGroupByIndex(MoveState, Config.rushGroupID) != null;
        states.Change(MoveState, hasRushGroup ? Config.rushGroupID : StateMachine.AnyGroup, command.isForce);
        if (states.chooseStateHandler is not MoveHandler move) return false;
        LeaveRide();
        actor?.NavAgent?.GeneratePath(command.basePos, command.basePos + command.deltaPos, isRush: true);
        move.AdjustData(command);
        return true;
    }

    public bool UseSkill(SkillIndexMotionCommand command) => Cast(command, isForce: false);

    public bool UseSkill(SkillIDMotionCommand command)
    {
        LeaveRide();
        if (groups.FindMotion(SkillState, command.groupID, command.skillID) is not var (group, motion)) return false;
        return Cast(command.ByIndex(group, motion), command.isForce);
    }

    public void ForceStop(StopMotionCommand command)
    {
        if (actor == null) return;
        actor.IsStartMove = false;
        if (!actor.ActData.IsPlayer) ForceEndCurrentHandler(IdleState);
        Idle(new IdleMotionCommand(App.Clock.Time) { faceDir = command.faceDir, idlePos = command.idlePos });
    }

    public void DieCommand(DieMotionCommand command)
    {
        // A knocked actor first finishes falling or standing up; the end of that state queues the death again.
        var isRecovering = states is { lastStateHandler: KnockHandler, State: KnockState or StandState, HasEnded: false };
        if (actor == null || isRecovering) return;
        if (!actor.IsUnderPlayControl && states[DieState] == null)
        {
            ActorManager.Instance.DestroyActor(actor);
            return;
        }
        if (!Die(command)) states.nextToDoState = DieState;
        drivers?.actorRimColor.SetTintColor();
    }

    public bool Die(DieMotionCommand command)
    {
        LeaveRide();
        var entered = Enter(DieState, out DieHandler? die);
        die?.AdjustData(command);
        actor?.NavAgent?.SetIdlePos(actor.Pos);
        return entered;
    }

    public void Relive(ReliveMotionCommand command)
    {
        LeaveRide();
        states.nextToDoState = NoneState;
        ForceIdle(new IdleMotionCommand(0) { faceDir = command.dir, idlePos = command.basePos });
        drivers?.actorRimColor.ResetColor();
    }

    public bool OnHurt(HurtMotionCommand command)
    {
        if (actor is not { IsThinking: false } || !TakeHit(command.catchResultVO)) return false;
        if (!Enter(HitState, out HitHandler? hit)) return false;
        hit.AdjustData();
        return true;
    }

    public bool OnKnock(KnockGroupMotionCommand command)
    {
        if (!TakeHit(command.catchResultVO)) return false;
        if (groups.FindMotion(KnockState, command.groupID, command.skillID) is not var (group, motion)) return false;
        if (!Enter(KnockState, out KnockHandler? knock)) return false;
        knock.AdjustData(command.ByIndex(group, motion));
        return true;
    }

    public bool OnKnock(KnockIndexMotionCommand command)
    {
        LeaveRide();
        if (!Enter(KnockState, out KnockHandler? knock, command.groupIndex)) return false;
        knock.AdjustData(command);
        // The server has ended the walk, so resuming it must be reported.
        actor?.NavAgent?.SetIdlePos(actor.Pos);
        return true;
    }

    public bool DoStandUpAction(StandUpMotionCommand command)
    {
        if (!Enter(StandState, out StandUpHandler? stand)) return false;
        stand.AdjustData(command);
        return true;
    }

    public bool DoStroyAction(StoryMotionCommand command) // sic
    {
        if (!Enter(StoryState, out StoryHandler? story)) return false;
        story.AdjustData(command);
        return true;
    }

    public bool DoFunAction(FunMotionCommand command)
    {
        if (!Enter(FunState, out FunHandler? fun)) return false;
        fun.AdjustData(command);
        return true;
    }

    public void Teleport(TeleportMotionCommand command)
    {
        ForceEndCurrentHandler(IdleState);
        if (actor?.Trans is { } model) Idle(new IdleMotionCommand(0) { faceDir = model.Forward, idlePos = command.idlePos });
    }

    public void Collect(CollectMotionCommand command)
    {
        if (actor == null) return;
        ReportEndOfWalk();
        ForceIdle(IdleMotionCommand.InPlace(actor));
        idleChecks.StartGathering(actor, command.lastTime, command.callback);
    }

    public void TriggerSkill(TriggerSkillMotionCommand command)
    {
        if (SkillTable.GetSkillSumByID(command.SkillId) is not { } skill)
        {
            CustomDebug.LogError($"被动技能获取错误！技能ID：{command.SkillId}");
        }
        else if (skill.legendDragonSkill != 0 || command.TriggerSkillType == ETriggerSkillType.DragonSkill)
        {
            actor?.ChangeDragonState(command.SkillId, true);
        }
    }

    // The mount.

    public void SynMountState()
    {
        if (actor?.ActData.MountID == -1) LeaveRide();
        else GetOnRide();
    }

    public void LeaveRide() => ActorPresentation.Dismount(actor);

    public void GetOnRide() => ActorPresentation.Mount(actor);

    // The model's look.

    /// <summary>Shows the last hit on a monster.</summary>
    public void SeHurtEffectOrRimColor() // sic
    {
        if (actor != null) drivers?.ShowMonsterHit(actor.TypeID, lastGetHurtVO.artFX);
    }

    public void SetFX(BindArtEffectVO fxVo, BaseDelegate<string, object?>? fxCreated) =>
        drivers?.actorFXDealer.SetFX(fxVo, fxCreated);

    public void StopFX(BindArtEffectVO fxVo) => drivers?.actorFXDealer.StopFX(fxVo);

    internal void SuspendFX() => drivers?.actorFXDealer.Suspend();

    public void SetFlowDisable() => drivers?.actorFlowLight.SetKeyWordDisable();

    /// <summary>Returns whether the flow light's texture is being loaded.</summary>
    public bool HasLoadTex() => drivers?.actorFlowLight.IsLoadingTexture ?? false;

    public void GetFlowTex(string texName) => drivers?.actorFlowLight.GetTexture(texName);

    public void GetSkinnedMeshMaterials(Actor act) => drivers?.actorFlowLight.GetSkinnedMeshMaterials(act);

    public void InitVO(DressFlowLightVO vo) => drivers?.actorFlowLight.InitVo(vo);

    public void SetWaveColor(Color col) => drivers?.actorRimColor.SetWaveColor(col);

    public void SetWaveRange(float range) => drivers?.actorRimColor.SetWavRange(range);

    public void SetWaveSpeed(float speed) => drivers?.actorRimColor.SetWavSpeed(speed);

    protected override void OnUpdate()
    {
        drivers?.Update();
        idleChecks.Update();
        states.Update(App.Clock.Delta);
        if (actor == null) return;
        // The queue deals only its newest command. If that displaced the follow-up and was then refused, as a hurt is for the
        // player, the model would freeze in its last pose.
        if (states.HasEnded && actor.ActKeyFrameQueue.IsEmpty) FollowUp.Queue(actor, currentState, IsDeathDeferred);
        NearBossNotice.Update(actor);
    }

    protected override void OnDestroyed()
    {
        states.Destroy();
        drivers?.Destroy();
        idleChecks.Clear();
        drivers = null;
        AttackTarget = null;
        actor = null;
    }

    bool Enter(ECharactorStateECont state, int groupIndex = StateMachine.AnyGroup) => states.Change(state, groupIndex, false);

    bool Enter<T>(ECharactorStateECont state, [NotNullWhen(true)] out T? handler, int groupIndex = StateMachine.AnyGroup)
        where T : BaseStateHandler => (handler = Enter(state, groupIndex) ? states[state] as T : null) != null;

    void ForceIdle(IdleMotionCommand command)
    {
        ForceEndCurrentHandler(IdleState);
        Idle(command);
    }

    bool Cast(SkillIndexMotionCommand command, bool isForce)
    {
        LeaveRide();
        if (!states.Change(SkillState, command.groupIndex, isForce)) return false;
        (GetSkillHandler() as SkillHandler)?.AdjustData(command);
        // As after a knock.
        actor?.NavAgent?.SetIdlePos(actor.Pos);
        return true;
    }

    /// <summary>Shows a hit on the model. Returns false if the actor can't be hit.</summary>
    bool TakeHit(CatchResultVO hit)
    {
        if (actor is not { IsOnRider: false }) return false;
        if (actor.IsOnlinePlayer() && BattleTargetManager.Instance.GetTarget() == actor
            && DupDataManager.Instance.CheckIfIsInRange(actor))
        {
            WarningTextManager.Instance.Show(SafeAreaWarningText);
            return false;
        }
        if (actor.IsDead) return true;
        lastGetHurtVO = hit;
        if (actor.ActData.ActorType == EActorType.Monster) SeHurtEffectOrRimColor();
        drivers?.modelScaler.StartShakeMove();
        return true;
    }
}
