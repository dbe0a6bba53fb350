using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>One character state. It owns the state's groups, plays one at a time and reports when that has finished.</summary>
public class BaseStateHandler
{
    /// <summary>A waypoint counts as reached within this many metres.</summary>
    const float ArrivalDistance = 0.1f;

    /// <summary>A target nearer than this many metres gives no direction, only rounding noise.</summary>
    const float MinFacingDistance = 0.001f;

    protected BaseGroup[] baseGroupArray;
    protected ECharactorStateECont currentStateType;
    protected BaseGroup? currentGroup;

    /// <summary>Null after <see cref="OnDestroy"/>, when the handler no longer runs.</summary>
    protected Actor actor;

    /// <summary>Called when the current group finishes.</summary>
    protected BaseDelegate? baseDelegate;

    /// <summary>In seconds: the game time when the state started, the last step, and the time that the state has run.</summary>
    protected float stateStartTime, dt, passTime;

    public BaseStateHandler(Actor actor, List<GroupInGroups>? gigList)
    {
        this.actor = actor;
        baseGroupArray = [.. (gigList ?? []).Select((entry, index) => new BaseGroup(actor, entry, index))];
    }

    public ECharactorStateECont TheStateType => currentStateType;

    /// <summary>-1 while no group is current.</summary>
    public int CurrentGroupIndex => currentGroup?.GroupIndex ?? -1;

    private protected static Clock Clock => App.Current.Clock;

    /// <summary>The mount's model exists, so that there is a seat.</summary>
    private protected bool IsSeated => actor is { IsOnRider: true, propOnAct.IsRiderCreate: true };

    private protected bool HasWings => actor.propOnAct is { IsWingCreate: true };

    public virtual void OnProcess(float deltaTime)
    {
        if (AdvanceGroup(deltaTime)) FinishState();
    }

    public virtual void OnDelayUpdate() => currentGroup?.OnDelayUpdate();

    public virtual void EndState()
    {
        currentGroup?.EndGroup();
        currentGroup = null;
    }

    public virtual void StartState(int index)
    {
        passTime = 0;
        stateStartTime = Clock.Time;
        SetCurrentGroup(index);
    }

    /// <summary>A group may interrupt if its level is at least that of the playing animation.</summary>
    public virtual bool CanChangeToState(ECharactorStateECont theState, BaseGroup? toChangeGroup) =>
        toChangeGroup != null && (currentGroup == null || toChangeGroup.ToChangeGroupLevel >= currentGroup.BeChangeGroupLevel);

    public virtual void DoWhenStateFinish()
    {
        if (actor?.ActStateControl is var control && control.Exists()) control.DoWhenStateFinish(currentStateType);
    }

    /// <summary>Takes this frame's step along the agent's path. Returns true if the path is completed.</summary>
    public virtual bool MoveActor(float speed)
    {
        if (actor.NavAgent is not { } agent) return true;
        var waypoint = actor.TodoPos = agent.NextPos;
        if (waypoint.Near(Vector3.Zero)) return true;
        if (actor.ActData.IsPlayer)
        {
            actor.LastMoveTime = Clock.Time;
            actor.NeedPostIdleLongTimeCommand = true;
        }
        var position = MoveTowards(actor.Pos, waypoint, Clock.Delta * speed);
        var completed = false;
        // Heights are ignored: the mesh sets the actor's height, so it could never reach a waypoint above or below the mesh.
        if (CheckIfMoveToTarget(position.Horizontal(), waypoint.Horizontal()))
        {
            position = waypoint;
            completed = agent.Dequeue();
        }
        var onMesh = agent.GetPosOnNav(position, useClamp: JumpPointManager.Instance.HasNavMission());
        // An actor that walks straight cuts the corners of the server's path a little. Held on the mesh, it would get stuck.
        actor.Pos = completed || actor.IsTheTypeNeedGeneratePath() ? onMesh : position with { Y = onMesh.Y };
        return completed;
    }

    /// <summary>Turns the model toward its movement target at once.</summary>
    public virtual bool RotateActor()
    {
        TurnModel(UpdateFacing());
        return true;
    }

    public virtual void HandleOnHit() { }

    public virtual void HandlePressDown(int i) { }

    public virtual void HandlePressUp(int i, float PressTime) { }

    public virtual void HandleJoyStrickUp() { } // sic

    public virtual void HandleJoyStrickDown() { }

    public virtual void HandleJoyStrickMove(Vector2 dir) { }

    /// <summary>Rebinds the handler when its pooled model is reused.</summary>
    public void UpdateActor(Actor actor)
    {
        this.actor = actor;
        foreach (var group in baseGroupArray) group.RefreshData(actor);
    }

    public void OnDestroy()
    {
        foreach (var group in baseGroupArray) group.OnDestroy();
        currentGroup = null;
        baseGroupArray = [];
        actor = null!;
    }

    public BaseGroup? GetGroupByID(int id)
    {
        foreach (var group in baseGroupArray)
        {
            if (group.GroupID == id) return group;
        }
        return null;
    }

    public BaseGroup? GetGroupByIndex(int index) => (uint)index < baseGroupArray.Length ? baseGroupArray[index] : null;

