using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Keeps an actor's waypoints; the state handlers do the moving. For the controlled player it also keeps the waypoints inside
/// the block walls and reports them to the server.
/// </summary>
public sealed class RCNavmeshAgent(Actor actor)
{
    /// <summary>Short steps are reported again after this many seconds, or after a turn of this many degrees.</summary>
    const float maxTime = 0.8f, maxAngle = 40;

    const float MinReportDistance = 0.1f;

    /// <summary>In metres. A walk that would end nearer than this is not worth starting.</summary>
    const float ShortestWalk = 0.3f;

    /// <summary>The waypoint of the last report, or where the walk has ended since; zero if a short step was reported.</summary>
    Vector3 lastSendPos;

    /// <summary>The velocity of the last reported short step, zero up against a wall; null if it isn't the last report.</summary>
    Vector3? lastSendDir;

    float lastSendTime;
    bool isRush;

    /// <summary>The remaining waypoints; null until the first route. Every route refills the same queue.</summary>
    public Queue<Vector3>? Path { get; private set; }

    /// <summary>False if the last route was a single short step.</summary>
    public bool IsMultiWaypoint { get; private set; }

    /// <summary>Zero if there is no waypoint.</summary>
    public Vector3 NextPos => Path is { Count: > 0 } ? Path.Peek() : Vector3.Zero;

    public Queue<Vector3> GeneratePath(Vector3 start, Vector3 end) => GeneratePath(start, end, isRush: false);

    /// <param name="isRush">
    /// The rush has its own request. A leg reported as a move would slow the player down for the others.
    /// </param>
    internal Queue<Vector3> GeneratePath(Vector3 start, Vector3 end, bool isRush)
    {
        this.isRush = isRush;
        if (isRush) SetIdlePos(start);
        IsMultiWaypoint = IsLongMove(start, end);
        (Path ??= []).Clear();
        if (IsMultiWaypoint)
        {
            var waypoints = actor.IsTheTypeNeedGeneratePath() ? NavmeshManager.Instance.FindRoute(start, end) : [start, end];
            foreach (var waypoint in waypoints) Path.Enqueue(waypoint);
            if (Path.Count > 0) BeginNextLeg();
        }
        else
        {
            // The stick's steps slide along an obstacle. Any other actor would run on the spot there, so it goes around.
            if (!actor.IsUnderPlayControl && actor.IsTheTypeNeedGeneratePath())
            {
                foreach (var waypoint in NavmeshManager.Instance.FindRoute(start, end)) Path.Enqueue(waypoint);
            }
            if (Path.Count == 0) Path.Enqueue(GetPosOnNav(end, useClamp: true));
            if (NeedSendNetworkMessage(NextPos)) SendMoveActionToServer(NextPos);
        }
        return Path;
    }

    /// <summary>Removes the waypoint that was reached. Returns true if the route is finished.</summary>
    public bool Dequeue()
    {
        Path?.TryDequeue(out _);
        if (Path is not { Count: > 0 }) return true;
        BeginNextLeg();
        return false;
    }

    public Vector3 ClampPos(Vector3 target) => ClampPos(actor.Pos, target);

    /// <inheritdoc cref="NavmeshManager.Project"/>
    public Vector3 GetPosOnNav(Vector3 pos, bool useClamp) => NavmeshManager.Instance.Project(useClamp ? ClampPos(pos) : pos);

    /// <summary>The server has ended the walk at the position, so the next move is reported whatever its direction.</summary>
    public void SetIdlePos(Vector3 pos)
    {
        lastSendPos = pos;
        lastSendDir = null;
    }

    public Vector3 RefNextDir(Vector3 current) => NextPos - current;

    public void OnDestroy() { }

    /// <summary>Replaces the next waypoint; the others keep their order.</summary>
    public void ResetPeakPos(Vector3 p)
    {
        if (Path?.TryDequeue(out _) != true) return;
        Path.Enqueue(p);
        for (var i = 1; i < Path.Count; i++) Path.Enqueue(Path.Dequeue());
    }

    /// <summary>
    /// Returns whether a walk to the goal would get the actor any farther. It wouldn't where the way ends short of the goal, or
    /// at a raised wall.
    /// </summary>
    internal bool CanAdvance(Vector3 goal)
    {
        var end = actor.Pos;
        if (!IsLongMove(end, goal)) end = GetPosOnNav(goal, useClamp: true);
        else foreach (var corner in NavmeshManager.Instance.FindRoute(end, goal)) end = ClampPos(end, corner);
        return Vector3.Distance(actor.Pos, end) >= ShortestWalk;
    }

    static bool IsLongMove(Vector3 start, Vector3 end) => (end - start).Horizontal().Length() >= Config.navClampDis;

    Vector3 ClampPos(Vector3 from, Vector3 target) =>
        actor.IsUnderPlayControl ? DupDataManager.Instance.CheckBlockWallClampPos(from, target) : target;

    void BeginNextLeg()
    {
        var waypoint = ClampPos(NextPos);
        if (!waypoint.Near(NextPos)) ResetPeakPos(waypoint);
        if (NeedSendNetworkMessage(waypoint)) SendMoveToWayPointToServer(waypoint);
    }

    static bool IsTurn(Vector3 from, Vector3 to) =>
        from.Near(Vector3.Zero) != to.Near(Vector3.Zero) || from.AngleTo(to) > maxAngle;

    bool NeedSendNetworkMessage(Vector3 p) => !isRush &&
        actor is { IsUnderPlayControl: true, ActStateControl.currentState: ECharactorStateECont.MoveState } &&
        Vector3.Distance(p, lastSendPos) > MinReportDistance && !p.Near(Vector3.Zero);

    void SendMoveToWayPointToServer(Vector3 p)
    {
        lastSendPos = p;
        lastSendDir = null;
        MoveRequests.SendStartMoveReqToServer(actor, p);
    }

    /// <summary>Reports the point one second ahead, so that steering by stick needs few messages.</summary>
    void SendMoveActionToServer(Vector3 p)
    {
        var (delta, now) = (p - actor.Pos, App.Current.Clock.Time);
        var velocity = delta.Length() < MinReportDistance ? Vector3.Zero : delta.Normalized() * actor.Speed;
        if (now - lastSendTime <= maxTime && lastSendDir is { } last && !IsTurn(last, velocity)) return;
        lastSendTime = now;
        lastSendPos = Vector3.Zero;
        lastSendDir = velocity;
        MoveRequests.SendStartMoveReqToServer(actor, actor.Pos + velocity);
    }
}
