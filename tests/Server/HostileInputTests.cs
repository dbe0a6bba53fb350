/*
 * Sends the server broken, excessive or unauthorized input and checks that it refuses this while
 * others can go on playing. Most tests start a whole server on local ports, often with lowered
 * limits so that these are reached quickly. The chat flood runs on a MapStage, and the client that
 * never reads is tested on a single SocketConnection. Many checks end with a normal request, which
 * shows that the server or the connection still works. Several bounds are ranges, because they
 * depend on timing.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class HostileInputTests
{
    /// <summary>
    /// Serves both as the expected log text and as the mark by which the test picks the short idle
    /// timeout.
    /// </summary>
    const string silent = "silent for too long";

    static readonly byte[] heartbeat = [8, 1];

    /// <summary>
    /// Pairs the text expected in the log with the bytes that cause it. The length argument
    /// overrides the true length in the header. The two silent cases cause no parse error, so only
    /// the idle timeout ends them.
    /// </summary>
    public static TheoryData<string, byte[]> BrokenPackets => new()
    {
        { "length is 3", Client.Pack(505, heartbeat, 0, length: 3) },
        { "length is 65535", Client.Pack(505, heartbeat, 0, length: 65535) },
        { "packet 2 follows packet 0", [.. Client.Pack(505, [], 0), .. Client.Pack(505, heartbeat, 2)] },
        { "a length runs past", Client.Pack(21, [10, 200, 1, 65], 0) },
        { "wrong wire type", Client.Pack(505, [10, 1, 65], 0) },
        { silent, Client.Pack(505, heartbeat, 0, length: 7) },
        { silent, [0, 4] },
    };

    [Theory]
    [MemberData(nameof(BrokenPackets))]
    public async Task Protocol_violation_disconnects_the_client(string fault, byte[] packets)
    {
        // Only the silent cases shorten the timeout. For the others it keeps its default, so that
        // it can't hide the fault under test.
        var server = await TestServer.Start(
            settings => fault == silent ? settings with { IdleTimeout = TimeSpan.FromSeconds(0.3) } : settings);
        await using (server)
        {
            var client = server.Connect();
            client.Stream.Write(packets);
            // Ends only once the server has closed the connection.
            while (!await client.IsClosed()) { }
        }
        // The log is read after the server is disposed and must hold exactly one line, so a fault
        // may not be reported twice.
        Assert.Contains(fault, Assert.Single(server.Log));
    }

    [Fact]
    public async Task Idle_sockets_do_not_lock_others_out_of_the_back_end()
    {
        // Of 120 sockets at most 20 may stay, so at least 100 have to be closed before the loop
        // below ends.
        await using var server = await TestServer.Start(settings => settings with { MaxWebConnections = 20 });
        var idle = Enumerable.Range(0, 120).Select(_ => new TcpClient("127.0.0.1", server.WebPort)).ToList();
        // Wait until the server has closed the surplus, which makes those sockets readable.
        while (idle.Count(socket => socket.Client.Poll(0, SelectMode.SelectRead)) < 100)
        {
            await Task.Delay(10, TestContext.Current.CancellationToken);
        }
        // This request needs a connection of its own while idle ones may still fill the limit.
        Assert.Equal("success", (await server.Web.Post("Server.list")).GetProperty("state").GetString());
        idle.ForEach(socket => socket.Dispose());
    }

    [Fact]
    public async Task Idle_sockets_do_not_lock_others_out_of_the_game()
    {
        await using var server = await TestServer.Start(settings => settings with { MaxConnections = 20 });
        var mira = await server.Play("Mira", "Mira");
        // Together with the player these sockets exceed the limit of 20 twice over.
        var idle = Enumerable.Range(0, 40).Select(_ => server.Connect()).ToList();
        var (tom, response) = await server.Register("Tom");

        Assert.Equal(0, response.errCode);
        Assert.Empty((await tom.Request<RoleListRsp>(new RoleListReq())).rolelist);
        // The player who signed in before the rush keeps her connection; an early idle socket is
        // the one that gives way.
        Assert.Single((await mira.Request<RoleListRsp>(new RoleListReq())).rolelist);
        Assert.True(await idle[0].IsClosed());
    }

    [Theory]
    [InlineData(1, 10, 20)]
    [InlineData(12, 100, 150)]
    public async Task Chat_flood_reaches_others_at_a_limited_rate(int senders, int min, int max)
    {
        using var stage = new MapStage();
        var tom = await stage.Join("Tom");
        var spammers = new List<RecordingClient>();
        // Tom joins first and only listens, so his messages show what reaches a bystander.
        for (var i = 0; i < senders; i++) spammers.Add(await stage.Join($"Mira{i}"));
        for (var second = 0; second < 10; second++)
        {
            foreach (var spammer in spammers)
            {
                // Selecting the role again must not allow a new burst.
                spammer.Request(new RoleListReq());
                spammer.Request(new SelectRoleReq { id = spammer.Last<CreateRoleRsp>().roleId });
                // Each sender tries 20 lines a second, which makes 200 in the whole test and 2400
                // for twelve senders.
                for (var i = 0; i < 20; i++)
                    spammer.Request(new ChannelChatReq { channelType = 2, content = new PChatContent { text = "spam" } });
            }
            stage.Wait(1);
        }
        // This counts messages and not the lines inside them. The lower bound makes sure that chat
        // is slowed down and not cut off.
        Assert.InRange(tom.All<ChannelChatMsgRsp>().Count, min, max);
    }

    [Fact]
    public async Task Backlog_of_passwords_to_hash_blocks_only_its_sender()
    {
        // The high number of rounds makes each hash slow enough for a backlog to build up.
        await using var server = await TestServer.Start(settings => settings with { PasswordRounds = 300_000 });
        var flood = Enumerable.Range(0, 60).Select(i => server.Web.GetToken("User.register", $"Mira{i}")).ToList();
        // Once one request of the flood is answered, the server is known to be working on it.
        await Task.WhenAny(flood);
        // The other client comes from a different loopback address, because the limit applies per
        // sender.
        using var other = new WebClient(server.WebPort, server.Folder, "127.0.0.2");
        // GetToken returns the error text when it is refused, so the length tells the two apart: a
        // token has 32 characters and "too_many_guesses" has 16.
        Assert.Equal(32, (await other.GetToken("User.register", "Tom")).Length);
        Assert.Contains("too_many_guesses", await Task.WhenAll(flood));
    }

    [Theory]
    [InlineData("application/x-www-form-urlencoded", 1, "HTTP/1.1 413")]
    [InlineData("multipart/form-data; boundary=a", 17, "HTTP/1.1 200")]
    public async Task Large_forms_are_refused_before_they_are_received(string type, int count, string response)
    {
        await using var server = await TestServer.Start();
        var uploads = Enumerable.Range(0, count).Select(_ => new TcpClient("127.0.0.1", server.WebPort)).ToList();
        foreach (var upload in uploads)
        {
            // Only the headers are sent. An answer can therefore not depend on the announced
            // million bytes.
            upload.GetStream().Write(Encoding.ASCII.GetBytes(
                $"POST / HTTP/1.1\r\nHost: localhost\r\nContent-Length: 1000000\r\nContent-Type: {type}\r\n\r\n"));
        }
        // Only the refused one gets a response.
        var responses = uploads.Select(upload => new StreamReader(upload.GetStream()).ReadLineAsync());
        // WhenAny yields the task that finished first, and the second await takes the line out of
        // it.
        Assert.StartsWith(response, await await Task.WhenAny(responses));
        uploads.ForEach(upload => upload.Dispose());
    }

    [Fact]
    public async Task Log_lines_that_clients_cause_are_limited()
    {
        await using var server = await TestServer.Start();
        for (var i = 0; i < 1500; i++)
        {
            using var client = new TcpClient("127.0.0.1", server.GamePort);
            client.GetStream().Write(Client.Pack(505, heartbeat, 0, length: 3));
            // Waits for the server to close the socket, so each connection has caused its fault
            // before the next one opens.
            while (client.GetStream().ReadByte() >= 0) { }
        }
        // Without a limit there would be at least 1500 lines. The lower bound shows that ordinary
        // amounts are still logged.
        Assert.InRange(server.Log.Count, 900, 1400);
    }

    [Fact]
    public async Task Chat_on_unknown_channels_is_dropped()
    {
        await using var server = await TestServer.Start();
        var mira = await server.Play("Mira", "Mira");
        // The valid channel has to come last: if its line is the first to arrive, the three before
        // it produced nothing.
        foreach (var channel in new[] { -1, 0, 1000, 2 })
        {
            mira.Send(new ChannelChatReq { channelType = channel, content = new PChatContent { text = $"{channel}" } });
        }
        Assert.Equal("2", Assert.Single((await mira.Receive<ChannelChatMsgRsp>()).msgList).content!.text);
    }

    [Fact]
    public async Task Unauthorized_messages_are_ignored()
    {
        await using var server = await TestServer.Start();
        var client = server.Connect();
        client.Send(0, []);
        client.Send(65_535, heartbeat);
        client.Send(new RoleListReq());
        client.Send(new SelectRoleReq { id = 1 });
        // The echoed timestamp proves that the connection survived the four ignored messages.
        Assert.Equal(9UL, (await client.Request<HeartbeatRsp>(new HeartbeatReq { timestamp = 9 })).timestamp);
    }

    [Fact]
    public async Task Login_token_is_single_use_and_expires()
    {
        await using var server = await TestServer.Start();
        var token = await server.Web.GetToken("User.register", "Mira");
        Assert.Equal(0, await SignIn(token));
        // A used token, an empty one and an invented one get the same code, so the answer doesn't
        // tell them apart.
        foreach (var bad in new[] { token, "", "0123456789abcdef" }) Assert.Equal(1, await SignIn(bad));
        token = await server.Web.GetToken("User.login", "Mira");
        // The clock moves only after the token was issued, which makes it an hour old without any
        // waiting.
        server.Clock.Ahead = TimeSpan.FromHours(1);
        Assert.Equal(1, await SignIn(token));

        async Task<int> SignIn(string token)
        {
            var (_, response) = await server.SignIn(token);
            return response.errCode;
        }
    }

    [Fact]
    public async Task Role_requests_are_validated_and_limited_to_the_owner()
    {
        await using var server = await TestServer.Start();
        var (mira, _) = await server.Register("Mira");
        var (tom, _) = await server.Register("Tom");
        var role = (await mira.Request<CreateRoleRsp>(new CreateRoleReq { nick = "Aria", roleType = 1 })).roleId;
        foreach (var (nick, career, sex, error) in new[]
        {
            ("ARIA", 1, 1, EProtoErrorCode.NameNotAvailable),
            ("", 1, 1, EProtoErrorCode.NickIllegal),
            ("A<b>", 1, 1, EProtoErrorCode.NickIllegal),
            // A Hangul filler, which is invisible, and a Cyrillic letter that looks like a Latin one.
            ("\u3164", 1, 1, EProtoErrorCode.NickIllegal),
            ("\u0410ria", 1, 1, EProtoErrorCode.NickIllegal),
            ("abcdefghijklm", 1, 1, EProtoErrorCode.NickLenUpLimit),
            ("Bo", 3, 1, EProtoErrorCode.RoleTypeError),
            ("Bo", 1, 3, EProtoErrorCode.RoleTypeError),
            ("Bo", 1, 1, EProtoErrorCode.Success),
            ("Cleo", 2, 2, EProtoErrorCode.Success),
            ("CIeo", 2, 2, EProtoErrorCode.NameNotAvailable),
            ("Di", 1, 2, EProtoErrorCode.Success),
            ("Ed", 2, 1, EProtoErrorCode.Success),
            ("Flo", 1, 1, EProtoErrorCode.RoleNumUpLimit),
        })
        {
            var response = await tom.Request<CreateRoleRsp>(new CreateRoleReq { nick = nick, roleType = career, sex = sex });
            Assert.Equal((int)error, response.errCode);
        }

        // A role of someone else is reported as missing, so the answer doesn't reveal that it
        // exists.
        Assert.Equal((int)EProtoErrorCode.RoleNotExist,
            (await tom.Request<SelectRoleRsp>(new SelectRoleReq { id = role })).errCode);
        Assert.Equal((int)EProtoErrorCode.RoleNotExist,
            (await tom.Request<DelRoleRsp>(new DelRoleReq { roleId = role })).retcode);
        // The refused deletion must have left the role in place.
        Assert.Equal("Aria", Assert.Single((await mira.Request<RoleListRsp>(new RoleListReq())).rolelist).nick);
    }

    [Fact]
    public async Task Packet_flood_is_rate_limited()
    {
        // The burst lets 10 of the 40 packets through at once. The other 30 take 0.3 s at 100 per
        // second, and the check allows a little less for rounding.
        await using var server = await TestServer.Start(settings => settings with { PacketBurst = 10, PacketsPerSecond = 100 });
        var client = server.Connect();
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < 40; i++) client.Send(505, heartbeat);
        // All 40 answers must arrive, so packets over the rate are delayed and not dropped.
        for (var i = 0; i < 40; i++) await client.Receive<HeartbeatRsp>();
        // A busy machine can only make this longer.
        Assert.True(Stopwatch.GetElapsedTime(start).TotalSeconds >= 0.29);
    }

    [Fact]
    public async Task Client_that_never_reads_is_disconnected()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        using var client = new Client(((IPEndPoint)listener.LocalEndpoint).Port);
        using var connection = new SocketConnection(
            await listener.AcceptSocketAsync(TestContext.Current.CancellationToken),
            new Settings { Folder = "" }, TimeProvider.System);
        // The connection has to run before anything is sent, and its task is awaited only after
        // the sends, as it ends when the connection gives up.
        var running = connection.Run(_ => Task.CompletedTask);
        // Sends 100 MB in total to a client that never reads, far more than socket buffers usually
        // take.
        for (var megabytes = 0; megabytes < 100; megabytes++) connection.Send(new byte[1024 * 1024]);
        await running;
        Assert.Equal("reads too slowly", connection.Fault);
    }
}
