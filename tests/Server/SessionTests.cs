/*
 * Checks how long a session is valid and which connection owns it. A new sign-in for the same
 * account ends the older session, whereas a reconnect with the session's key takes the running
 * character over to another connection. The server's clock is moved ahead to let a session expire
 * without waiting for hours.
 */
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class SessionTests
{
    [Fact]
    public async Task Second_sign_in_replaces_the_first_session()
    {
        await using var server = await TestServer.Start();
        var (first, before) = await server.Register("Mira");
        var (second, after) = await server.SignIn(await server.Web.GetToken("User.login", "Mira"));

        await first.Receive<RepeatLoginRsp>();
        Assert.True(await first.IsClosed());
        Assert.Empty((await second.Request<RoleListRsp>(new RoleListReq())).rolelist);
        var late = server.Connect();
        // The replaced session is refused with errCode 1, although its account is signed in.
        Assert.Equal(1, (await late.Request<ReconnectRsp>(new ReconnectReq { session = before.session })).errCode);
        Assert.NotEqual(before.session, after.session);
    }

    /// <summary>
    /// With true, the old connection is closed before the reconnect. With false it is still open,
    /// and the server has to drop it in favour of the new one.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Session_resumes_after_a_lost_connection(bool serverKnows)
    {
        await using var server = await TestServer.Start(
            static settings => settings with { World = TestWorld.Write(settings.Folder), Bots = 0 });
        var (client, response) = await server.Register("Mira");
        var role = (await client.Request<CreateRoleRsp>(new CreateRoleReq { nick = "云清歌", roleType = 1, sex = 2 })).roleId;
        await client.Enter(role);
        Assert.Equal(TestWorld.Field, (await client.SkipTo<TransferSceneRsp>()).sceneId);
        var actor = (await client.Receive<EnterDupRsp>()).role!;
        await client.Receive<EnterViewRsp>();
        await client.Request<WaitForStartRsp>(new WaitForStartReq());

        if (serverKnows) client.Dispose();
        var next = server.Connect();
        Assert.Equal((0, role), await Resume(next));
        var map = await next.SkipTo<TransferSceneRsp>();
        Assert.Equal((TestWorld.Field, 1), (map.sceneId, map.reconnect));
        // The same uid shows that the character stayed in the map and was not created anew.
        Assert.Equal(actor.uid, (await next.Receive<EnterDupRsp>()).role!.uid);
        // A tick may have sent the old connection something first.
        if (!serverKnows) await client.SkipToEnd();

        // An expired session requires a new sign-in. The server needs a moment to notice the disconnect.
        var late = (0, role);
        // Starts out as a successful resume, so the loop runs at least once. A try that comes
        // before the server has noticed the disconnect succeeds again, and the next one waits
        // twice as long: 10 ms, 20 ms and so on up to 40,960 ms.
        for (var moment = 10; late == (0, role) && moment < 60_000; moment *= 2)
        {
            next.Dispose();
            await Task.Delay(moment, TestContext.Current.CancellationToken);
            // Moved after the delay, so that the hour counts from a disconnect that the server has
            // had time to notice.
            server.Clock.Ahead += TimeSpan.FromHours(1);
            next = server.Connect();
            late = await Resume(next);
        }
        // A refused reconnect names no player, hence the 0.
        Assert.Equal((1, 0), late);

        async Task<(int, long)> Resume(Client from)
        {
            // Offers the session from the registration each time, also after an earlier resume.
            var resumed = await from.Request<ReconnectRsp>(new ReconnectReq { session = response.session });
            return (resumed.errCode, resumed.playerId);
        }
    }
}
