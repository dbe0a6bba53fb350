/*
 * Checks what players and onlookers are told when a look is worn, replaced or sold, and when a
 * mount is called or lost. The "/looks" chat command fills a player's pack, Use then wears an item
 * by its uid, and the assertions read the messages that the clients have recorded. Requests are
 * handled at once, but updates to the actors go out in a later step of the stage, hence the waits
 * around them.
 */
using System.Numerics;
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class LookTests : IDisposable
{
    /// <summary>
    /// The ids have to match the constants below. The tests see 11, the first number of the pair,
    /// for robe 6001, and a flowLightId of 1 for robe 6002, which has a shimmer.
    /// </summary>
    public const string Looks = """
        [
          { "id": 6001, "slot": "cloth", "values": { "cloth": [11, 12] } },
          { "id": 6002, "slot": "cloth", "values": { "cloth": [21], "shimmer": [1] } },
          { "id": 6003, "slot": "mount", "values": { "mount": [1] } },
          { "id": 6004, "slot": "morph", "values": { "morph": [1] } }
        ]
        """;

    const int PlainRobe = 6001, ShimmerRobe = 6002, Deer = 6003, Mask = 6004;

    readonly MapStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public async Task Worn_item_replaces_its_slot_is_stored_and_comes_off_when_sold()
    {
        var (mira, bo) = (await JoinWithLooks("Mira"), await stage.Join("Bo"));
        Use(mira, PlainRobe);
        // A flowLightId of -1 means that the robe has no shimmer.
        Assert.Equal((11, -1), Robe(bo.UpdatesOf(mira.Character)[^1]));
        Use(mira, ShimmerRobe);
        Assert.Equal((21, 1), Robe(mira.UpdatesOf(mira.Character)[^1]));
        // The second robe has taken the place of the first, so a single entry is left.
        Assert.Equal([(uint)ShimmerRobe], mira.Last<FashionPackRsp>().fashionPack.Select(static worn => worn.fashionId));

        mira.Request(new RoleListReq());
        var role = mira.Last<RoleListRsp>().rolelist[0];
        Assert.Equal((21, 1), (role.avatar!.cloth, role.flowLightId));
        // Selecting the role again puts the client back on the loading screen, until it sends
        // WaitForStartReq. The look must already be part of the entry message.
        mira.Request(new SelectRoleReq { id = role.id });
        Assert.Equal((21, 1), Robe(mira.Last<EnterDupRsp>().role!.props!));

        // Still on the loading screen.
        mira.Request(new SellItemReq { itemUid = UidOf(mira, ShimmerRobe), itemNum = 1 });
        mira.Request(new WaitForStartReq());
        stage.Wait(0.1);
        // With the robe sold, the role falls back to the outfit of roleType 1, with which Join
        // creates it.
        Assert.Equal((Outfit.Of(1).Cloth, -1), Robe(mira.UpdatesOf(mira.Character)[^1]));
        Assert.Empty(bo.All<ChannelChatMsgRsp>());

        static (int, int) Robe(PActorPropSet props) => (props.playerProp!.avatar!.cloth, props.fighterProp!.flowLightId);
    }

    [Fact]
    public async Task Only_the_latest_look_is_sent()
    {
        var (mira, bo) = (await JoinWithLooks("Mira"), await stage.Join("Bo"));
        // Zoe is in the map but still loading, so her update has to wait until she is ready.
        var zoe = await stage.Join("Zoe", loads: false);
        var robe = UidOf(mira, PlainRobe);
        // No time passes between these requests, so 25 uses must end in a single update that shows
        // the final look.
        for (var i = 0; i < 25; i++) mira.Request(new UseItemReq { itemUid = robe, itemNum = 1 });
        stage.Wait(0.1);
        zoe.Request(new WaitForStartReq());
        stage.Wait(0.1);
        foreach (var other in new[] { bo, zoe })
            Assert.Equal(11, Assert.Single(other.UpdatesOf(mira.Character)).playerProp!.avatar!.cloth);
    }

    [Fact]
    public async Task Only_a_called_mount_is_ridden_and_not_in_a_fight_or_a_morph()
    {
        var mira = await JoinWithLooks("Mira");
        Assert.False(TryMount());
        Use(mira, Deer);
        Assert.True(mira.Character.IsRiding);

        // The hit starts the delay before mounting is allowed again. It is refused 2.8 seconds
        // later and granted after 3.1 seconds.
        stage.Hurt(stage.Spawn(TestFights.Boar, mira, 2), mira.Character, 1);
        Assert.Single(mira.All<DownMountRsp>());
        stage.Wait(2.8);
        // A mountId of -1 stands for no mount. Updates without playerProp are passed over.
        Assert.Equal(-1, mira.UpdatesOf(mira.Character).Last(static props => props.playerProp != null).fighterProp!.mountId);
        Assert.False(TryMount());
        stage.Wait(0.3);
        Assert.True(TryMount());

        Use(mira, Mask);
        // The attempt to mount is made if the morph has ended the ride; both have to be false.
        Assert.False(mira.Character.IsRiding || TryMount());
        mira.ChangeMap(TestWorld.Dungeon);
        // The morph does not follow the character to the next map.
        Assert.Equal(0, mira.Last<EnterDupRsp>().role!.props!.fighterProp!.morph);

        // The reply is recorded before Request returns, so the last one belongs to this attempt.
        // An errCode of 0 means that the mount was granted.
        bool TryMount()
        {
            mira.Request(new RideMountReq());
            return mira.Last<RideMountRsp>().errCode == 0;
        }
    }

    [Fact]
    public async Task Rush_takes_a_rider_off_the_mount_for_everybody()
    {
        var (mira, bo) = (await JoinWithLooks("Mira"), await stage.Join("Bo"));
        Use(mira, Deer);
        var start = mira.Character.Position;
        mira.Request(new RushReq { pos = start.ToMessage(), des = (start + (5 * Vector3.UnitX)).ToMessage() });
        stage.Wait(0.1);

        // The rider gets a message of her own, while the onlooker learns it from the mountId.
        Assert.Single(mira.All<DownMountRsp>());
        Assert.Equal(-1, bo.UpdatesOf(mira.Character).Last().fighterProp!.mountId);
    }

    [Fact]
    public async Task Walker_who_mounts_on_a_long_leg_arrives_at_the_mounts_speed()
    {
        var mira = await JoinWithLooks("Mira");
        // The leg is 77 units long. At a walking speed of 5 units per second, 11 seconds would
        // cover 55, so arriving in time takes the speed of the mount for a leg begun on foot.
        var (start, goal) = (new Vector3(-38, 0, 13), new Vector3(39, 0, 13));
        mira.Character.TeleportTo(start);
        mira.Walk(start, goal);
        mira.Request(new UseItemReq { itemUid = UidOf(mira, Deer), itemNum = 1 });
        stage.Wait(11);

        Assert.Equal(0, mira.Character.Position.DistanceTo(goal), 0.1);
        mira.Stop(goal);
        // An empty log shows that the server did not object to the stop at the goal.
        Assert.Empty(stage.Server.Log);
    }

    /// <summary>
    /// Searches the newest CreatePackItemRsp and throws unless it holds the item exactly once, so a
    /// later message about other items would hide the looks.
    /// </summary>
    static int UidOf(RecordingClient client, int item) =>
        client.Last<CreatePackItemRsp>().packItemList.Single(stack => stack.itemId == item).uid;

    async Task<RecordingClient> JoinWithLooks(string name)
    {
        var client = await stage.Join(name);
        client.Request(new ChannelChatReq { channelType = 2, content = new() { text = "/looks" } });
        return client;
    }

    /// <summary>
    /// Steps before the request to let earlier changes go out by themselves, and after it so that
    /// the new look has been sent when the caller checks.
    /// </summary>
    void Use(RecordingClient client, int item)
    {
        stage.Wait(0.1);
        client.Request(new UseItemReq { itemUid = UidOf(client, item), itemNum = 1 });
        stage.Wait(0.1);
    }
}
