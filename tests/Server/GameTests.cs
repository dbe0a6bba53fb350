using System.Text;
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class GameTests
{
    [Fact]
    public async Task Bag_operations_are_applied_and_sent_to_the_client()
    {
        await using var server = await TestServer.Start();
        var client = await server.Play("Mira", "云清歌");
        var (pills, chest) = (Find(2001), Find(3001));
        Assert.Equal((30, 22), (client.Bag!.openSlotNum, client.Bag.freeSlotNum));

        client.Send(new SplitItemReq { uid = pills.uid, num = 10 });
        Assert.Equal(20, Assert.Single((await client.Receive<UpdatePackItemRsp>()).packItemList).itemNum);
        var part = Assert.Single((await client.Receive<CreatePackItemRsp>()).packItemList);
        Assert.Equal((2001, 10), (part.itemId, part.itemNum));
        await client.Receive<SplitItemRsp>();

        client.Send(new UseItemReq { itemUid = chest.uid, itemNum = 2 });
        Assert.Equal(1, Assert.Single((await client.Receive<UpdatePackItemRsp>()).packItemList).itemNum);
        Assert.Equal(376, Assert.Single((await client.Receive<UpdateAssetRsp>()).assets).assetNum);
        Assert.Equal((0, 3001), (await client.Receive<UseItemRsp>()) is var used ? (used.errCode, used.itemId) : default);

        client.Send(new SellItemReq { itemUid = part.uid, itemNum = 10 });
        Assert.Equal(part.uid, Assert.Single((await client.Receive<DestroyPackItemRsp>()).uidList));
        Assert.Equal(426, Assert.Single((await client.Receive<UpdateAssetRsp>()).assets).assetNum);
        await client.Receive<SellItemRsp>();

        client.Send(new OpenBagSlotReq { num = 5 });
        await client.Receive<UpdateAssetRsp>();
        Assert.Equal(35, (await client.Receive<OpenBagSlotRsp>()).openSlotNum);

        // Requests for items that the player doesn't own are rejected.
        Assert.Equal(100, (await client.Request<UseItemRsp>(new UseItemReq { itemUid = chest.uid, itemNum = 2 })).errCode);
        Assert.Equal(100, (await client.Request<SellItemRsp>(new SellItemReq { itemUid = chest.uid, itemNum = -5 })).errCode);
        var twice = new BatchSellItemReq();
        twice.uidList.AddRange([pills.uid, pills.uid]);
        Assert.Equal(100, (await client.Request<BatchSellItemRsp>(twice)).errCode);
        Assert.Equal(100, (await client.Request<OpenBagSlotRsp>(new OpenBagSlotReq { num = 26 })).errCode);

        PPackItem Find(int kind) => client.Bag!.packItemList.Single(item => item.itemId == kind);
    }

    [Fact]
    public void Sorting_merges_stacks_of_the_same_item()
    {
        var bag = Bag.Initial;
        var pills = bag.Items.Single(item => item.Kind == 2001);
        var sorted = bag.Split(pills.Uid, 4)!.Take(bag.Items[0].Uid, 1)!.Sort();
        Assert.Equal(30, sorted.Items.Single(item => item.Kind == 2001).Count);
        Assert.Equal(Enumerable.Range(1, 7), sorted.Items.Select(item => item.Slot));
    }

    [Theory]
    [InlineData(9999, 1, "a monster gives the unknown item 9999")]
    [InlineData(1001, 2, "a monster gives more than a stack of item 1001")]
    public void Drop_that_no_bag_slot_can_hold_is_refused_at_start(int item, int count, string error)
    {
        var json = $$"""{ "monsters": { "7": { "drops": [{ "item": {{item}}, "count": {{count}} }] } } }""";
        Assert.Equal(error, Assert.Throws<InvalidDataException>(() => FightRules.Read(Encoding.UTF8.GetBytes(json))).Message);
    }

    [Fact]
    public async Task Chat_and_rankings_are_scoped_to_the_realm()
    {
        await using var server = await TestServer.Start();
        var (mira, tom) = (await server.Play("Mira", "云清歌"), await server.Play("Tom", "萧长风"));
        var stranger = await server.Play("Ann", "白若兰", realm: 2);
        mira.Send(new ChannelChatReq { channelType = 2, content = new PChatContent { text = " 大家好😀 ", voiceGuid = "x" } });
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
        Assert.Equal(ranking.OrderByDescending(member => member.ce), ranking);
        Assert.Empty((await stranger.Request<GetRankRsp>(new GetRankReq { rankType = 9 })).mList);
        // A role exists only in the realm it was created in.
        var (again, response) = await server.SignIn(await server.Web.GetToken("User.login", "Ann"), realm: 1);
        Assert.Empty(response.rolelist);
        Assert.Equal(1, (await server.SignIn(await server.Web.GetToken("User.login", "Ann"), realm: 99)).Response.errCode);
        again.Dispose();
    }
}
