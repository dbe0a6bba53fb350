using System.Net.Sockets;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Net;

/// <summary>One attempt to reach a server, and the connection that comes of it.</summary>
public sealed class TCPClient
{
    readonly INetwork network;
    readonly Log log;
    readonly BodyPool bodies;
    readonly string host;
    readonly int sevPort;
    readonly bool useIP;
    readonly Lock locker = new();
    ProtoHandler? protoHandler;
    bool closed;
    volatile bool connected, decided;
    BaseDelegate<bool>? reconnected;

    internal TCPClient(INetwork network, Log log, BodyPool bodies, string host, int port, bool isIp)
    {
        this.network = network;
        this.log = log;
        this.bodies = bodies;
        this.host = host;
        sevPort = port;
        useIP = isIp;
    }

    /// <summary>Gets the id and the body of each message, on the thread that read it.</summary>
    public event BaseDelegate<int, byte[]>? messageReceived;

    /// <summary>From a successful <see cref="Connect"/> on, whatever became of the connection.</summary>
    public bool IsConnected => connected;

    /// <summary><see cref="Connect"/> has come to an end.</summary>
    public bool IsDecided => decided;

    /// <summary>Blocks until there is a connection or a reason why not.</summary>
    public bool Connect()
    {
        try
        {
            connected = network.Connect(host, sevPort, useIP) is { } link && Use(link);
        }
        catch (Exception e)
        {
            var error = (e as SocketException)?.SocketErrorCode;
            log.Warning(error == SocketError.ConnectionRefused ? "未启动" : $"Socket链接出错:{error?.ToString() ?? e.Message}");
        }
        decided = true;
        return connected;
    }

    /// <summary>As <see cref="Connect"/>, with the result for a callback.</summary>
    public void ReConnect(BaseDelegate<bool> callback)
    {
        reconnected = callback;
        callback(Connect());
    }

    /// <summary>Takes the link of a connect that the main thread has started by itself, and tells the callback again.</summary>
    internal void ReconnectCallback(Task<ILink?>? connecting)
    {
        if (connecting == null) return;
        try
        {
            connected = connecting.GetAwaiter().GetResult() is { } link && Use(link);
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

    /// <summary>Also ends a connect that is still under way: its connection is closed as soon as it stands.</summary>
    public void Close()
    {
        lock (locker)
        {
            closed = true;
            protoHandler?.Close();
            protoHandler = null;
        }
    }

    bool Use(ILink link)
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
