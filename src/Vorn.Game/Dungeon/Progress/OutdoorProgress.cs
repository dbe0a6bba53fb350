/*
 * Runs the open world on top of the base class: it adds handlers for teleport replies and the
 * worship guild list, and sets online battle input once the base start is done.
 */
using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>The open world, shared with other players.</summary>
public sealed class OutdoorProgress : AbstractDupProgress
{
    private protected override string Kind => "Outdoor";

    private protected override (EProtocol, BaseDelegate<int, byte[]>)[] OwnHandlers =>
        [(EProtocol.TeleportPosRsp, OnReceiveTeleportPosRsp), (EProtocol.WorshipGuildListRsp, OnReceiveWorshipGuildListRsp)];

    public override void ReallyStart()
    {
        base.ReallyStart();
        PlayerIToAController.Instance.ChangeModel(EPlayerInputModel.OnLineBattle);
    }
}
