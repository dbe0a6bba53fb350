/*
 * Checks when ActorManager tells the server which players are in view. Each test fills the
 * registry through Announce, changes it, and then calls Reports, which steps the game once and
 * decodes the ClientViewListReq packets among those sent. The expected strings therefore show both
 * the content and the number of reports.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;

namespace Vorn.Game.Tests;

public sealed class ViewListTests : IDisposable
{
    readonly ConnectedGame game = new();

    static ActorManager Registry => ActorManager.Instance;

    public void Dispose() => game.Dispose();

    /// <summary>Each report as "players/hidden players".</summary>
    IEnumerable<string> Reports()
    {
        game.Step();
        return game.Sent.Where(sent => sent.Id == EProtocol.ClientViewListReq)
            .Select(sent => ProtobufTool.PDeserialize<ClientViewListReq>(sent.Packet[6..]))
            .Select(report => $"{string.Concat(report.playerUids)}/{string.Concat(report.hideUids)}");
    }

    static void Announce(uint uid)
    {
        Registry.CreatePlayerHero(uid, null, Vector3.One, 0);
        Registry.AddOnLinePlayerList(uid);
    }

    [Fact]
    public void List_is_reported_when_its_size_changes()
    {
        foreach (var uid in new uint[] { 1, 2, 2, 3 }) Announce(uid);
        Registry.AddOnHideLinePlayerList(3, true);
        Registry.AddOnHideLinePlayerList(9, true);
        // Players 1 and 2 leave in one call and cause one report. It is also the first to show
        // that 3 is hidden, since hiding alone sent nothing.
        ServerActors.LeaveView([1, 2]);

        Assert.Equal(["1/", "12/", "123/", "3/3"], Reports());
    }

    [Fact]
    public void Players_that_left_during_a_reconnection_free_their_slots()
    {
        Announce(1);
        Announce(2);
        Registry.HandleNetworkReconnection();
        Assert.Equal(2, Registry.GetOnLinePlayCount());

        Announce(2);
        Registry.DestroyUnusedActors();
        Registry.DestroyUnusedActors();

        Assert.Equal(["1/", "12/", "2/"], Reports());
    }
}
