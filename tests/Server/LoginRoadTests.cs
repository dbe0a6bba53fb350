/*
 * Follows one client from registration to a deleted role, and spells out the messages that arrive
 * on entering the game. Ask pairs a request with its reply, while Get takes a message that the
 * server sends without a further request. The values returned by one step are the input of the
 * next, so the order matters.
 */
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class LoginRoadTests
{
    [Fact]
    public async Task A_password_leads_into_the_game()
    {
        await using var world = await World.Start();
        await world.Web.GetToken("User.register", "Mira");
        var token = await world.Web.GetToken("User.login", "mira");
        // Declared after the world, so it is disposed before it.
        using var client = world.Connect();

        Assert.Equal(123UL, (await client.Ask<HeartbeatRsp>(new HeartbeatReq { timestamp = 123 })).timestamp);
        var signedIn = await client.Ask<AuthRsp>(new AuthReq { token = token, entryId = 1, platformId = 1 });
        Assert.Equal((0, 0), (signedIn.errCode, signedIn.rolelist.Count));
        Assert.NotEmpty(signedIn.session!);

        var nick = (await client.Ask<CreateNickRsp>(new CreateNickReq { roleType = 2, sex = 2 })).nick!;
        var created = await client.Ask<CreateRoleRsp>(new CreateRoleReq { nick = nick, roleType = 2, sex = 2 });
        var listed = Assert.Single((await client.Ask<RoleListRsp>(new RoleListReq())).rolelist);
        Assert.Equal((created.roleId, nick, 1, 2, 2), (listed.id, listed.nick, listed.level, listed.career, listed.sex));
        Assert.Equal(created.roleId, Assert.Single(created.rolelist).id);

        // One selection leads to the reply and the messages read below, in this order.
        Assert.Equal(created.roleId, (await client.Ask<SelectRoleRsp>(new SelectRoleReq { id = created.roleId, language = 1 })).id);
        Assert.Equal(created.roleId, (await client.Get<EnterGameRsp>()).playerId);
        // The server reads its time before the test does, so the difference is zero or negative: a
        // message handled 40 ms later gives about -40. Up to nine seconds of delay are accepted.
        Assert.InRange((await client.Get<SyncServerTimeRsp>()).serverTime - DateTimeOffset.UtcNow.ToUnixTimeMilliseconds(), -9000, 0);
        var role = await client.Get<RoleInitRsp>();
        Assert.Equal((created.roleId, nick, 2, 1, ""), (role.id, role.nick, role.roleType, role.level, role.nickName));
        await client.Get<FuncInitRsp>();
        await client.Get<GuideInitRsp>();

        await client.Ask<ExitPlayerRsp>(new ExitPlayerReq());
        Assert.Equal(0, (await client.Ask<DelRoleRsp>(new DelRoleReq { roleId = created.roleId })).retcode);
        Assert.Empty((await client.Ask<RoleListRsp>(new RoleListReq())).rolelist);
    }
}
