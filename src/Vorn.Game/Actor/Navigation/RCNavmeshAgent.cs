using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;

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

    Vector3 lastSendPos, lastSendDir;
    float lastSendTime;

    /// <summary>The remaining waypoints; null until the first route.</summary>
    public Queue<Vector3>? Path { get; private set; }

    /// <summary>False if the last route was a single short step.</summary>
    public bool IsMultiWaypoint { get; private set; }

    /// <summary>Zero if there is no waypoint.</summary>
    public Vector3 NextPos => Path is { Count: > 0 } ? Path.Peek() : Vector3.Zero;

    public Queue<Vector3> GeneratePath(Vector3 start, Vector3 end)
    {
        IsMultiWaypoint = (end - start).Horizontal().Length() >= Config.navClampDis;
        if (IsMultiWaypoint)
        {
            Path = actor.IsTheTypeNeedGeneratePath() ? NavmeshManager.Instance.GeneratePath(start, end) : new([start, end]);
            if (Path.Count > 0) BeginNextLeg();
            return Path;
        }
        Path ??= [];
        Path.Clear();
        Path.Enqueue(GetPosOnNav(end, useClamp: true));
        if (NeedSendNetworkMessage(NextPos)) SendMoveActionToServer(NextPos);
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

    public Vector3 ClampPos(Vector3 target) =>
        actor.IsUnderPlayControl ? DupDataManager.Instance.CheckBlockWallClampPos(actor.Pos, target) : target;

    /// <summary>
    /// Projects a position onto the mesh. A position with no mesh nearby stays as it is: the manager's fallback is the result of
    /// an earlier search, which would put this actor where some other actor stands.
    /// </summary>
    public Vector3 GetPosOnNav(Vector3 pos, bool useClamp)
    {
        if (useClamp) pos = ClampPos(pos);
        return NavmeshManager.Instance.FindNearestOrNull(pos) ?? pos;
    }

    public void SetIdlePos(Vector3 pos) => lastSendPos = pos;

    public Vector3 RefNextDir(Vector3 current) => NextPos - current;

    public void OnDestroy() { }

    /// <summary>Replaces the next waypoint; the others keep their order.</summary>
    public void ResetPeakPos(Vector3 p)
    {
        if (Path?.TryDequeue(out _) != true) return;
        Path.Enqueue(p);
        for (var i = 1; i < Path.Count; i++) Path.Enqueue(Path.Dequeue());
    }

    void BeginNextLeg()
    {
        var waypoint = ClampPos(NextPos);
        if (!waypoint.Near(NextPos)) ResetPeakPos(waypoint);
        if (NeedSendNetworkMessage(waypoint)) SendMoveToWayPointToServer(waypoint);
    }

    bool NeedSendNetworkMessage(Vector3 p) =>
        actor is { IsUnderPlayControl: true, ActStateControl.currentState: ECharactorStateECont.MoveState } &&
        Vector3.Distance(p, lastSendPos) > MinReportDistance && !p.Near(Vector3.Zero);

    void SendMoveToWayPointToServer(Vector3 p)
    {
        lastSendPos = p;
        SendStartMoveReqToServer(actor.Pos, p);
    }

    /// <summary>Reports the point one second ahead, so that steering by stick needs few messages.</summary>
    void SendMoveActionToServer(Vector3 p)
    {
        var (delta, now) = (p - actor.Pos, App.Current.Clock.Time);
        if (now - lastSendTime <= maxTime && !lastSendDir.Near(Vector3.Zero) && delta.AngleTo(lastSendDir) <= maxAngle) return;
        (lastSendTime, lastSendDir) = (now, delta.Normalized() * actor.Speed);
        SendStartMoveReqToServer(actor.Pos, actor.Pos + lastSendDir);
    }

    void SendStartMoveReqToServer(Vector3 from, Vector3 to)
    {
        if (actor.IsTelePort) return;
        var request = new StartMoveReq
        {
            uid = actor.GUID,
            pos = ProtobufTool.ChangeVector3ToPVector3(from),
            des = ProtobufTool.ChangeVector3ToPVector3(to),
        };
        NetworkManager.Instance.Send(EProtocol.StartMoveReq, request);
    }
}
