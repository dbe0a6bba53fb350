using CusProtobuf;

namespace Vorn.Server;

/// <summary>Passes on a client's report that something which only it plays, such as a story or a duel, has ended.</summary>
static class NodeReports
{
    /// <summary>A refusal names no node, because clients finish the node that a response names whatever its error code.</summary>
    public static void Register(Routes routes) => routes.On(static (Player player, DupFinishNodeReq message) =>
    {
        if (player.Visit is not { IsRunning: true } visit || visit.AcceptNodeReport?.Invoke(message.nodeId) != true)
            player.Send(new DupFinishNodeRsp { errCode = ErrorCodes.Refused });
    });
}
