/*
 * Checks how CrossManager tracks a visit to another server and compares server ids. Receive
 * encodes a response and hands it straight to the registered callbacks, so no connection is
 * needed. Init has to run before that, and it runs after the stage has been created, because field
 * initialisers come before the constructor body.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

public sealed class CrossManagerTests : IDisposable
{
    const int Home = 7;

    readonly ActorStage stage = new();

    public CrossManagerTests() => Cross.Init();

    static CrossManager Cross => CrossManager.Instance;

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(12, 0, false, true)]
    [InlineData(12, 1, false, false)]
    [InlineData(Home, 0, true, false)]
    public void Visit_lasts_until_a_return_succeeds(int server, int kind, bool isLocal, bool isInvasion)
    {
        Receive(EProtocol.EnterServerRsp, new EnterServerRsp { serverId = server, serverType = kind });
        Assert.True(Cross.IsInLocal(), "Without a player, every server is local.");
        stage.AddPlayer().ActData.serverId = Home;

        // A failed return must leave the visit as it was; the response without an error code then
        // resets server id and type to 0.
        Receive(EProtocol.BackServerRsp, new BackServerRsp { errCode = 1 });
        // Server 12 is an invasion only with type 0, and the home server is never one.
        Assert.Equal((server, isLocal, isInvasion), (Cross.GetCurrentServerId(), Cross.IsInLocal(), Cross.IsInvadeState()));

        Receive(EProtocol.BackServerRsp, new BackServerRsp());
        Assert.Equal((0, 0, true, false), (Cross.serverId, Cross.serverType, Cross.IsInLocal(), Cross.IsInvadeState()));
    }

    [Theory]
    [InlineData(3, 3, true)]
    [InlineData(Home, 3, false)]
    [InlineData(Home, 0, true)]
    [InlineData(3, 0, false)]
    public void Server_id_0_equals_the_home_server(int first, int second, bool expected)
    {
        UserDataManager.Instance.ServerId = Home;
        Assert.Equal(expected, Cross.EqualServerId(first, second));

        // The player's own record takes precedence.
        stage.AddPlayer().ActData.serverId = Home;
        // With the ids now in conflict, the result must still follow the player's record: if 3
        // counted as home, the pair (3, 0) would become equal.
        UserDataManager.Instance.ServerId = 3;
        Assert.Equal(expected, Cross.EqualServerId(first, second));
    }

    static void Receive(EProtocol id, Message message) =>
        NetworkEventManager.Instance.InvokeCallBack((int)id, MessageCodec.Encode(message));
}
