using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Net;

/// <summary>
/// The connection to the game server and the messages that wait for the game. The network's threads bring them in; the main
/// thread does all else.
/// </summary>
public sealed class NetworkPipeline
{
    /// <summary>Messages a frame while a scene runs, so that many at once don't hold up the picture.</summary>
    public const int NET_MESSAGE_DEAL_COUNT = 4;

    const int IdleDealCount = 60;

    readonly INetwork network;
    readonly Log log;
    readonly Func<bool> isPaused;
    readonly BodyPool bodies = new();
    readonly MessageQueues<PackageForReceive> receiveMessageQueues = new();

    /// <summary>The body of the newest heart-beat reply: older ones are of no use.</summary>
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

    /// <summary>Also after the server has gone: only the heart-beat notices that.</summary>
    public bool IsConnect => connect is { IsConnected: true };

    /// <param name="callback">Gets the result within <see cref="OnProcess"/>, unless <see cref="Close"/> comes first.</param>
    public void Connect(string host, int port, bool isIp, BaseDelegate<bool> callback)
    {
        makeClient = () => new TCPClient(network, log, bodies, host, port, isIp);
        Reconnect(callback);
    }

    /// <summary>Connects to the last target again. Without one, nothing happens.</summary>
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

    /// <summary>What has come already stays. A connect that is under way is forgotten.</summary>
    public void Close()
    {
        if (IsConnect) log.Info("CLOSE Socket");
        connect?.Close();
        connect = null;
        connectCallBack = null;
        heartBeatReceive = null;
    }

    public int GetCacheMessageCount() => receiveMessageQueues.Count;

    /// <summary>Takes a message on the thread that read it.</summary>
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
                // The others tell of a world that the server is about to describe anew.
                receiveMessageQueues.Clear();
                break;
        }
        receiveMessageQueues.Enqueue(new PackageForReceive((EProtocol)id, body));
    }

    /// <summary>
    /// Once a frame: hands a few messages to their handlers, then the result of a connect to whoever waits for it.
    /// </summary>
    public void OnProcess()
    {
        var limit = LevelManager.Instance.IsRunning ? NET_MESSAGE_DEAL_COUNT : IdleDealCount;
        var count = Math.Min(limit, GetCacheMessageCount());
        if (Interlocked.Exchange(ref heartBeatReceive, null) is { } reply) Dispatch(new(EProtocol.HeartbeatRsp, reply));
        for (; count > 0; count--)
        {
            // The network's threads may have emptied the queue meanwhile.
            if (!receiveMessageQueues.TryDequeue(out var message) || !Dispatch(message)) break;
        }

        if (connectCallBack is not { } callback || connect is not { IsDecided: true }) return;
        // Forgotten first, as it may connect anew.
        connectCallBack = null;
        callback(IsConnect);
    }

    /// <returns>Whether all handlers got through. One that fails ends the work of this frame, not the game.</returns>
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
