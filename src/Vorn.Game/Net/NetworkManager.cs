using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Protocol;
using Vorn.Script;

namespace Vorn.Net;

/// <summary>
/// The game's and the scripts' interface to the game server: connects, disconnects and sends messages.
/// Main thread only.
/// </summary>
public sealed class NetworkManager
{
    readonly Log log = App.Current.Log;
    readonly NetworkPipeline pipeline;
    readonly BusHandlers busHandlers;
    HeartBeat? heartBeat;
    bool needReconnect;
    ushort currentMessageId;

    public NetworkManager()
    {
        // Captured here because the callback runs on network threads, where MainUpdate.Instance is unavailable.
        var root = MainUpdate.Instance;
        pipeline = new NetworkPipeline(Shared.Of<NetworkChoice>().Network, log, () => root.bPause);
        busHandlers = new BusHandlers { Messages = [(ENotificationInfo.ShowReconnectTips, OnShowReconnectTips)] };
    }

    [ForScripts]
    public static NetworkManager Instance => Shared.Of<NetworkManager>();

    /// <summary>The host of the last <see cref="Connect"/>, kept for retries.</summary>
    [ForScripts]
    public string DomainNameOrIP { get; private set; } = "";

    [ForScripts]
    public int Port { get; private set; }

    [ForScripts]
    public bool IsIp { get; private set; }

    public bool IsConnect => pipeline.IsConnect;

    public void Init() => busHandlers.Register();

    /// <summary>Called every frame.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        pipeline.OnProcess();
        heartBeat?.OnProcess();
    }

    public void Destroy()
    {
        busHandlers.Remove();
        pipeline.Close();
        Shared.Forget<NetworkManager>();
    }

    /// <param name="isIp">True if the host is an IP address rather than a domain name.</param>
    public void Connect(string host, int port, bool isIp, BaseDelegate<bool>? callback)
    {
        DomainNameOrIP = host;
        Port = port;
        IsIp = isIp;

        if (IsConnect)
        {
            callback?.Invoke(true);
            log.Warning("socket已连接,请先断开socket");
            return;
        }
        NetworkStateManager.Instance.ClearRepeatLogin();
        pipeline.Connect(host, port, isIp, connected => OnConnected(connected, callback));
    }

    /// <summary>
    /// Disconnects, then reconnects to the same server if the scripts allow it. Otherwise the callback is never called.
    /// </summary>
    public void Reconnect(BaseDelegate<bool> callback)
    {
        Disconnect();
        if (needReconnect) pipeline.Reconnect(connected => OnConnected(connected, callback));
    }

    public void Disconnect()
    {
        log.Info("主动断开连接");
        StopHeartBeat();
        pipeline.Close();
        NetworkStateManager.Instance.StopCheckIsNetWorkOffline();
    }

    /// <summary>Also drops the messages not yet dispatched: a queued map change would take over the login screen.</summary>
    internal void EndSession()
    {
        Disconnect();
        pipeline.DiscardMessages();
    }

    public void OnApplicationQuit() => Disconnect();

    /// <summary>Sets whether a lost connection may be reopened.</summary>
    public void SetNeedReconnectState(bool needReconnect) => this.needReconnect = needReconnect;

    public void StartHeartBeat()
    {
        StopHeartBeat();
        heartBeat = new HeartBeat(HeartBeatTimeout);
        heartBeat.Start();
    }

    public void HeartBeatTimeout()
    {
        if (heartBeat != null) NetworkStateManager.Instance.TryReconnect();
    }

    /// <summary>Silently drops the message when not connected.</summary>
    public void SendMessageToServer(PackageForSend package)
    {
        if (!IsConnect) return;
        if (package.ContentByte?.Length > PackageForSend.MaxBodyLength)
        {
            log.Error($"Message {package.ProtoID} is not sent: {package.ContentByte.Length} bytes don't fit in a packet.");
            return;
        }
        package.SetIndex(GetCurrentMessageID());
        pipeline.SendPackage(package);
    }

    /// <summary>Encodes and sends a message.</summary>
    internal void Send(EProtocol id, Message message) =>
        SendMessageToServer(new PackageForSend(id, ProtobufTool.PSerialize(message)));

    public void SendMessageToVirtualServer(PackageForSend _) { }

    /// <summary>Returns the next packet sequence number. It continues across connections and wraps to 0.</summary>
    public ushort GetCurrentMessageID() => currentMessageId++;

    /// <summary>The number of received messages not yet dispatched.</summary>
    public int GetCacheMessageCount() => pipeline.GetCacheMessageCount();

    public void ShowReconnectTip(string tip) => MainUpdate.Instance.ShowReconnectTipView(tip);

    public void HideReconnectTip() => MainUpdate.Instance.HideReconnectTipView();

    void OnConnected(bool connected, BaseDelegate<bool>? callback)
    {
        if (connected)
        {
            StartHeartBeat();
            NetworkStateManager.Instance.StartCheckIsNetWorkOffline();
        }
        callback?.Invoke(connected);
    }

    void StopHeartBeat()
    {
        heartBeat?.Stop();
        heartBeat = null;
    }

    void OnShowReconnectTips(int id, object? tip)
    {
        if (tip is string { Length: > 0 } text) ShowReconnectTip(text);
        else HideReconnectTip();
    }
}
