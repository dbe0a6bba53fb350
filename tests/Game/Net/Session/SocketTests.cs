/*
 * Drives the client's network manager against a loopback listener in the same process, and checks
 * the choice of the fastest server with pings that the test answers itself. The test thread plays
 * the client: Connect and WaitUntil call NetworkManager.Update over and over until the awaited
 * result has come in. Echo plays the server, on a second thread in the message test.
 * NetworkManager is a singleton shared between tests, so Dispose disconnects it before the stage
 * and the listener go.
 */
using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Game.Tests;

/// <summary>The session on real sockets and threads.</summary>
public sealed class SocketTests : IDisposable
{
    /// <summary>
    /// Has to fit the unsigned 16-bit id field that Echo reads; 60001 is below 65535 but would turn
    /// negative in a signed short.
    /// </summary>
    const int TestMessageId = 60_001;

    /// <summary>
    /// Port 0 lets the system pick a free port, which Port can read only once the listener has
    /// started.
    /// </summary>
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly GameStage stage = new();

    public SocketTests() => listener.Start();

    int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    [Theory]
    [InlineData("127.0.0.1", true)]
    [InlineData("127.0.0.1", false)]
    public void Messages_travel_both_ways_intact_and_in_order(string host, bool isIp)
    {
        const int Count = 2000;
        var seen = new List<int>();
        NetworkEventManager.Instance.RegisterEventHandler(
            TestMessageId, (int _, byte[] body) => seen.Add(BitConverter.ToInt32(body)));
        Assert.True(Connect(host, isIp));
        using var server = listener.AcceptTcpClient();
        var echo = new Thread(() => Echo(server.GetStream(), Count));
        echo.Start();
        for (var i = 0; i < Count; i++)
        {
            var body = new byte[1000];
            BitConverter.TryWriteBytes(body, i);
            NetworkManager.Instance.SendMessageToServer(new PackageForSend(TestMessageId, body));
        }
        WaitUntil(() => seen.Count == Count);
        Assert.Equal(Enumerable.Range(0, Count), seen);
        echo.Join();

        // A server-side close raises no event; only the heartbeat detects it.
        server.Dispose();
        // Gives the close time to reach the client, so that the Update below would have something
        // to react to.
        Thread.Sleep(20);
        NetworkManager.Instance.Update();
        Assert.True(NetworkManager.Instance.IsConnect);
        NetworkManager.Instance.Disconnect();
        Assert.False(NetworkManager.Instance.IsConnect);
        Assert.Empty(stage.Errors);
    }

    [Theory]
    [InlineData("127.0.0.1", "未启动")]
    [InlineData("no address", "Socket链接出错:An invalid IP address was specified.")]
    public void Unreachable_server_is_reported(string host, string reason)
    {
        listener.Stop();
        // The numeric address fails because nothing listens any more; the other text already fails
        // when it is parsed as an IP address.
        Assert.False(Connect(host, isIp: true));
        Assert.Single(stage.Lines, line => line.Text == reason);
    }

    [Fact]
    public void Nearest_server_is_the_first_with_the_lowest_ping()
    {
        var echoes = new Dictionary<string, TaskCompletionSource<long>>();
        // Each ping is a task that the test completes by address, so the answers arrive in a
        // chosen order without a network.
        var method = new PingMethod(address => (echoes[address] = new()).Task);
        foreach (var address in (string[])["a", "b", "c", "d"]) method.AddPing(address, 1);
        method.Start();
        Assert.Null(method.GetFastestPingInfo());
        echoes["a"].SetResult(40);
        echoes["b"].SetResult(25);
        echoes["c"].SetResult(25);
        // b and c tie at 25, and the earlier one wins.
        Assert.Equal("b", method.GetFastestPingInfo()?.ip);
        Assert.False(method.CheckIsAllDone());
        // d never answers. The timeout ends the round without it, and from then on no fastest
        // server is offered.
        method.TimeoutHandler(1);
        Assert.True(method.CheckIsAllDone());
        Assert.Null(method.GetFastestPingInfo());
    }

    public void Dispose()
    {
        NetworkManager.Instance.Disconnect();
        stage.Dispose();
        listener.Dispose();
    }

    /// <summary>Echoes the bodies of the given number of packets, each split into three parts.</summary>
    static void Echo(NetworkStream stream, int count)
    {
        var head = new byte[6];
        while (count > 0)
        {
            stream.ReadExactly(head);
            // The length counts the four header bytes after itself plus the body, so 1004 means a
            // body of 1000 bytes.
            var body = new byte[BinaryPrimitives.ReadUInt16BigEndian(head) - 4];
            stream.ReadExactly(body);
            // The body has been read by now, so skipping a foreign message leaves the stream at
            // the start of the next packet.
            if (BinaryPrimitives.ReadUInt16BigEndian(head.AsSpan(4)) != TestMessageId) continue;
            stream.Write(Packet.Of(TestMessageId, body, 1, 500));
            count--;
        }
    }

    bool Connect(string host, bool isIp)
    {
        // Null means that no answer has come yet, which a plain bool couldn't tell from a failed
        // connection.
        bool? result = null;
        NetworkManager.Instance.Connect(host, Port, isIp, connected => result = connected);
        WaitUntil(() => result != null);
        return result == true;
    }

    /// <summary>
    /// The condition runs on the calling thread after each Update, and the test fails if it doesn't
    /// hold within three minutes.
    /// </summary>
    static void WaitUntil(Func<bool> condition) => Assert.True(SpinWait.SpinUntil(() =>
    {
        NetworkManager.Instance.Update();
        return condition();
    }, TimeSpan.FromMinutes(3)));
}
