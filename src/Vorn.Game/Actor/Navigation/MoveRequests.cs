using System.Numerics;
using CusProtobuf;
using Vorn.Net;
using static Vorn.Net.ProtobufTool;

namespace Vorn.Core;

/// <summary>Reports the local player's movement to the server. No move or rush is reported while a teleport is pending.</summary>
static class MoveRequests
{
    public static void SendStartMoveReqToServer(Actor player, Vector3 goal)
    {
        if (player.IsTelePort) return;
        var request = new StartMoveReq
        {
            uid = player.GUID,
            pos = ChangeVector3ToPVector3(player.Pos),
            des = ChangeVector3ToPVector3(goal),
        };
        NetworkManager.Instance.Send(EProtocol.StartMoveReq, request);
    }

    public static void SendStopMoveReqToServer(Actor player, Vector3 pos)
    {
        // The next move may displace the queued stop, and must be reported even if it goes on as before.
        player.NavAgent?.SetIdlePos(pos);
        var request = new StopMoveReq { uid = player.GUID, pos = ChangeVector3ToPVector3(pos) };
        NetworkManager.Instance.Send(EProtocol.StopMoveReq, request);
    }

    /// <summary>The uid stays 0: the server takes the sender from the connection.</summary>
    public static void SendRushReqToServer(Actor player, Vector3 start, Vector3 goal)
    {
        if (player.IsTelePort) return;
        var request = new RushReq
        {
            pos = ChangeVector3ToPVector3(start),
            des = ChangeVector3ToPVector3(goal),
            speed = player.RushSpeed,
        };
        NetworkManager.Instance.Send(EProtocol.RushReq, request);
    }
}
