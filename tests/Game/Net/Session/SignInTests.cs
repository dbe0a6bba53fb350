/*
 * Checks that an EnterGameRsp stores the role and debug setting only when it names a player, yet
 * announces the login either way.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;

namespace Vorn.Game.Tests;

public class SignInTests
{
    [Theory]
    [InlineData(true, 7, 1)]
    [InlineData(false, 0, 0)]
    public void Entering_the_game_stores_the_role(bool isNamed, long role, int debug)
    {
        using var game = new ConnectedGame();
        Config.GmEnable = 0;
        game.Watch(NoticeCommand.LOGIN_SUCCEED);
        var response = new EnterGameRsp { gmEnable = 1 };
        // Without a playerId, gmEnable = 1 has no effect either, and both values are 0.
        if (isNamed) response.playerId = 7;
        game.SendToGame(response);
        game.Step();
        Assert.Equal((role, debug), (UserDataManager.Instance.DBID, Config.GmEnable));
        Assert.Equal([NoticeCommand.LOGIN_SUCCEED], game.Commands);
    }
}
