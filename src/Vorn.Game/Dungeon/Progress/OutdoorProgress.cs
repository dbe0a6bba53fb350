using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>The open world, shared with other players.</summary>
public sealed class OutdoorProgress : AbstractDupProgress
{
    const string Kind = "Outdoor";

    readonly MessageHandlers handlers;

    public OutdoorProgress() => handlers = new MessageHandlers(
        (EProtocol.TeleportPosRsp, OnReceiveTeleportPosRsp),
        (EProtocol.WorshipGuildListRsp, OnReceiveWorshipGuildListRsp));

    public override void OnEnter()
    {
        if (!CheckCanEnter(Kind)) return;
        handlers.Register();
        base.OnEnter();
    }

    public override void OnExit(string reason)
    {
        if (!CheckCanExit(Kind)) return;
        handlers.Remove();
        base.OnExit(reason);
    }

    public override void ReallyStart()
    {
        base.ReallyStart();
        PlayerIToAController.Instance.ChangeModel(EPlayerInputModel.OnLineBattle);
    }
}
