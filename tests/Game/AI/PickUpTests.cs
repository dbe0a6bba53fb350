/*
 * Checks how drops are picked up by the player, by a pet, in automatic battle and in maps that
 * collect drops in a list. The tests place drops and monsters on a BattleStage, step it, and
 * compare the requests sent to the server with the GUIDs of the drops. The server answers only
 * when a test calls Respond, so a test without it shows how the client behaves while a response is
 * outstanding.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Protocol;
using static Vorn.Game.Tests.BattleStage;

namespace Vorn.Game.Tests;

public sealed class PickUpTests : IDisposable
{
    /// <summary>
    /// The text ids are matched against the texts shown to the player. Refused serves as an error
    /// code in a response.
    /// </summary>
    const int BagFullText = 7007, NotYoursText = 7026, Refused = 101;

    readonly BattleStage stage = new();

    /// <summary>
    /// Evaluated anew at each use, so it includes what was sent since the last look.
    /// </summary>
    IEnumerable<uint> Requested => stage.Sent<PickUpReq>(EProtocol.PickUpItemReq).Select(static request => request.uid);

    uint[][] RequestedLists =>
        [.. stage.Sent<PickUpListReq>(EProtocol.PickUpItemListReq).Select(static request => request.uids.ToArray())];

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Drop_flies_in_an_arc_from_its_dropper_and_is_picked_up_only_after_landing()
    {
        var drop = stage.AddDrop(Ahead(0), stage.AddMonster(Ahead(3)));
        drop.AssertAt(Ahead(3));

        // After about 0.2 seconds the drop is halfway, 1.5 of 3 units, and 0.6 above the ground.
        // It ends right at the player, so reach alone would allow a pick and only the flight holds
        // it back.
        stage.Step(0.2f + (1 / 60f));
        drop.AssertAt(Ahead(1.5f) + (Vector3.UnitY * 0.6f), 0.05f);
        Assert.False(drop.ActData.isPick);
        stage.Step(0.3f);

        drop.AssertAt(Ahead(0));
        Assert.Equal([drop.GUID], Requested);
    }

    [Theory]
    [InlineData(0.49f, 1)]
    [InlineData(0.5f, 0)]
    public void Drop_within_reach_is_requested_once(float distance, int requests)
    {
        // The drop floats 2 above the player and is still within reach at 0.49, so height does not
        // count. The limit of 0.5 itself is already too far.
        stage.AddDrop(stage.Player.Pos + new Vector3(0, 2, distance));

        // Half a second spans many frames, and the drop must be asked for in only one of them.
        stage.Step(0.5f);

        Assert.Equal(requests, Requested.Count());
    }

    [Fact]
    public void Pet_requests_drops_near_itself_at_intervals_while_its_owner_lives()
    {
        // The monster stands in for a pet 12 ahead of its owner, near the drops and far from the
        // player, so only the pet can reach them. The state is not attached to it; the test calls
        // DoInState itself.
        var state = new PetPickState();
        state.Init(stage.AddMonster(Ahead(12)), stage.Player);
        Actor[] drops = [stage.AddDrop(Ahead(13)), stage.AddDrop(Ahead(14))];
        StaticModuleFunc.ChangeAIState(true);

        stage.Player.IsDead = true;
        state.DoInState();
        Assert.DoesNotContain(drops, static drop => drop.ActData.isPick);
        stage.Player.IsDead = false;
        state.DoInState();
        // The second call comes at the same time as the first and must do nothing, because the
        // interval has not passed.
        state.DoInState();
        Assert.Single(drops, static drop => drop.ActData.isPick);
        stage.Step(0.25f);
        state.DoInState();
        // Sorted, as the order in which the pet takes the two drops is not fixed.
        Assert.Equal(drops.Select(static drop => drop.GUID), Requested.Order());
    }

    [Theory]
    [InlineData(BagFullText)]
    [InlineData(NotYoursText)]
    public void Warning_is_repeated_only_after_the_player_has_walked_away(int text)
    {
        var drop = stage.AddDrop(Ahead(0));
        // Each case blocks the pick in its own way: the bag for this type of item is full, or the
        // drop belongs to another player.
        if (text == BagFullText) stage.Player.BagFullList = [((OnLineItemData)drop.ActData).BagType];
        else drop.ActData.OwnerUidList = [UserDataManager.Instance.DBID + 1];

        // The first stop warns. Going 1.9 away is too little to warn again, while 2.1 is enough,
        // so the last stop gives the second and final warning.
        foreach (var distance in (float[])[0, 1.9f, 0, 2.1f, 0])
        {
            stage.Player.Pos = Ahead(distance);
            stage.Step(0.1f);
        }

        Assert.Equal([text, text], stage.ShownTexts.Where(id => id == text));
        Assert.Empty(Requested);
    }

    [Fact]
    public void Automatic_battle_fetches_its_own_drops_first_and_does_not_wait_for_the_response()
    {
        // The player's own drops lie farther away than the foreign drop and the monster, so
        // distance alone would choose the wrong order.
        Actor[] own = [stage.AddDrop(Ahead(3)), stage.AddDrop(Ahead(-3))];
        stage.AddDrop(Ahead(1)).ActData.OwnerUidList = [UserDataManager.Instance.DBID + 1];
        stage.AddMonster(Ahead(-1));

        stage.Input.AIButtonPress();
        stage.StepUntil(() => stage.Player.State() == ECharactorStateECont.SkillState);

        // Both requests are out before the first skill although no response has come. The player
        // has also walked past the foreign drop without a warning.
        Assert.Equal(own.Select(static drop => drop.GUID), Requested.Order());
        Assert.DoesNotContain(NotYoursText, stage.ShownTexts);
    }

    [Fact]
    public void Walk_to_a_drop_is_not_restarted_on_the_way()
    {
        stage.AddDrop(Ahead(8));
        stage.Input.AIButtonPress();
        // Lets the walk begin, so that there is a path whose waypoint can be replaced.
        stage.Step(0.1f);
        // A new path search would replace this waypoint with the drop's position.
        var marker = Ahead(7.5f);
        stage.Player.NavAgent!.ResetPeakPos(marker);

        stage.Step(0.5f);

        Assert.Equal(marker, stage.Player.NavAgent.NextPos);
    }

    [Fact]
    public void Quick_pick_map_requests_all_drops_once_and_again_after_a_new_drop()
    {
        stage.Maps.Level.isInQuickPickMap = true;
        var (first, second) = (stage.AddDrop(Ahead(3)), stage.AddDrop(Ahead(4)));
        stage.Input.AIButtonPress();
        // The list is held back for a while to gather drops: nothing is sent after 0.8 seconds,
        // but one list is out by 1.8.
        stage.Step(0.8f);
        Assert.Empty(RequestedLists);
        stage.Step(1);

        Respond(new PickUpListRsp { uids = { first.GUID } });
        // A refused drop stays wanted. The next list holds it together with the new third drop,
        // while the accepted first one is gone.
        Respond(new PickUpListRsp { errCode = Refused, uids = { second.GUID } });
        var third = stage.AddDrop(Ahead(5));
        stage.Step(2);

        Assert.Equal([[first.GUID, second.GUID], [second.GUID, third.GUID]], RequestedLists);
        Assert.Empty(Requested);
        stage.Player.AssertAt(ControlStage.Start);
    }

    [Theory]
    [InlineData("picked up")]
    [InlineData("removed")]
    [InlineData("left behind")]
    public void Quick_pick_list_forgets_a_drop_without_a_model_that_is(string how)
    {
        // Creating the item is enough to put it on the list, before it has a model.
        var drop = ActorManager.Instance.CreateItem(900, null, Ahead(8), 0);
        Assert.True(PickItemListControl.Instance.HasUnsentList);

        // Each way takes a different path: the server's answer, the removal of the actor, or the
        // clearing when the map is left.
        if (how == "picked up") Respond(new PickUpListRsp { uids = { drop.GUID } });
        else if (how == "removed") ActorManager.Instance.DestroyActor(drop);
        else ActorManager.Instance.OnExit("CHANGE_DUP");

        Assert.False(PickItemListControl.Instance.HasUnsentList);
    }

    [Fact]
    public void Quick_pick_map_goes_on_fighting_while_its_list_has_no_response()
    {
        stage.Maps.Level.isInQuickPickMap = true;
        stage.AddDrop(Ahead(3));
        stage.Input.AIButtonPress();
        // Long enough for the list to be sent. It is left unanswered, so the fight has to start
        // without a response and without a second list.
        stage.Step(1.5f);

        stage.AddMonster(Ahead(1));

        stage.StepUntil(() => stage.Player.State() == ECharactorStateECont.SkillState);
        Assert.Single(RequestedLists);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Pet_picks_up_from_afar_only_during_automatic_battle(bool isAutomatic)
    {
        var drop = stage.AddDrop(Ahead(14));
        StaticModuleFunc.ChangeAIState(isAutomatic);

        // Distance is ignored by the argument, so at 14 units only the automatic battle decides.
        Assert.Equal(isAutomatic, ((ItemStateControl)drop.ActStateControl!).TryPick(isPetPick: true, ignoreDis: true));
        Assert.Equal(isAutomatic, Requested.Any());
    }

    void Respond(PickUpListRsp response)
    {
        // The response is encoded and takes the normal network route; it is handled only when the
        // game steps.
        stage.Maps.Game.SendToGame(EProtocol.PickUpItemListRsp, MessageCodec.Encode(response));
        stage.Maps.Game.Step();
    }
}
