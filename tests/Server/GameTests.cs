/*
 * Covers the bag, the use of items, the check of drop rules at load time, and chat and rankings.
 * The bag tests send requests through a recording client on a MapStage and read the last message
 * of each type. Sorting and rule reading are tested directly, without a player. The realm test
 * starts a whole server, since it needs sign-ins to different realms. Steps within a test build on
 * each other, so coins and counts carry over from one request to the next.
 */
using System.Text;
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class GameTests
{
    [Fact]
    public async Task Bag_operations_are_applied_and_sent_to_the_client()
    {
        using var stage = new MapStage();
        var mira = await stage.Join("Mira");
        var slots = mira.Last<BagInitRsp>().openSlotNum;
        var (pills, chest) = (UidOf(2001), UidOf(3001));

        mira.Request(new SplitItemReq { uid = pills, num = 10 });
        // The stack of 30 keeps 20, and the 10 that were split off arrive as a new item.
        Assert.Equal(20, Assert.Single(mira.Last<UpdatePackItemRsp>().packItemList).itemNum);
        var part = Assert.Single(mira.Last<CreatePackItemRsp>().packItemList);
        Assert.Equal((2001, 10), (part.itemId, part.itemNum));

        mira.Request(new UseItemReq { itemUid = chest, itemNum = 2 });
        // Two of three chests are used up, which leaves one for the rejected request further down.
        Assert.Equal(1, Assert.Single(mira.Last<UpdatePackItemRsp>().packItemList).itemNum);
        Assert.Equal((0, 3001, 376L), (mira.Last<UseItemRsp>().errCode, mira.Last<UseItemRsp>().itemId, Coins()));

        mira.Request(new SellItemReq { itemUid = part.uid, itemNum = 10 });
        Assert.Equal(part.uid, Assert.Single(mira.Last<DestroyPackItemRsp>().uidList));
        // Ten pills bring 50 coins, 5 each.
        Assert.Equal(426, Coins());

        mira.Request(new OpenBagSlotReq { num = 5 });
        // The five slots cost 50 coins, 10 each, which brings the balance back to 376.
        Assert.Equal((slots + 5, 376L), (mira.Last<OpenBagSlotRsp>().openSlotNum, Coins()));

        // Requests for items that the player doesn't own are rejected.
        mira.Request(new UseItemReq { itemUid = chest, itemNum = 2 });
        // A negative count must not pass as a sale, and the batch below names the same stack
        // twice, which must not be paid twice.
        mira.Request(new SellItemReq { itemUid = chest, itemNum = -5 });
        mira.Request(new BatchSellItemReq { uidList = { pills, pills } });
        mira.Request(new OpenBagSlotReq { num = 26 });
        Assert.Equal([100, 100, 100, 100],
            [mira.Last<UseItemRsp>().errCode, mira.Last<SellItemRsp>().errCode, mira.Last<BatchSellItemRsp>().errCode,
             mira.Last<OpenBagSlotRsp>().errCode]);

        // Looks in the bag as it was at joining. The uids of the stacks stay valid after that, but
        // the counts there grow stale.
        int UidOf(int kind) => mira.Last<BagInitRsp>().packItemList.Single(item => item.itemId == kind).uid;
        long Coins() => mira.Last<UpdateAssetRsp>().assets[0].assetNum;
    }

    [Fact]
    public async Task Pills_heal_one_dose_at_a_time_and_an_item_without_a_use_is_kept()
    {
        using var stage = new MapStage();
        var mira = await stage.Join("Mira");
        // At full life a pill is refused and not used up.
        Assert.Equal(1, Use(TestFights.Pills));
        stage.Hurt(stage.Spawn(TestFights.Boar, mira, 2), mira.Character, 60);
        var wounded = mira.Character.Health;

        // The calls run from left to right: the first dose starts, the second is refused while the
        // first still heals, and item 3002 has no use.
        Assert.Equal([0, 1, 1], [Use(TestFights.Pills), Use(TestFights.Pills), Use(3002)]);
        stage.Wait(3.1);
        // The dose gives 10 life per second for 3 s. The player must still be wounded afterwards,
        // or the next use would be refused.
        Assert.Equal(wounded + 30, mira.Character.Health);
        // Only the two accepted doses were taken from the 30 pills.
        Assert.Equal([0, 28], [Use(TestFights.Pills), Assert.Single(mira.Last<UpdatePackItemRsp>().packItemList).itemNum]);

        int Use(int kind)
        {
            var item = mira.Last<BagInitRsp>().packItemList.Single(item => item.itemId == kind);
            mira.Request(new UseItemReq { itemUid = item.uid, itemNum = 1 });
            return mira.Last<UseItemRsp>().errCode;
        }
    }

    [Fact]
    public void Sorting_merges_stacks_of_the_same_item()
    {
        var bag = Bag.Initial;
        var pills = bag.Items.Single(item => item.Kind == 2001);
        // The split makes a second stack of pills and the take changes another item. Each call
        // works on the bag that the previous one returned, and null would mean that a step was
        // refused.
        var sorted = bag.Split(pills.Uid, 4)!.Take(bag.Items[0].Uid, 1)!.Sort(TestWorld.Bags);
        Assert.Equal(30, sorted.Items.Single(item => item.Kind == 2001).Count);
        // Slots count from 1 and have no gaps after sorting.
        Assert.Equal(Enumerable.Range(1, 7), sorted.Items.Select(item => item.Slot));
    }

    [Theory]
    [InlineData(9999, 1, "a monster gives the unknown item 9999")]
    [InlineData(1001, 2, "a monster gives more than a stack of item 1001")]
    public void Drop_that_no_bag_slot_can_hold_is_refused_at_start(int item, int count, string error)
    {
        // With two dollar signs only double braces insert a value, so the single braces stay part
        // of the JSON.
        var json = $$"""{ "monsters": { "7": { "drops": [{ "item": {{item}}, "count": {{count}} }] } } }""";
        var refusal = Assert.Throws<InvalidDataException>(() => FightRules.Read(Encoding.UTF8.GetBytes(json), TestWorld.Bags));
        Assert.Equal(error, refusal.Message);
    }

    [Fact]
    public async Task Chat_and_rankings_are_scoped_to_the_realm()
    {
        await using var server = await TestServer.Start();
        var (mira, tom) = (await server.Play("Mira", "云清歌"), await server.Play("Tom", "萧长风"));
        var stranger = await server.Play("Ann", "白若兰", realm: 2);
        // The spaces and the emoji test the clean-up of the text: the ends are trimmed, the emoji
        // survives and the voice id is dropped.
        mira.Send(new ChannelChatReq { channelType = 2, content = new PChatContent { text = " 大家好😀 ", voiceGuid = "x" } });
        // The sender gets her own line back too.
        foreach (var client in new[] { mira, tom })
        {
            var received = await client.Receive<ChannelChatMsgRsp>();
            var line = Assert.Single(received.msgList);
            Assert.Equal(
                (2, "云清歌", "大家好😀", ""),
                (received.channelType, line.sender!.nick, line.content!.text, line.content.voiceGuid ?? ""));
        }

        var ranking = (await stranger.Request<GetRankRsp>(new GetRankReq { rankType = 2 })).mList;
        Assert.Equal(100, ranking.Count);
        Assert.All(ranking, static member => Assert.InRange(member.roleType, 1, Roles.Careers));
        // OrderByDescending is stable, so members with equal values don't upset the comparison.
        Assert.Equal(ranking.OrderByDescending(member => member.ce), ranking);
        Assert.Empty((await stranger.Request<GetRankRsp>(new GetRankReq { rankType = 9 })).mList);
        // A role exists only in the realm it was created in.
        var (again, response) = await server.SignIn(await server.Web.GetToken("User.login", "Ann"), realm: 1);
        Assert.Empty(response.rolelist);
        // Realm 99 is refused at sign-in, whereas realm 1 accepts the account with an empty list
        // of roles.
        Assert.Equal(1, (await server.SignIn(await server.Web.GetToken("User.login", "Ann"), realm: 99)).Response.errCode);
        again.Dispose();
    }
}
