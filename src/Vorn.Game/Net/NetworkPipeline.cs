using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Net;

/// <summary>
/// Owns the game server connection and the queue of received messages. Network threads enqueue messages; everything else
/// runs on the main thread.
/// </summary>
public sealed class NetworkPipeline
{
    /// <summary>Messages dispatched per frame while a scene is running, so that a burst doesn't stall the frame.</summary>
    public const int NET_MESSAGE_DEAL_COUNT = 4;

    const int IdleDealCount = 60;

    /// <summary>In bytes. Entering a map queues less than a hundredth of this.</summary>
    const int MaxQueueSize = 32 << 20;

    /// <summary>Bytes that a queued message takes besides its body.</summary>
    const int MessageOverhead = 64;

    readonly INetwork network;
    readonly Log log;
    readonly Func<bool> isPaused;
    readonly BodyPool bodies = new();
    readonly MessageQueues<PackageForReceive> receiveMessageQueues =
        new(static message => message.byteArray.Length + MessageOverhead);

    /// <summary>The body of the latest heartbeat response; older responses are discarded.</summary>
    byte[]? heartBeatReceive;

    Func<TCPClient>? makeClient;
    TCPClient? connect;
    BaseDelegate<bool>? connectCallBack;

    internal NetworkPipeline(INetwork network, Log log, Func<bool> isPaused)
    {
        this.network = network;
        this.log = log;
        this.isPaused = isPaused;
    }

    /// <summary>Stays true after the server has gone away; only the heartbeat detects that.</summary>
    public bool IsConnect => connect is { IsConnected: true };

    /// <param name="callback">Called from <see cref="OnProcess"/>, unless <see cref="Close"/> is called first.</param>
    public void Connect(string host, int port, bool isIp, BaseDelegate<bool> callback)
    {
        makeClient = () => new TCPClient(network, log, bodies, host, port, isIp);
        Reconnect(callback);
    }

    /// <summary>Reconnects to the last host. Does nothing before the first <see cref="Connect"/>.</summary>
    public void Reconnect(BaseDelegate<bool> callback)
    {
        if (makeClient == null) return;
        connect?.Close();
        var client = connect = makeClient();
        client.messageReceived += RecievePackage;
        connectCallBack = callback;
        network.Run(() => client.Connect());
    }

    public void SendPackage(PackageForSend package) => connect?.Send(package.GetBytesForSend());

    /// <summary>Keeps messages that are already queued. Abandons a pending connect.</summary>
    public void Close()
    {
        if (IsConnect) log.Info("CLOSE Socket");
        connect?.Close();
        connect = null;
        connectCallBack = null;
        heartBeatReceive = null;
    }

    internal void DiscardMessages() => receiveMessageQueues.Clear();

    public int GetCacheMessageCount() => receiveMessageQueues.Count;

    /// <summary>Called on the network thread that read the message.</summary>
    /// <exception cref="InvalidDataException">The server sends too much; the connection must be closed.</exception>
    public void RecievePackage(int id, byte[] body) // sic
    {
        switch ((EProtocol)id)
        {
            case EProtocol.HeartbeatRsp:
                if (Interlocked.Exchange(ref heartBeatReceive, body) is { } older) bodies.Return(older);
                return;
            case EProtocol.SyncActorDamageRsp when isPaused():
                bodies.Return(body);
                return;
            case EProtocol.ReconnectRsp:
                // Queued messages are stale: the server is about to resend the world state.
                receiveMessageQueues.Clear();
                break;
        }
        if (receiveMessageQueues.Size > MaxQueueSize)
        {
            // Once the heartbeat notices the closed connection, the session is resumed and the server resends the world state.
            receiveMessageQueues.Clear();
            throw new InvalidDataException("messages arrive faster than the game can handle them");
        }
        receiveMessageQueues.Enqueue(new PackageForReceive((EProtocol)id, body));
    }

    /// <summary>
    /// Called every frame. Dispatches a limited number of messages, then reports the result of a finished connect.
    /// </summary>
    public void OnProcess()
    {
        var limit = LevelManager.Instance.IsRunning ? NET_MESSAGE_DEAL_COUNT : IdleDealCount;
        var count = Math.Min(limit, GetCacheMessageCount());
        if (Interlocked.Exchange(ref heartBeatReceive, null) is { } reply) Dispatch(new(EProtocol.HeartbeatRsp, reply));
        for (; count > 0; count--)
        {
            // A network thread may have cleared the queue in the meantime.
            if (!receiveMessageQueues.TryDequeue(out var message) || !Dispatch(message)) break;
        }

        if (connectCallBack is not { } callback || connect is not { IsDecided: true }) return;
        // Cleared before the call, because the callback may start a new connect.
        connectCallBack = null;
        callback(IsConnect);
    }

    /// <returns>False if a handler threw. The exception is logged and dispatching stops for this frame.</returns>
    bool Dispatch(PackageForReceive message)
    {
        try
        {
            NetworkEventManager.Instance.InvokeCallBack((int)message.ProtoID, message.byteArray);
            return true;
        }
        catch (Exception e)
        {
            var text = $"Message {message.ProtoID} failed: {e.GetType().Name}: {e.Message}";
            log.Write(new LogEntry(LogKind.Exception, text, e.StackTrace ?? ""));
            return false;
        }
        finally
        {
            bodies.Return(message.byteArray);
        }
    }
}
