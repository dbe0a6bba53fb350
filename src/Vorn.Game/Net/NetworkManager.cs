using System.Runtime.CompilerServices;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Net;

/// <summary>
/// What the game and the scripts know of the game server: a connection that is open or not, and messages to send. Main
/// thread only.
/// </summary>
public sealed class NetworkManager
{
    readonly Log log = App.Current.Log;
    readonly NetworkPipeline pipeline;
    HeartBeat? heartBeat;
    bool needReconnect;
    ushort currentMessageId;

    public NetworkManager()
    {
        // Asked on other threads, where the root has no instance.
        var root = MainUpdate.Instance;
        pipeline = new NetworkPipeline(Shared.Of<NetworkChoice>().Network, log, () => root.bPause);
    }

    [ForScripts]
    public static NetworkManager Instance => Shared.Of<NetworkManager>();

    /// <summary>The target of the last <see cref="Connect"/>, for another try.</summary>
    [ForScripts]
    public string DomainNameOrIP { get; private set; } = "";

    [ForScripts]
    public int Port { get; private set; }

    [ForScripts]
    public bool IsIp { get; private set; }

    public bool IsConnect => pipeline.IsConnect;

    public void Init() => NotificationManager.Instance.AddMessage(ENotificationInfo.ShowReconnectTips, OnShowReconnectTips);

    /// <summary>The step of each frame.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        pipeline.OnProcess();
        heartBeat?.OnProcess();
    }

    public void Destroy()
    {
        NotificationManager.Instance.RemoveMessage(ENotificationInfo.ShowReconnectTips, OnShowReconnectTips);
        pipeline.Close();
        Shared.Forget<NetworkManager>();
    }

    /// <param name="isIp">The host is an address, not a name.</param>
    public void Connect(string host, int port, bool isIp, BaseDelegate<bool>? callback)
    {
        (DomainNameOrIP, Port, IsIp) = (host, port, isIp);
        if (IsConnect)
        {
            callback?.Invoke(true);
            log.Warning("socket已连接,请先断开socket");
            return;
        }
        NetworkStateManager.Instance.ForgetRepeatLogin();
        pipeline.Connect(host, port, isIp, connected => OnConnected(connected, callback));
    }

    /// <summary>
    /// Opens the connection to the same server anew, if the scripts allow it; if not, it is closed and nobody is called.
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

    public void OnApplicationQuit() => Disconnect();

    /// <summary>Whether a lost connection may be opened again.</summary>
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

    /// <summary>While there is no connection, the message is dropped and nobody is told.</summary>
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

    public void SendMessageToVirtualServer(PackageForSend _) { }

    /// <summary>The number of the next packet. They run on through all connections, and after the last comes 0.</summary>
    public ushort GetCurrentMessageID() => currentMessageId++;

    /// <summary>Messages that wait to be handled.</summary>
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
