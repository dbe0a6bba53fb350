/*
 * Checks how the game keeps, loses and resumes its server connection, from heartbeats to the
 * return to login. Each test builds a ConnectedGame, scripts replies or breaks a link, steps the
 * game's time, and then inspects the links, the requests sent, the watched notices and the message
 * box. The managers are singletons, so a test reads and changes the same state as the game.
 * Replies and watched notices have to be set up before the failure that leads to them.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Game.Tests;

public class ReconnectTests
{
    /// <summary>
    /// Larger than 32 bits can hold, so a role id cut short on its way to DBID would fail the
    /// comparison.
    /// </summary>
    const long Role = 4_000_000_000_001;

    /// <summary>
    /// Null when no box is requested, which is how the tests tell whether the player is being
    /// prompted.
    /// </summary>
    static string? Box => MsgBoxManager.Instance.Request?.title;

    [Fact]
    public void Heartbeats_keep_the_connection_alive_and_measure_ping()
    {
        using var game = new ConnectedGame();
        game.Step(60);
        Assert.Single(game.Links);
        var times = game.TimesOf(EProtocol.HeartbeatReq).ToList();
        // One heartbeat every 3 seconds makes about 20 in 60 seconds; the range allows for one
        // more or less at the edges.
        Assert.InRange(times.Count, 19, 21);
        Assert.All(times.Zip(times.Skip(1)), pair => Assert.InRange(pair.Second - pair.First, 2.9, 3.2));
        Assert.Equal(100, NetworkStateManager.Instance.pingValue);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Silent_link_is_detected_in_9_to_12_seconds(bool isReconnectAllowed)
    {
        using var game = new ConnectedGame();
        NetworkManager.Instance.SetNeedReconnectState(isReconnectAllowed);
        // A null response leaves the request unanswered while the link itself stays open, so only
        // the missing replies can reveal the failure.
        game.SetResponse(EProtocol.HeartbeatReq, static () => null);
        var start = game.Now;
        game.StepUntil(() => game.Links[0].IsClosed);
        Assert.InRange(game.Now - start, 9, 12.3);
        game.Step(10);
        Assert.Equal(isReconnectAllowed ? 2 : 1, game.Links.Count);
        Assert.Equal(isReconnectAllowed ? 1 : 0, game.TimesOf(EProtocol.ReconnectReq).Count());
    }

    [Fact]
    public void Returning_to_the_login_clears_the_reconnect_overlay()
    {
        using var game = new ConnectedGame();
        var overlay = MainUpdate.Instance.AddComponent<UI.ReconnectTipView>();
        // Without a reply the reconnect stays pending, so its tip is still showing when the
        // account is reset.
        game.SetResponse(EProtocol.ReconnectReq, static () => null);
        NetworkStateManager.Instance.TryReconnect();
        game.Step(1);
        Assert.True(overlay is { Enabled: true, reconnectTip: not null });
        MainUpdate.Instance.ResetAccount(true);
        MainUpdate.Instance.HideConnectTip();
        MainUpdate.Instance.ShowConnecting("connecting", 0);
        game.Step();
        Assert.Equal((true, "connecting", null), (overlay.Enabled, overlay.DueConnectTip, overlay.reconnectTip));
    }

    [Fact]
    public void Signing_out_drops_the_messages_that_are_still_queued()
    {
        using var game = new ConnectedGame();
        for (var i = 0; i < 100; i++) game.SendToGame(new RoleListRsp());
        game.Step();
        // Proves that one step can't handle all 100 messages; with an empty queue the check after
        // the reset would show nothing.
        Assert.NotEqual(0, NetworkManager.Instance.GetCacheMessageCount());
        MainUpdate.Instance.ResetAccount(true);
        Assert.Equal(0, NetworkManager.Instance.GetCacheMessageCount());
    }

    // Response codes, request times (seconds since the first request), and the outcome.
    [Theory]
    [InlineData("", "0", "RECONNECT_SUCCEED")]
    [InlineData("0", "0", "RECONNECT_SUCCEED")]
    [InlineData("7", "0", "RECONNECT_SUCCEED")]
    [InlineData("3 3 0", "0 5 10", "RECONNECT_SUCCEED")]
    [InlineData("3 3 3", "0 5 10", "box")]
    [InlineData("1", "0", "box")]
    [InlineData("none", "0", "box")]
    [InlineData("nonsense", "0", "box")]
    public void Session_is_resumed_or_the_player_returns_to_login(string codes, string requests, string end)
    {
        using var game = new ConnectedGame();
        UserDataManager.Instance.Session = "old";
        game.Watch(NoticeCommand.RECONNECT_SUCCEED, NoticeCommand.ReEnterLoginScene);
        // Splitting "" yields one empty string, so that case still answers one request, with
        // errCode left unset rather than set to 0.
        var left = new Queue<string>(codes.Split(' '));
        game.SetResponse(EProtocol.ReconnectReq, () =>
        {
            var code = left.Dequeue();
            // "nonsense" also starts with 'n', so the malformed reply goes out here and the next
            // line then withholds the regular one.
            if (code == "nonsense") game.SendToGame(EProtocol.ReconnectRsp, 15);
            if (code.StartsWith('n')) return null;
            var response = new ReconnectRsp { playerId = Role };
            if (code.Length > 0) response.errCode = code[0] - '0';
            return response;
        });
        game.Links[0].End(LinkFailure.Closed);
        game.Step(30);

        // Each request takes one code, so an empty queue means that the game asked as often as
        // scripted: "3 3 3" allows three attempts before the box.
        Assert.Empty(left);
        var times = game.TimesOf(EProtocol.ReconnectReq).ToList();
        // The cast truncates, so 0.01 is added to keep a request at 4.995 seconds from counting as
        // 4 instead of 5.
        Assert.Equal(requests, string.Join(" ", times.Select(time => (int)(time - times[0] + 0.01))));
        // Skips the 6-byte packet header (length, index, id) and the 2 bytes of field tag and
        // string length, leaving just the session text.
        Assert.Equal("old"u8, game.Sent.First(sent => sent.Id == EProtocol.ReconnectReq).Packet.AsSpan(8));
        var isResumed = end != "box";
        Assert.Equal((isResumed ? Role : 0, !isResumed), (UserDataManager.Instance.DBID, Box != null));
        // The return to login is announced only after the box is closed, so this has to precede
        // the check of the commands.
        if (!isResumed) MsgBoxManager.Instance.CloseWithResult(1);
        Assert.Equal([isResumed ? end : NoticeCommand.ReEnterLoginScene], game.Commands);
        Assert.Equal(isResumed, NetworkManager.Instance.IsConnect);
    }

    [Theory]
    [InlineData(0, 600_000)]
    [InlineData(1 << 20, 40)]
    public void Server_that_floods_the_game_is_disconnected_and_the_session_resumed(int length, int count)
    {
        using var game = new ConnectedGame();
        game.Watch(NoticeCommand.RECONNECT_SUCCEED);
        game.SetResponse(EProtocol.ReconnectReq, static () => new ReconnectRsp { playerId = Role });
        // The 1 MiB body gets 32 sizes of 32,768, which add up to its 1,048,576 bytes; the empty
        // body gets none.
        var message = Packet.Of(
            (int)EProtocol.ChannelChatMsgRsp, new byte[length], [.. Enumerable.Repeat(1 << 15, length >> 15)]);
        // Written in one go, so that the whole flood is waiting before the single step in which
        // the game must cut the link.
        game.Links[0].Write(Enumerable.Repeat(message, count).SelectMany(static bytes => bytes).ToArray());
        game.Step();
        Assert.True(game.Links[0].IsClosed);
        Assert.InRange(NetworkManager.Instance.GetCacheMessageCount(), 0, 10);
        game.Step(15);
        Assert.Equal([NoticeCommand.RECONNECT_SUCCEED], game.Commands);
        Assert.Equal((2, Role), (game.Links.Count, UserDataManager.Instance.DBID));
    }

    [Fact]
    public void Pending_reconnect_timeout_does_not_affect_the_next_sign_in()
    {
        using var game = new ConnectedGame();
        game.Links[0].End(LinkFailure.Silent);
        game.StepUntil(() => game.TimesOf(EProtocol.ReconnectReq).Any());
        NetworkStateManager.Instance.TryReconnect();
        game.Step();
        // The second call came while a reconnect was already waiting for its reply, and must not
        // open a third link.
        Assert.Equal(2, game.Links.Count);

        NetworkManager.Instance.Disconnect();
        game.Connect();
        // Longer than the 5 seconds after which an unanswered reconnect is given up, so a leftover
        // timeout would show its box by now.
        game.Step(10);
        Assert.Null(Box);
        Assert.True(NetworkManager.Instance.IsConnect);
    }

    [Fact]
    public void Player_is_prompted_until_the_network_is_back()
    {
        using var game = new ConnectedGame();
        var device = (FakeDevice)game.Stage.App.Device;
        device.Connection = NetworkKind.None;
        game.Links[0].End(LinkFailure.Silent);
        game.Step(15);
        Assert.Equal(1, NetworkStateManager.Instance.CheckIfOffLine());
        // Confirming while offline brings the prompt back each time and opens no link.
        for (var i = 0; i < 3; i++) MsgBoxManager.Instance.CloseWithResult(1);
        Assert.NotNull(Box);
        Assert.Single(game.Links);
        device.Connection = NetworkKind.Other;
        MsgBoxManager.Instance.CloseWithResult(0);
        game.Step();
        Assert.Equal(2, game.Links.Count);
    }

    [Fact]
    public void Account_signed_in_elsewhere_reconnects_only_when_the_player_confirms()
    {
        using var game = new ConnectedGame();
        game.SendToGame(new RepeatLoginRsp { errCode = 1 });
        game.Step();
        Assert.NotNull(Box);
        game.Links[0].End(LinkFailure.Closed);
        // Elsewhere a closed link is replaced within this time, so a single link shows that
        // reconnecting is suspended.
        game.Step(30);
        Assert.Single(game.Links);

        MsgBoxManager.Instance.CloseWithResult(1);
        game.Connect();
        // Allows reconnecting again for the new connection, so the loss of the second link must
        // lead to a third.
        NetworkManager.Instance.SetNeedReconnectState(true);
        game.Links[1].End(LinkFailure.Closed);
        game.Step(15);
        Assert.Equal(3, game.Links.Count);
    }

    [Fact]
    public void Session_that_the_player_left_is_not_resumed()
    {
        using var game = new ConnectedGame();
        StaticModuleFunc.SetNeedReconnectState(false);
        StaticModuleFunc.ReEnterLoginScene();
        // As after a long pause.
        NetworkStateManager.Instance.TryReconnect();
        // One step is enough for a permitted reconnect to open its link, so a count of one means
        // that the attempt was refused.
        game.Step();
        Assert.Single(game.Links);
    }

    [Fact]
    public void Permanently_unreachable_server_returns_the_player_to_login()
    {
        using var game = new ConnectedGame();
        // Set before the link ends, so that no reconnect attempt can succeed first.
        game.Network.IsDown = true;
        game.Links[0].End(LinkFailure.Reset);
        game.Step(15);
        Assert.NotNull(Box);
        Assert.False(NetworkManager.Instance.IsConnect);
    }
}
