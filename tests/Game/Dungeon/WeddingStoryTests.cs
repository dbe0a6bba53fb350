/*
 * Checks how a running wedding story uses the couple's record, both to cast an actor as the
 * partner and to fill the speech bubbles that a dungeon counter triggers. The constructor starts
 * story 1 on scripted rows and text. Each test then loads its table, creates story actors through
 * nodes and posts a notification, and reads the outcome from the actors' state.
 */
using CusProtobuf;
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class WeddingStoryTests : IDisposable
{
    readonly ActorStage stage = new();
    readonly WeddingEle couple = new() { nick1 = "Mira", nick2 = "Tom", roleType1 = 1, roleType2 = 2, playerId2 = 8 };

    public WeddingStoryTests()
    {
        var scripts = Shared.Of<ScriptTables>();
        scripts.Text = static (_, _) => "I, %s";
        scripts.Rows = static (table, _) => table == 27 ? StoryRow() : [];
        StoryManager.Instance.StartPlayStoryByID(1, 0, 0, 0);
    }

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Late_record_casts_the_partner_once()
    {
        stage.Load(StoryActionTable.LoadData, new StoryActionECont_Assemble
        {
            storyActionEContList = { new() { id = 1, career = 1, entityId = 11 }, new() { id = 2, career = 2, entityId = 12 } },
        });
        // Player id 8 equals the couple's playerId2, and roleType2 is 2, so the partner takes
        // entity 12 from the career 2 row and the name Tom. The node is added before the record is
        // posted, which makes the record the late part.
        stage.AddPlayer().ActData.PlayerID = 8;
        AddActor(slot: 1);
        NotificationManager.Instance.PostMessage(ENotificationInfo.StoryOverHeadHead, couple);
        var partner = stage.Registry.LastStoryActor!;
        Assert.Equal((12, "Tom", true), (partner.TypeID, partner.ActData.NickName, partner.IsInMarryStory));
        NotificationManager.Instance.PostMessage(ENotificationInfo.StoryOverHeadHead, couple);
        Assert.Same(partner, stage.Registry.LastStoryActor);
    }

    /// <summary>
    /// A bubble needs a row whose id and data both match the counter: round2 with value 3 shows
    /// nothing. consObject 1 inserts Mira and 2 inserts Tom; without it the %s ends up as {0}.
    /// </summary>
    [Theory]
    [InlineData("round1", 1, "I, Mira", "I, Mira")]
    [InlineData("round2", 2, "I, {0}", null)]
    [InlineData("round3", 3, null, "I, Tom")]
    [InlineData("round2", 3, null, null)]
    [InlineData("round1", 4, null, null)]
    public void Counter_becomes_the_bubble_of_its_speakers(string key, int row, string? first, string? second)
    {
        stage.Load(StoryDialogTable.LoadData, new StoryDialogECont_Assemble
        {
            storyDialogEContList =
            {
                new() { id = 1, data = "round1", textId = 1, entityId = "[0,1]", consObject = 1 },
                new() { id = 2, data = "round2", textId = 1 },
                new() { id = 3, data = "round3", textId = 1, consObject = 2 },
            },
        });
        StoryManager.Instance.StoryActorInfo = couple;
        var (left, right) = (AddActor(slot: 0), AddActor(slot: 1));
        List<PPlayCount> counters = [new() { key = key, value = row }];
        NotificationManager.Instance.PostMessage(ENotificationInfo.DupPropCount, counters);
        Assert.Equal((first, second), (left.Bubble.Content, right.Bubble.Content));
    }

    static TableDataReq[] StoryRow()
    {
        var actions = new TableDataReq();
        // Action 9 has no row in the table that the casting test loads, so reaching action 2 shows
        // that a gap in the list is passed over.
        actions.SetStringData("actionId", "[1,9,2]");
        return [actions];
    }

    Actor AddActor(int slot)
    {
        // The registry only offers the latest actor, so it has to be read before another one is
        // created.
        stage.Game.App.World.Create("node").Add(new StoryCreateActorNode { actorID = slot });
        return stage.Registry.LastStoryActor!;
    }
}
