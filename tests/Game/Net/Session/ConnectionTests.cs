/*
 * Tests the connection from the connect call to the message handlers, mostly on a ConnectedGame,
 * whose simulated network lets a test drop, inspect and inject traffic. Time passes only when a
 * test steps the game in frames of 0.1 seconds, so what is checked before and after a step shows
 * which frame did the work. Managers are reached through their Instance properties, so a game or
 * stage has to exist before they are used.
 */
using System.Net.Sockets;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.Protocol;
using Vorn.UI;

namespace Vorn.Game.Tests;

public class ConnectionTests
{
    /// <summary>
    /// Fits the 16 bits that a packet has for an id. EProtocol has no name for it, so error texts
    /// show the number.
    /// </summary>
    const int TestMessageId = 60_001;

    [Fact]
    public void Each_connect_reports_its_own_result_and_its_callback_may_reconnect()
    {
        using var game = new ConnectedGame(connect: false);
        game.Network.IsDown = true;
        // The first attempt fails because the network is down. Its callback restores the network
        // and connects again from within, which must neither lose nor repeat a result: false comes
        // from the outer call, true from the inner one.
        NetworkManager.Instance.Connect("game.example", 7000, false, connected =>
        {
            game.Results.Add(connected);
            game.Network.IsDown = false;
            game.Connect();
        });
        game.Step();
        Assert.Equal([false, true], game.Results);
        Assert.Single(game.Stage.Lines, line => line.Text == "未启动");

        // Connecting while connected reports true at once but opens no second link.
        game.Connect();
        Assert.Equal([false, true, true], game.Results);
        Assert.Single(game.Links);
        var manager = NetworkManager.Instance;
        Assert.Equal(("game.example", 7000, false), (manager.DomainNameOrIP, manager.Port, manager.IsIp));
    }

    [Fact]
    public void Abandoned_connect_leaves_no_connection()
    {
        using var game = new ConnectedGame(connect: false);
        NetworkManager.Instance.Connect("old.example", 7000, false, game.Results.Add);
        // Disconnects before a frame has passed. The link still comes up afterwards, so it must be
        // closed then, without running the callback.
        NetworkManager.Instance.Disconnect();
        game.Step();
        Assert.True(Assert.Single(game.Links).IsClosed);
        Assert.False(NetworkManager.Instance.IsConnect);
        Assert.Empty(game.Results);
    }

    [Fact]
    public void Client_can_adopt_an_existing_link()
    {
        using var game = new ConnectedGame(connect: false);
        var client = new TCPClient(game.Network, game.Stage.App.Log, new BodyPool(), "game.example", 7000, false);
        client.ReConnect(game.Results.Add);
        client.ReconnectCallback(Task.FromResult(game.Network.Connect("", 0, false)));
        // A task without a link counts as a failed attempt and reports false through the callback
        // given to ReConnect.
        client.ReconnectCallback(Task.FromResult<ILink?>(null));
        Assert.Equal([true, true, false], game.Results);
        // A failed task must not throw here; it leads to a message box.
        client.ReconnectCallback(Task.FromException<ILink?>(new SocketException()));
        Assert.NotNull(MsgBoxManager.Instance.Request);
        client.Close();
        Assert.All(game.Links, link => Assert.True(link.IsClosed));
    }

    [Fact]
    public void Only_sent_packets_consume_sequence_numbers()
    {
        using var game = new ConnectedGame();
        // More than 65,536 packets, so the 16-bit sequence number wraps around to 0 during the
        // test.
        for (var i = 0; i < 70_000; i++) NetworkEventManager.Instance.PostNetworkEvent(TestMessageId, null);
        // With the six header bytes this makes 32,768 bytes, one more than is accepted, so it logs
        // an error and takes no number. The next body is one byte shorter, gives 32,767 and is
        // sent.
        NetworkManager.Instance.SendMessageToServer(new PackageForSend(TestMessageId, new byte[32_762]));
        NetworkManager.Instance.SendMessageToServer(new PackageForSend(TestMessageId, new byte[32_761]));
        game.Step();

        var packets = game.Sent.ConvertAll(sent => sent.Packet);
        // Bytes 2 and 3 hold the sequence number in big-endian order. Any gap left by the refused
        // packet would show here.
        for (var i = 0; i < packets.Count; i++) Assert.Equal((ushort)i, packets[i][2] << 8 | packets[i][3]);
        Assert.Equal(70_000, packets.Count(packet => packet.Length == 6));
        Assert.Single(packets, packet => packet.Length == 32_767);
        Assert.Single(game.Stage.Errors);

        NetworkManager.Instance.Disconnect();
        NetworkEventManager.Instance.PostNetworkEvent(TestMessageId, null);
        // The message posted after disconnecting takes no number either, and disconnecting doesn't
        // reset the counter.
        Assert.Equal((ushort)packets.Count, NetworkManager.Instance.GetCurrentMessageID());
    }

