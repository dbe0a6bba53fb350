/*
 * Takes one client from registering an account to deleting its role, on a running test server.
 * Each reply feeds the next step: the web token signs the client in, the suggested nick names the
 * role, and the role id is then used to select and delete it. The steps run on one connection and
 * depend on their order.
 */
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class LoginFlowTests
{
    [Fact]
    public async Task Login_flow_runs_from_password_to_entering_the_game()
    {
        await using var server = await TestServer.Start();
        // Registered as "Mira" but signed in as "mira": both spellings have to reach a usable
        // account.
        await server.Web.GetToken("User.register", "Mira");
        var token = await server.Web.GetToken("User.login", "mira");
        var client = server.Connect();

        Assert.Equal(123UL, (await client.Request<HeartbeatRsp>(new HeartbeatReq { timestamp = 123 })).timestamp);
        var signedIn = await client.Request<AuthRsp>(new AuthReq { token = token, entryId = 1, platformId = 1 });
        Assert.Equal((0, 0), (signedIn.errCode, signedIn.rolelist.Count));
        Assert.NotEmpty(signedIn.session!);

        var nick = (await client.Request<CreateNickRsp>(new CreateNickReq { roleType = 2, sex = 2 })).nick!;
        var created = await client.Request<CreateRoleRsp>(new CreateRoleReq { nick = nick, roleType = 2, sex = 2 });
        var listed = Assert.Single((await client.Request<RoleListRsp>(new RoleListReq())).rolelist);
        // The roleType of 2 comes back as career in the list, and a new role starts at level 1.
        Assert.Equal((created.roleId, nick, 1, 2, 2), (listed.id, listed.nick, listed.level, listed.career, listed.sex));
        Assert.Equal(created.roleId, Assert.Single(created.rolelist).id);

        var role = await client.Enter(created.roleId);
        Assert.Equal((created.roleId, nick, 2, 1, ""), (role.id, role.nick, role.roleType, role.level, role.nickName));

        // A double click enters the game once; a later request enters it again.
        client.Send(new SelectRoleReq { id = created.roleId });
        // Sent after the repeated selection, so the clock moves only once this has been answered.
        await client.Request<HeartbeatRsp>(new HeartbeatReq());
        // Separates the next selection from the repeated one without a real wait.
        server.Clock.Ahead = TimeSpan.FromSeconds(3);
        await client.Enter(created.roleId);

        await client.Request<ExitPlayerRsp>(new ExitPlayerReq());
        Assert.Equal(0, (await client.Request<DelRoleRsp>(new DelRoleReq { roleId = created.roleId })).retcode);
        Assert.Empty((await client.Request<RoleListRsp>(new RoleListReq())).rolelist);
    }
}
