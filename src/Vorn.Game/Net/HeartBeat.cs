using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Net;

/// <summary>
/// Sends heartbeats and measures the round-trip time. This is the only way a dead connection is detected.
/// Times are in seconds on the frame clock.
/// </summary>
public sealed class HeartBeat
{
    const int interval = 3;

    /// <summary>Number of unanswered heartbeats after which the connection is considered lost.</summary>
    const int tryTime = 3;

    readonly Clock clock = App.Current.Clock;
    readonly BaseDelegate? onTimeOut;
    readonly MessageHandlers handlers;
    float lastUpdateTime, lastWaitTimeResetTime;
    bool shouldResetData;
    int pingValue;

    public HeartBeat(BaseDelegate? onTimeOut)
    {
        this.onTimeOut = onTimeOut;
        handlers = new MessageHandlers((EProtocol.HeartbeatRsp, OnGetHeartBeatRsp));
    }

    public void Start()
    {
        handlers.Register();
        shouldResetData = true;
        lastUpdateTime = 0;
    }

    public void Stop()
    {
        handlers.Remove();
        OpResLoadManager.Instance.SetOpResDownState(false);
    }

    /// <summary>Called every frame, after that frame's messages have been dispatched.</summary>
    public void OnProcess()
    {
        if (shouldResetData) ResetTimeout();
        if (clock.Time - lastUpdateTime >= interval) SendHeartBeat();
    }

    public void SendHeartBeat()
    {
        if (clock.Time - lastWaitTimeResetTime > interval * tryTime && onTimeOut != null)
        {
            onTimeOut();
            return;
        }
        var request = new HeartbeatReq { timestamp = (ulong)Help.GetCurrentTimeStamp() };
        NetworkManager.Instance.Send(EProtocol.HeartbeatReq, request);
        lastUpdateTime = clock.Time;
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnGetHeartBeatRsp(int id, byte[] body)
    {
        var sent = (long)ProtobufTool.PDeserialize<HeartbeatRsp>(body).timestamp;
        pingValue = (int)(Help.GetCurrentTimeStamp() - sent);
        ReceiveHeartBeat();
    }

    public void ReceiveHeartBeat() => shouldResetData = true;

    public void ResetTimeout()
    {
        shouldResetData = false;
        lastWaitTimeResetTime = clock.Time;
        NetworkStateManager.Instance.pingValue = pingValue;
    }
}
