using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Game.Tests;

public class ReconnectTests
{
    const long Role = 4_000_000_000_001;

    static string? Box => MsgBoxManager.Instance.Request?.title;

    [Fact]
    public void Heart_beats_keep_a_connection_and_tell_its_ping()
    {
        using var game = new ConnectedGame();
        game.Step(60);
        Assert.Single(game.Links);
        var times = game.TimesOf(EProtocol.HeartbeatReq).ToList();
        Assert.InRange(times.Count, 19, 21);
        Assert.All(times.Zip(times.Skip(1)), pair => Assert.InRange(pair.Second - pair.First, 2.9, 3.2));
        Assert.Equal(100, NetworkStateManager.Instance.pingValue);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Silence_is_noticed_in_9_to_12_seconds(bool isReconnectAllowed)
    {
        using var game = new ConnectedGame();
        NetworkManager.Instance.SetNeedReconnectState(isReconnectAllowed);
        game.Answer(EProtocol.HeartbeatReq, static () => null);
        var start = game.Now;
        while (!game.Links[0].IsClosed) game.Step();
        Assert.InRange(game.Now - start, 9, 12.3);
        game.Step(10);
        Assert.Equal(isReconnectAllowed ? 2 : 1, game.Links.Count);
        Assert.Equal(isReconnectAllowed ? 1 : 0, game.TimesOf(EProtocol.ReconnectReq).Count());
    }

    // The codes of the answers, when the requests come (in seconds from the first), and how it ends.
    [Theory]
    [InlineData("", "0", "RECONNECT_SUCCEED")]
    [InlineData("0", "0", "RECONNECT_SUCCEED")]
    [InlineData("7", "0", "RECONNECT_SUCCEED")]
    [InlineData("3 3 0", "0 5 10", "RECONNECT_SUCCEED")]
    [InlineData("3 3 3", "0 5 10", "box")]
    [InlineData("1", "0", "box")]
    [InlineData("none", "0", "box")]
    [InlineData("nonsense", "0", "box")]
    public void A_session_is_resumed_or_the_player_sent_to_the_login(string codes, string requests, string end)
    {
        using var game = new ConnectedGame();
        UserDataManager.Instance.Session = "old";
        game.Watch(NoticeCommand.RECONNECT_SUCCEED, NoticeCommand.ReEnterLoginScene);
        var left = new Queue<string>(codes.Split(' '));
        game.Answer(EProtocol.ReconnectReq, () =>
        {
            var code = left.Dequeue();
            if (code == "nonsense") game.Say(EProtocol.ReconnectRsp, 15);
            if (code.StartsWith('n')) return null;
            var answer = new ReconnectRsp { playerId = Role };
            if (code.Length > 0) answer.errCode = code[0] - '0';
            return answer;
        });
        game.Links[0].End(Cut.Closed);
        game.Step(30);

        Assert.Empty(left);
        var times = game.TimesOf(EProtocol.ReconnectReq).ToList();
        Assert.Equal(requests, string.Join(" ", times.Select(time => (int)(time - times[0] + 0.01))));
        Assert.Equal("old"u8, game.Sent.First(sent => sent.Id == EProtocol.ReconnectReq).Packet.AsSpan(8));
        var isResumed = end != "box";
        Assert.Equal((isResumed ? Role : 0, !isResumed), (UserDataManager.Instance.DBID, Box != null));
        if (!isResumed) MsgBoxManager.Instance.Answer(1);
        Assert.Equal([isResumed ? end : NoticeCommand.ReEnterLoginScene], game.Commands);
        Assert.Equal(isResumed, NetworkManager.Instance.IsConnect);
    }

    [Fact]
    public void An_answer_that_is_due_does_not_count_against_the_next_sign_in()
    {
        using var game = new ConnectedGame();
        game.Links[0].End(Cut.Silent);
        while (!game.TimesOf(EProtocol.ReconnectReq).Any()) game.Step();
        NetworkStateManager.Instance.TryReconnect();
        game.Step();
        Assert.Equal(2, game.Links.Count);

        NetworkManager.Instance.Disconnect();
        game.Connect();
        game.Step(10);
        Assert.Null(Box);
        Assert.True(NetworkManager.Instance.IsConnect);
    }

    [Fact]
    public void Without_a_network_the_player_is_asked_until_there_is_one()
    {
        using var game = new ConnectedGame();
        var device = (FakeDevice)game.Stage.App.Device;
        device.Reached = NetworkKind.None;
        game.Links[0].End(Cut.Silent);
        game.Step(15);
        Assert.Equal(1, NetworkStateManager.Instance.CheckIfOffLine());
        for (var i = 0; i < 3; i++) MsgBoxManager.Instance.Answer(1);
        Assert.NotNull(Box);
        Assert.Single(game.Links);
        device.Reached = NetworkKind.Other;
        MsgBoxManager.Instance.Answer(0);
        game.Step();
        Assert.Equal(2, game.Links.Count);
    }

    [Fact]
    public void An_account_that_is_taken_over_is_taken_back_only_by_its_player()
    {
        using var game = new ConnectedGame();
        game.Say(new RepeatLoginRsp { errCode = 1 });
        game.Step();
        Assert.NotNull(Box);
        game.Links[0].End(Cut.Closed);
        game.Step(30);
        Assert.Single(game.Links);

        MsgBoxManager.Instance.Answer(1);
        game.Connect();
        NetworkManager.Instance.SetNeedReconnectState(true);
        game.Links[1].End(Cut.Closed);
        game.Step(15);
        Assert.Equal(3, game.Links.Count);
    }

    [Fact]
    public void A_session_that_the_player_has_left_is_not_taken_up_again()
    {
        using var game = new ConnectedGame();
        StaticModuleFunc.SetNeedReconnectState(false);
        StaticModuleFunc.ReEnterLoginScene();
        // As after a long pause.
        NetworkStateManager.Instance.TryReconnect();
        game.Step();
        Assert.Single(game.Links);
    }

    [Fact]
    public void A_server_that_is_gone_for_good_leads_back_to_the_login()
    {
        using var game = new ConnectedGame();
        game.Network.IsDown = true;
        game.Links[0].End(Cut.Reset);
        game.Step(15);
        Assert.NotNull(Box);
        Assert.False(NetworkManager.Instance.IsConnect);
    }
}
