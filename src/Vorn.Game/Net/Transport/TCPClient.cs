using System.Net.Sockets;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Net;

/// <summary>A single connection attempt and the resulting connection.</summary>
public sealed class TCPClient
{
    readonly INetwork network;
    readonly Log log;
    readonly BodyPool bodies;
    readonly string host;
    readonly int serverPort;
    readonly bool useIP;
    readonly Lock locker = new();
    ProtoHandler? protoHandler;
    bool closed;
    volatile bool connected, connectFinished;
    BaseDelegate<bool>? reconnected;

    internal TCPClient(INetwork network, Log log, BodyPool bodies, string host, int port, bool isIp)
    {
        this.network = network;
        this.log = log;
        this.bodies = bodies;
        this.host = host;
        serverPort = port;
        useIP = isIp;
    }

    /// <summary>Raised with each message's id and body, on the network thread that read it.</summary>
    public event BaseDelegate<int, byte[]>? messageReceived;

    /// <summary>True after a successful <see cref="Connect"/>, even if the connection is lost later.</summary>
    public bool IsConnected => connected;

    /// <summary>True once <see cref="Connect"/> has succeeded or failed.</summary>
    public bool IsDecided => connectFinished;

    /// <summary>Blocks until the connection succeeds or fails.</summary>
    public bool Connect()
    {
        try
        {
            connected = network.Connect(host, serverPort, useIP) is { } link && AttachLink(link);
        }
        catch (Exception e)
        {
            var error = (e as SocketException)?.SocketErrorCode;
            log.Warning(error == SocketError.ConnectionRefused ? "未启动" : $"Socket链接出错:{error?.ToString() ?? e.Message}");
        }
        connectFinished = true;
        return connected;
    }

    /// <summary>Like <see cref="Connect"/>, but passes the result to a callback.</summary>
    public void ReConnect(BaseDelegate<bool> callback)
    {
        reconnected = callback;
        callback(Connect());
    }

    /// <summary>Adopts the link of a connect started by the main thread, and calls the reconnect callback again.</summary>
    internal void ReconnectCallback(Task<ILink?>? connecting)
    {
        if (connecting == null) return;
        try
        {
            connected = connecting.GetAwaiter().GetResult() is { } link && AttachLink(link);
            if (!connected) log.Warning("Socket重连不成功");
            reconnected?.Invoke(connected);
        }
        catch (SocketException e)
        {
            NetworkStateManager.Instance.OnNetworkGotError(e);
        }
    }

    public void StartReceive()
    {
        if (protoHandler is { } handler) handler.Start();
        else log.Warning("protoHandler 未初始化,无法接收");
    }

    public void Send(byte[] packet)
    {
        if (protoHandler is { } handler) handler.Send(packet);
        else log.Warning("protoHandler 未初始化，无法发送");
    }

    /// <summary>Also cancels a pending connect: that connection is closed as soon as it is established.</summary>
    public void Close()
    {
        lock (locker)
        {
            closed = true;
            protoHandler?.Close();
            protoHandler = null;
        }
    }

    bool AttachLink(ILink link)
    {
        lock (locker)
        {
            protoHandler?.Close();
            protoHandler = new ProtoHandler(link, log, bodies, (id, body) => messageReceived?.Invoke(id, body));
            if (closed) Close();
            else network.Run(StartReceive);
            return !closed;
        }
    }
}
