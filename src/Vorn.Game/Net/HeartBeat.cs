using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Net;

/// <summary>
/// Asks the server for a sign of life and measures how long it takes. Nothing else notices a connection that has died.
/// Times are seconds of the frame clock.
/// </summary>
public sealed class HeartBeat(BaseDelegate? onTimeOut)
{
    const int interval = 3;

    /// <summary>Requests without an answer after which the connection counts as lost.</summary>
    const int tryTime = 3;

    readonly Clock clock = App.Current.Clock;
    float lastUpdateTime, lastwaitTimeResetTime;
    bool shouldResetData;
    int pingValue;

    public void Start()
    {
        NetworkEventManager.Instance.RegisterEventHandler(EProtocol.HeartbeatRsp, OnGetHeartBeatRsp);
        shouldResetData = true;
        lastUpdateTime = 0;
    }

    public void Stop()
    {
        NetworkEventManager.Instance.RemoveEventHandler(EProtocol.HeartbeatRsp, OnGetHeartBeatRsp);
        OpResLoadManager.Instance.SetOpResDownState(false);
    }

    /// <summary>The step of each frame, behind the answers that came in it.</summary>
    public void OnProcess()
    {
        if (shouldResetData) ResetTimeout();
        if (clock.Time - lastUpdateTime >= interval) SendHeartBeat();
    }

    public void SendHeartBeat()
    {
        if (clock.Time - lastwaitTimeResetTime > interval * tryTime && onTimeOut != null)
        {
            onTimeOut();
            return;
        }
        var request = new HeartbeatReq { timestamp = (ulong)Help.GetCurrentTimeStamp() };
        NetworkManager.Instance.SendMessageToServer(new PackageForSend(EProtocol.HeartbeatReq, ProtobufTool.PSerialize(request)));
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
        lastwaitTimeResetTime = clock.Time;
        NetworkStateManager.Instance.pingValue = pingValue;
    }
}
