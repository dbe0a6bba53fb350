using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>
/// Tracks which game server the player is visiting. It only follows the server's announcements: the scripts send the requests,
/// and neither a map change nor a return to the role selection ends a visit. Signing out does.
/// </summary>
public sealed class CrossManager
{
    readonly MessageHandlers handlers;

    public CrossManager() =>
        handlers = new MessageHandlers((EProtocol.EnterServerRsp, OnEnterServerRsp), (EProtocol.BackServerRsp, OnBackServerRsp));

    public static CrossManager Instance => Shared.Of<CrossManager>();

    /// <summary>The visited server; 0 at home.</summary>
    public int serverId { get; set; }

    /// <summary>The visited server's kind. 0 is an ordinary server, where a visitor is an invader.</summary>
    public int serverType { get; set; }

    public void Init()
    {
        Reset();
        handlers.Register();
    }

    public void Destory() => handlers.Remove(); // sic

    [MethodImpl(CodePatch.Replaceable)]
    public void OnEnterServerRsp(int protoID, byte[] content)
    {
        var message = ProtobufTool.PDeserialize<EnterServerRsp>(content);
        serverId = message.serverId;
        serverType = message.serverType;
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnBackServerRsp(int protoID, byte[] content)
    {
        if (ProtobufTool.PDeserialize<BackServerRsp>(content).errCode == 0) Reset();
    }

    /// <summary>Returns the id of the player's home server.</summary>
    public int GetLocalServer() => ActorManager.Instance.Player?.ActData.serverId ?? UserDataManager.Instance.ServerId;

    /// <summary>Without a local player, every server counts as the home server.</summary>
    public bool IsLocalServer(int serverId) =>
        serverId == 0 || ActorManager.Instance.Player is not { } player || serverId == player.ActData.serverId;

    /// <summary>An id of 0 stands for the home server, provided that the other id names it.</summary>
    public bool EqualServerId(int serverId1, int serverId2) => serverId1 != 0 && serverId2 != 0
        ? serverId1 == serverId2
        : serverId1 == GetLocalServer() || serverId2 == GetLocalServer();

    /// <inheritdoc cref="serverId"/>
    public int GetCurrentServerId() => serverId;

    public bool IsInLocal() => IsLocalServer(serverId);

    public bool IsInvadeState() => !IsInLocal() && serverType == 0;

    /// <summary>The player is at home.</summary>
    internal void Reset()
    {
        serverId = 0;
        serverType = 0;
    }
}