    /// <summary>
    /// The second value is the number of messages handled per frame: 4 while a map is running, 60
    /// otherwise.
    /// </summary>
    [Theory]
    [InlineData(true, 4)]
    [InlineData(false, 60)]
    public void Burst_is_received_at_once_and_handled_in_order(bool isRunning, int budget)
    {
        using var game = new ConnectedGame();
        if (isRunning) EmptyMap.Start();
        var seen = new List<int>();
        NetworkEventManager.Instance.RegisterEventHandler(
            TestMessageId, (int _, byte[] body) => seen.Add(BitConverter.ToInt32(body)));
        for (var i = 0; i < 10_000; i++) game.SendToGame((EProtocol)TestMessageId, BitConverter.GetBytes(i));
        game.Step();
        // All 10,000 messages are taken off the link in one frame, but only the budget is handled;
        // the others wait in the cache.
        Assert.Equal((budget, 10_000 - budget), (seen.Count, NetworkManager.Instance.GetCacheMessageCount()));

        // Messages already received are handled even after disconnecting.
        NetworkManager.Instance.Disconnect();
        // Enough frames for the rest: with a budget of 60, 9,940 messages remain and need 166
        // frames, and 10,000 / 60 + 1 gives 167.
        game.Step((10_000 / budget + 1) * 0.1);
        Assert.Equal(Enumerable.Range(0, 10_000), seen);
    }

    [Fact]
    public void Handlers_run_in_order_with_framework_handlers_first()
    {
        using var game = new ConnectedGame();
        var calls = new List<string>();
        void First(int id, byte[] body) => calls.Add($"first {body[0]}");
        void Second(int id, byte[] body) => calls.Add($"second {body[0]}");
        void Script(int id, ByteArray body)
        {
            calls.Add($"script {body.Data[body.Position]}");
            // Moves the read position to show that each script handler starts at the beginning of
            // the body. With a shared position the second call would not find this byte.
            body.Position++;
        }

        var table = NetworkEventManager.Instance;
        table.RegisterEventHandler(TestMessageId, Script);
        // Registering a handler twice makes it run twice, and removing it takes away one
        // registration: "script 1" appears twice, "script 2" once.
        table.RegisterEventHandler(TestMessageId, Script);
        table.RegisterEventHandler(TestMessageId, First);
        table.RegisterEventHandler(TestMessageId, Second);
        table.InvokeCallBack(TestMessageId, [1]);
        table.RemoveEventHandler(TestMessageId, First);
        table.RemoveEventHandler(TestMessageId, Script);
        table.InvokeCallBack(TestMessageId, [2]);
        // Drops the handlers that take a ByteArray and keeps those that take a byte array, so only
        // "second 3" follows.
        table.ResetLuaEvent();
        table.InvokeCallBack(TestMessageId, [3]);
        Assert.Equal(["first 1", "second 1", "script 1", "script 1", "second 2", "script 2", "second 3"], calls);
    }

    [Fact]
    public void Handler_exception_drops_its_message_and_defers_the_rest_to_the_next_frame()
    {
        using var game = new ConnectedGame();
        var seen = new List<int>();
        NetworkEventManager.Instance.RegisterEventHandler(TestMessageId, (int _, byte[] body) =>
        {
            seen.Add(body[0]);
            if (body[0] == 1) throw new InvalidOperationException("no such actor");
        });
        // Turns off the automatic heartbeat reply, so that the broken one below is the only one.
        game.SetResponse(EProtocol.HeartbeatReq, static () => null);
        game.Step();
        // Read as a protobuf tag, 15 has wire type 7 (15 & 7), which the format doesn't define, so
        // decoding fails.
        game.SendToGame(EProtocol.HeartbeatRsp, 15);
        foreach (var number in (byte[])[0, 1, 2]) game.SendToGame((EProtocol)TestMessageId, number);
        game.Step();
        // The broken heartbeat reply doesn't hold up the others, but the exception for message 1
        // ends handling for this frame. Message 2 comes in the next one, and 1 is not repeated.
        Assert.Equal([0, 1], seen);
        game.Step();
        Assert.Equal([0, 1, 2], seen);
        Assert.Collection(
            game.Stage.Errors,
            text => Assert.StartsWith("Message HeartbeatRsp failed: BrokenMessageException", text),
            text => Assert.Equal("Message 60001 failed: InvalidOperationException: no such actor", text));
    }

    /// <summary>
    /// In the first case {0} becomes "{1}", which must not be replaced again by "5". The second is
    /// no valid format for string.Format, and has to pass through unchanged.
    /// </summary>
    [Theory]
    [InlineData("#add {0} {1}", "#add {1} 5")]
    [InlineData("#add {0,100000000} {", "#add {0,100000000} {")]
    public void GM_command_has_its_placeholders_replaced_as_plain_text(string format, string text)
    {
        using var game = new ConnectedGame();
        StaticModuleFunc.SendGMCommand(format, "{1}", "5");
        game.Step();
        // The body starts after six bytes: length, sequence number and id, two bytes each.
        var packet = game.Sent.Single(static sent => sent.Id == EProtocol.ChannelChatReq).Packet;
        Assert.Equal(text, MessageCodec.Decode<ChannelChatReq>(packet.AsSpan(6)).content?.text);
    }

    [Fact]
    public void Methods_are_invoked_by_name_on_one_instance_per_class()
    {
        using var stage = new GameStage();
        Assert.True(ReflectionTool.Instance.ReflectMethod(nameof(PingMethod), nameof(PingMethod.CheckIsAllDone)));
        ReflectionTool.Instance.ReflectMethod(nameof(PingMethod), nameof(PingMethod.AddPing), "127.0.0.1", 1);
        // AddPing has left a ping that isn't done, so false proves that both calls reached the
        // same instance. Unknown classes and methods below also give false instead of throwing.
        Assert.False(ReflectionTool.Instance.ReflectMethod(nameof(PingMethod), nameof(PingMethod.CheckIsAllDone)));
        Assert.False(ReflectionTool.Instance.ReflectMethod("NoSuchClass", "Clear"));
        Assert.False(ReflectionTool.Instance.ReflectMethod(nameof(PingMethod), "NoSuchMethod"));
    }
}
