/*
 * Checks what a kill or a herb yields: experience, levels, drops on the ground and items in the
 * bag. The tests kill weak monsters through the stage, send the requests a client would send, and
 * compare the answers with the entities left on the map. KillHare and PickUp carry the steps that
 * several tests share. The expected numbers follow from the rules and tables in TestFights and
 * from the stack of 30 pills that a new player owns.
 */
using System.Numerics;
using CusProtobuf;
using static Vorn.Server.Tests.TestFights;

namespace Vorn.Server.Tests;

public sealed class RewardTests : IDisposable
{
    readonly MapStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public async Task Kill_sends_the_death_and_the_experience_then_removes_the_corpse()
    {
        var (mira, bo, idle) = (await stage.Join("Mira"), await stage.Join("Bo"), await stage.Join("Idle"));
        var boar = stage.Spawn(Boar, mira, 2);
        // The boar is sent walking and dies before time passes, so the check below for no move
        // messages shows that death cancels the walk.
        boar.WalkTo(boar.Position + new Vector3(0, 0, 5));
        stage.Hurt(bo.Character, boar, 10);
        stage.Hurt(mira.Character, boar, 1000);
        // The corpse must still be in view after 1.8 s and gone after 2.1 s.
        stage.Wait(1.8);
        Assert.Contains(boar.Uid, mira.InView);
        stage.Wait(0.3);

        Assert.DoesNotContain(boar.Uid, mira.InView);
        Assert.Empty(mira.All<StartMoveRsp>());
        // The killer is the one who struck last, yet Bo also gets the full 60 experience for a
        // blow of 10. The idle player sees the death but earns nothing.
        Assert.Equal(mira.Character.Uid, Assert.Single(idle.All<SyncActorDieRsp>()).killerId);
        Assert.Empty(idle.All<AddExpRsp>());
        // 60 experience completes the levels of 20 and 30.
        Assert.All([mira, bo], client => Assert.Equal((3, 10), (client.Last<AddExpRsp>().level, client.Last<AddExpRsp>().exp)));
        var update = idle.UpdatesOf(mira.Character)[^1];
        // Level 3 gives 100 + 2 * 50 = 200 life, and the level-up also fills it.
        Assert.Equal((3, 200ul, 200ul), (update.playerProp!.level, update.fighterProp!.hp, update.fighterProp.hpmax));

        mira.Request(new RoleListReq());
        Assert.Equal(3, mira.Last<RoleListRsp>().rolelist[0].level);
    }

    [Fact]
    public async Task Drop_goes_once_into_the_bag_of_its_owner_within_reach()
    {
        var (mira, bo) = (await stage.Join("Mira"), await stage.Join("Bo"));
        // The hare dies 15 m away, so its owner can't reach the pills until she is moved there.
        var pills = KillHare(mira, -15).Single(static drop => drop.Stack.Kind == Pills);
        bo.Character.TeleportTo(pills.Position);
        // Code 101 covers each refusal here: not the owner, too far away, and already taken.
        Assert.Equal(101, PickUp(bo, pills));
        Assert.Equal(101, PickUp(mira, pills));
        mira.Character.TeleportTo(pills.Position);
        Assert.Equal(0, PickUp(mira, pills));
        Assert.Equal(101, PickUp(mira, pills));

        // The 2 pills join the 30 in the bag, and the repeated request adds no more.
        Assert.Equal(32, Assert.Single(mira.All<UpdatePackItemRsp>()).packItemList.Single().itemNum);
        // The sword was left lying. With the 0.1 s in KillHare it is 59.1 s old at the first check
        // and 60.1 s old at the second.
        stage.Wait(59);
        Assert.Single(mira.Character.Map.Entities.OfType<Drop>());
        stage.Wait(1);
        Assert.Empty(mira.Character.Map.Entities.OfType<Drop>());
    }

    [Fact]
    public async Task Drops_of_monsters_that_die_on_one_spot_land_apart()
    {
        var mira = await stage.Join("Mira");
        for (var i = 0; i < 3; i++) KillHare(mira, 5);
        var drops = KillHare(mira, 5);

        Assert.Equal(8, drops.Count);
        // The one drop within 1.2 m of each drop is that drop itself.
        Assert.All(drops, drop => Assert.Single(drops, other => other.Position.DistanceTo(drop.Position) < 1.2f));
    }

    [Fact]
    public async Task List_picks_up_what_fits_and_leaves_the_rest()
    {
        var mira = await stage.Join("Mira");
        var stack = mira.Last<BagInitRsp>().packItemList.Single(static item => item.itemId == Pills).uid;
        // Each split moves one pill into a free slot until the bag is full. Dropped pills can then
        // still join a stack, but a sword needs a slot of its own.
        for (var free = Bag.Initial.FreeSlots; free > 0; free--) mira.Request(new SplitItemReq { uid = stack, num = 1 });
        var drops = KillHare(mira, 1);
        var request = new PickUpListReq { uids = { drops[0].Uid, drops[1].Uid, 5 } };
        mira.Request(request);
        mira.Request(request);

        // The first request succeeds in part and names only what was taken; the second finds
        // nothing more to take and fails.
        Assert.Equal([0, 101], mira.All<PickUpListRsp>().Select(static response => response.errCode));
        Assert.Equal([drops[0].Uid], mira.All<PickUpListRsp>()[0].uids);
        Assert.Equal(Sword, Assert.Single(mira.Character.Map.Entities.OfType<Drop>()).Stack.Kind);
    }

    [Theory]
    [InlineData(1.5, 0, false, true)]
    [InlineData(0.5, 0, false, false)]
    [InlineData(1.5, 6, false, false)]
    [InlineData(1.5, 0, true, false)]
    public async Task Herb_takes_time_and_nearness_and_grows_again(double seconds, float walksOff, bool aborts, bool isGathered)
    {
        var mira = await stage.Join("Mira");
        mira.ChangeMap(TestWorld.Dungeon);
        // The query is lazy and runs again at each Single, so the last check sees the herb that
        // stands there by then.
        var herbs = mira.Character.Map.Entities.OfType<Herb>();
        var uid = herbs.Single().Uid;
        mira.Request(new StartCollectReq { uid = uid });
        stage.Wait(seconds);
        mira.Character.TeleportTo(mira.Character.Position - new Vector3(walksOff, 0, 0));
        if (aborts) mira.Request(new AbortCollectReq { uid = uid });
        mira.Request(new FinishCollectReq { uid = uid });

        Assert.Equal(isGathered, mira.Last<FinishCollectRsp>().errCode == 0);
        Assert.Equal(isGathered ? 1 : 0, mira.All<UpdatePackItemRsp>().Count);
        stage.Wait(11);
        // A gathered herb comes back within 11 s under a new uid, while one that wasn't gathered
        // keeps its uid.
        Assert.Equal(isGathered, herbs.Single().Uid != uid);
    }

    static int PickUp(RecordingClient client, Drop drop)
    {
        client.Request(new PickUpReq { uid = drop.Uid });
        return client.Last<PickUpRsp>().errCode;
    }

    /// <summary>
    /// Returns all drops on the map, including those of earlier kills. The blow of 100 exceeds the
    /// hare's 18 life, and the short wait lets the drops appear.
    /// </summary>
    List<Drop> KillHare(RecordingClient client, float east)
    {
        stage.Hurt(client.Character, stage.Spawn(Hare, client, east), 100);
        stage.Wait(0.1);
        return [.. client.Character.Map.Entities.OfType<Drop>()];
    }
}