    /// <summary>Returns the first group with a motion that has a hit range for the skill effect.</summary>
    public BaseGroup? GetGroupBySkillEffectId(int skillEffectId) =>
        Array.Find(baseGroupArray, group => group.GetBaseSkillBySkillEffectId(skillEffectId) != null);

    protected static bool CheckIfMoveToTarget(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < ArrivalDistance;

    /// <summary>Ends the current group and starts the one at <paramref name="index"/>, unless that is already current.</summary>
    protected void SetCurrentGroup(int index)
    {
        if (GetGroupByIndex(index) is not { } group || group == currentGroup) return;
        currentGroup?.EndGroup();
        currentGroup = group;
        group.StartGroup();
    }

    /// <summary>Returns the id of the group for the meditation pose or for the actor's mount; 0 if there is none.</summary>
    protected int GetGroupID()
    {
        if (actor.IsThinking) return ConstTable.GetThinkingID();
        var mountID = actor.ActData.MountID;
        return MountTable.IsContainMountModelECont(mountID) ? (int)MountTable.GetMountModelEContUIntByID(mountID, "group") : 0;
    }

    /// <summary>Puts the model on the mount's seat.</summary>
    protected void UpdateActorOnRideInnerGO()
    {
        if (!actor.InnerGO.Exists() || actor.propOnAct is not { } props) return;
        var seat = props.GetActorOnRiderPos();
        if (seat.Near(Vector3.Zero)) return;
        actor.InnerGO.Transform.Position = seat;
        actor.InnerGO.Transform.Rotation = props.GetActorOnRiderRotation();
    }

    private protected static Vector3 MoveTowards(Vector3 from, Vector3 to, float maxDistance) =>
        from + ((to - from).Normalized() * Math.Min(maxDistance, Vector3.Distance(from, to)));

    /// <summary>Returns true if the current group has finished in this step.</summary>
    private protected bool AdvanceGroup(float deltaTime)
    {
        dt = deltaTime;
        return currentGroup?.OnProcess(deltaTime, BaseAni.SameStep) >= 1;
    }

    private protected void FinishState()
    {
        EndState();
        baseDelegate?.Invoke();
        DoWhenStateFinish();
    }

    /// <summary>Starts a cast or a knock. The time stamp seeds the chance rolls, so that all clients roll alike.</summary>
    private protected void BeginAction(uint targetID, long timeStamp)
    {
        passTime = 0;
        actor.SkillTarget = targetID;
        Help.SetSeed(timeStamp);
    }

    /// <summary>Plays a motion unless it is playing, and shows the group's area warning at the given position.</summary>
    private protected void PlayMotion(int groupIndex, int motionIndex, Vector3 pos, Vector3 dir)
    {
        SetCurrentGroup(groupIndex);
        if (currentGroup == null) return;
        currentGroup.AdjustData(pos, dir);
        if (currentGroup.CurrentSkillIndex != motionIndex) currentGroup.StartPlayNewSkillByIndex(motionIndex);
    }

    private protected void AdvanceAtAttackSpeed(float deltaTime)
    {
        dt = deltaTime * actor.ActData.AttackSpeedScale;
        passTime += dt;
    }

    /// <summary>Zero leaves the actor where it is.</summary>
    private protected void PlaceActor(Vector3 position)
    {
        if (!position.Near(Vector3.Zero)) actor.Pos = actor.TodoPos = position;
    }

    /// <summary>Turns the model at once. Returns false if the direction has no horizontal part.</summary>
    private protected bool TurnModel(Vector3 direction)
    {
        var facing = direction.Horizontal().Normalized();
        if (facing.Near(Vector3.Zero)) return false;
        actor.Trans?.Forward = facing;
        return true;
    }

    /// <summary>Switches to the group for riding, wings and the like. Returns whether the group changed.</summary>
    /// <param name="seated">The mount or the meditation pose may name a group of its own, which is then used instead.</param>
    private protected bool UpdateRideStateChange(int index, bool seated)
    {
        if (index >= baseGroupArray.Length) return false;
        var id = seated ? GetGroupID() : 0;
        if (id > 0 && id == currentGroup?.GroupID) return false;
        var group = id > 0 ? GetGroupByID(id) : baseGroupArray[index];
        if (group == null) CustomDebug.Log($"{actor.EntityID}配置的坐骑动作在角色配置中找不到:{id}");
        if (group == null || group.GroupIndex == CurrentGroupIndex) return false;
        SetCurrentGroup(group.GroupIndex);
        return true;
    }

    /// <summary>
    /// Aims the actor at its waypoint; the player's short steering steps keep the direction of the stick. Returns the horizontal
    /// unit direction to face, or zero.
    /// </summary>
    private protected Vector3 UpdateFacing()
    {
        var followsPath = !actor.IsUnderPlayControl || actor.NavAgent is { IsMultiWaypoint: true };
        // A zero target means "no waypoint", not the world's origin.
        if (followsPath && !actor.TodoPos.Near(Vector3.Zero))
        {
            var offset = actor.TodoPos - actor.Pos;
            actor.ToFaceDir = offset.Horizontal().Length() < MinFacingDistance ? Vector3.Zero : offset;
        }
        return actor.ToFaceDir.Horizontal().Normalized();
    }
}
