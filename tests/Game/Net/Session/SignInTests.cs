using CusProtobuf;
using Vorn.Core;
using Vorn.Net;

namespace Vorn.Game.Tests;

public class SignInTests
{
    static readonly AuthRoleInfo Mira = new() { id = 7, nick = "Mira" };

    static LoginStage Login => LevelManager.Instance.Login;

    /// <summary>The response, then the expected session, role count, and whether to preload a role and to create one.</summary>
    public static TheoryData<AuthRsp, string, int, bool, bool> SignIns => new()
    {
        { new() { session = "new", rolelist = { Mira } }, "new", 1, false, false },
        { new() { session = "new", rolelist = { Mira }, quick_login = 1 }, "new", 1, true, false },
        { new() { session = "" }, "", 0, true, true },
        { new() { rolelist = { Mira } }, "old", 1, false, false },
        { new() { errCode = 1, session = "new" }, "old", 0, false, false },
    };

    [Theory]
    [MemberData(nameof(SignIns), DisableDiscoveryEnumeration = true)]
    public void Sign_in_stores_the_session_and_roles(AuthRsp answer, string session, int roles, bool preload, bool create)
    {
        using var game = new ConnectedGame();
        UserDataManager.Instance.Session = "old";
        var isCreating = false;
        NotificationManager.Instance.AddMessage(ENotificationInfo.randomCreateRoleCareer, (_, _) => isCreating = true);
        game.SendToGame(answer);
        game.Step();
        Assert.Equal((session, roles), (UserDataManager.Instance.Session, Login.Roles.Count));
        Assert.Equal((preload, create), (Login.needPreloadRoleActor, isCreating));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(15, 0)]
    public void Role_list_is_stored_unless_the_response_is_an_error(int errCode, int roles)
    {
        using var game = new ConnectedGame();
        game.SendToGame(new RoleListRsp { errCode = errCode, rolelist = { Mira } });
        game.Step();
        Assert.Equal(roles, Login.Roles.Count);
    }

    [Theory]
    [InlineData(true, 7, 1)]
    [InlineData(false, 0, 0)]
    public void Entering_the_game_stores_the_role(bool isNamed, long role, int debug)
    {
        using var game = new ConnectedGame();
        Config.GmEnable = 0;
        game.Watch(NoticeCommand.LOGIN_SUCCEED);
        var answer = new EnterGameRsp { gmEnable = 1 };
        if (isNamed) answer.playerId = 7;
        game.SendToGame(answer);
        game.Step();
        Assert.Equal((role, debug), (UserDataManager.Instance.DBID, Config.GmEnable));
        Assert.Equal([NoticeCommand.LOGIN_SUCCEED], game.Commands);
    }
}
