/*
 * Runs an instanced dungeon on top of the base class, adding a handler for teleport replies and
 * setting online battle input at the start. View messages go to the base first, and a command then
 * tells listeners about them.
 */
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>An instanced dungeon. Scripts are notified whenever actors come or go.</summary>
public sealed class SingleProgress : AbstractDupProgress
{
    private protected override string Kind => "Single";

    private protected override (EProtocol, BaseDelegate<int, byte[]>)[] OwnHandlers =>
        [(EProtocol.TeleportPosRsp, OnReceiveTeleportPosRsp)];

    public override void ReallyStart()
    {
        base.ReallyStart();
        PlayerIToAController.Instance.ChangeModel(EPlayerInputModel.OnLineBattle);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public override void OnReceiveEnterViewRsp(int protoID, byte[] data)
    {
        base.OnReceiveEnterViewRsp(protoID, data);
        // Posted once per message and naming no actor, so a listener must find out for itself what
        // changed.
        NotificationManager.Instance.PostCommand(NoticeCommand.ACTOR_CREATE);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public override void OnReceiveLeaveViewRsp(int protoID, byte[] data)
    {
        base.OnReceiveLeaveViewRsp(protoID, data);
        NotificationManager.Instance.PostCommand(NoticeCommand.ACTOR_DESTORY);
    }
}
