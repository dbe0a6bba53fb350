/*
 * Checks how DupDataManager spreads a map's node data over its dealers and asks them in turn. Node
 * events reach the dealers only between Init and Destroy, and a dealer that returns true keeps an
 * event from those after it. Lookups by id work in a similar way: the first useful answer counts.
 * One test passes in recording dealers; the others use the shared instance with its own dealers
 * and fill it through Init.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

public sealed class NodeDispatchTests : IDisposable
{
    readonly GameStage stage = new();
    readonly List<string> offers = [];

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Node_events_go_to_the_dealers_in_order_until_claimed_and_only_during_a_stay()
    {
        // Dealer a claims node 5 and b claims node 9. Both write to one list, which therefore
        // shows the order across dealers.
        var nodes = new DupDataManager([new Claimer("a", 5, offers), new Claimer("b", 9, offers)]);
        Receive(new DupActiveNodeRsp { nodeId = 1 });
        nodes.Init(new CopyVOData());
        // A second Init without Destroy must not register the handlers twice, or each event below
        // would be recorded double.
        nodes.Init(new CopyVOData());
        Receive(new DupActiveNodeRsp { nodeId = 5, timestamp = 70 });
        // The error code does not stop the event. Nobody claims node 7, so both dealers see it.
        Receive(new DupFinishNodeRsp { nodeId = 7, errCode = 1 });
        Receive(new UpdateAllRmActiveNodeRsp { nodeId = { 9, 5 } });
        foreach (var argument in (object[])[5.9, -3.7, "5", double.NaN])
        {
            // Numbers lose their fraction towards zero, so 5.9 becomes 5 and -3.7 becomes -3, with
            // timestamp 0. The string and NaN are ignored.
            NotificationManager.Instance.PostMessage(ENotificationInfo.aiNode, argument);
        }
        nodes.Destroy();
        // Nodes 1 and 2 lie outside the stay, so neither appears in the expected list.
        Receive(new DupActiveNodeRsp { nodeId = 2 });
        NotificationManager.Instance.PostMessage(ENotificationInfo.aiNode, 3.0);
        Assert.Equal(
            ["a +5@70", "a -7", "b -7", "a -9", "b -9", "a -5", "a +5@0", "a +-3@0", "b +-3@0"], offers);
    }

    [Fact]
    public void First_matching_node_is_returned_and_the_next_map_replaces_all()
    {
        var nodes = DupDataManager.Instance;
        nodes.Init(new CopyVOData
        {
            virtualPointArray = [new() { id = 1, position = Vector3.UnitX, faceAngle = 90 }, new() { id = 1 }, new() { id = 2 }],
            playerBornVOArray = [new() { id = 1, position = Vector3.One }, new() { id = 2, position = Vector3.UnitZ }],
            transferOutVOArray = [new() { id = 3, position = Vector3.UnitY }],
        });
        // Three entries have id 1. The first virtual point wins over its duplicate and over the
        // birth position.
        Assert.Equal((Vector3.UnitX, 90), (nodes.GetPosByID(1), nodes.GetAngleById(1)));
        // A point at the origin reads as absent, so a later dealer is queried.
        Assert.Equal((Vector3.UnitZ, ETriggerType.VirtualPoint), (nodes.GetPosByID(2), nodes.GetNodeTypeByNodeID(2)));
        Assert.Equal([Vector3.UnitY], nodes.GetAllTransferPoint());

        nodes.Init(new CopyVOData());
        // Absent ids read as the zero vector and None, and the list of transfer points is null,
        // not empty.
        Assert.Equal((Vector3.Zero, ETriggerType.None), (nodes.GetPosByID(3), nodes.GetNodeTypeByNodeID(1)));
        Assert.Null(nodes.GetAllTransferPoint());
    }

    [Fact]
    public void Npc_gets_its_first_move_record_or_stands()
    {
        var nodes = DupDataManager.Instance;
        nodes.Init(new CopyVOData
        {
            npcBornArray = [new() { id = 30, npcTypeID = 1 }, new() { id = 31, npcTypeID = 2 }],
            npcMoveVOArray = [new() { id = 40, npcBornId = 30 }, new() { id = 41, npcBornId = 30 }, new() { id = 0 }],
        });
        nodes.WaitForStart();
        // NPC type 1 is born at 30, which has records 40 and 41; the first is taken.
        Assert.Equal(40, nodes.GetNPCMoveVo(1).id);
        // Birth 31 has no record, so a blank one that carries only the birth's id is returned.
        Assert.Equal(new NPCMoveVO { npcBornId = 31 }, nodes.GetNPCMoveVo(2));

        var moves = nodes.Find<NpcMoveDealer>()!;
        // Record 41 is claimed although no NPC uses it. Id 0 is refused even though a record has
        // it.
        Assert.Equal([true, false, false], ((int[])[41, 42, 0]).Select(id => moves.OnServerActiveNewNode(id, 0)));
    }

    [Fact]
    public void Camp_names_keep_the_first_entry_of_an_id_and_survive_a_map_change()
    {
        var nodes = DupDataManager.Instance;
        StaticModuleFunc.SetDupCampData([9], ["old"], ["old"]);
        // Replaces the earlier data, so id 9 reads as empty. Of the two names for 3 the first
        // stays, and 4 has no server name because that list is shorter.
        StaticModuleFunc.SetDupCampData([3, 3, 4], ["red", "blue", "green"], ["east"]);
        nodes.Destroy();
        nodes.Init(new CopyVOData());
        Assert.Equal(["red/east", "green/", "/"],
            ((int[])[3, 4, 9]).Select(id => $"{nodes.GetCampName(id)}/{nodes.GetCampServerName(id)}"));
    }

    /// <summary>
    /// Finds the protocol id by the message's class name, so Enum.Parse throws for a message whose
    /// id is named differently.
    /// </summary>
    static void Receive(Message message) => NetworkEventManager.Instance.InvokeCallBack(
        (int)Enum.Parse<EProtocol>(message.GetType().Name), MessageCodec.Encode(message));

    /// <summary>Records every offer and claims one node.</summary>
    sealed class Claimer(string name, int ownNode, List<string> offers) : AbstractDupInfoDealer
    {
        public override void Init(CopyVOData copyVOData) { }

        public override ETriggerType GetNodeTypeByID(int id) => ETriggerType.None;

        public override bool OnServerActiveNewNode(int nodeID, long timestamp) => Offer(nodeID, $"+{nodeID}@{timestamp}");

        public override bool OnServerFinishNode(int nodeID) => Offer(nodeID, $"-{nodeID}");

        bool Offer(int nodeID, string text)
        {
            // Recorded before the decision, so refused offers appear in the list too.
            offers.Add($"{name} {text}");
            return nodeID == ownNode;
        }
    }
}
