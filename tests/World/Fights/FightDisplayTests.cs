/*
 * Checks what the client shows for fights and items: flying numbers, item pop-ups, the target's
 * bar and the player's bar. The constructor joins a player and waits a second, and each test then
 * drives the client's managers directly or sends it a server message. Hit feeds the number
 * display, AddMonster creates an actor that the server doesn't know, and Shown reads back the
 * visible texts in sorted order. The displays change only as frames pass, so most checks follow a
 * wait or a step.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>Numbers, bars and pop-ups with the sample world's panels. The actors exist on the client only.</summary>
public sealed class FightDisplayTests : IDisposable
{
    readonly WorldStage stage = new(static settings => settings with { CreaturesWander = false });
    readonly Actor player;

    public FightDisplayTests()
    {
        Client = stage.Join("Mira");
        stage.Wait(1);
        player = ActorManager.Instance.Player!;
    }

    GameClient Client { get; }

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Numbers_are_worded_capped_and_queued()
    {
        var boar = AddMonster(10002);

        // The first numbers arrive before their panels have loaded.
        Hit(boar, EFlyNumType.DamageCast, EHurtType.knocking, 12);
        Hit(boar, EFlyNumType.DamageCast, EHurtType.dodge, 12);
        Hit(boar, EFlyNumType.DamageFollowerCast, EHurtType.Normal, 7);
        Hit(player, EFlyNumType.DamageReceive, EHurtType.Normal, -5);
        stage.Wait(0.3);
        // The order is that of Ordinal sorting, '+' before '-' before letters, not that of the
        // hits. A received amount of -5 reads as a gain of 5, a knocking hit gets the CRIT prefix,
        // and a dodge hides its 12 behind MISS.
        Assert.Equal(["+5", "-7", "CRIT 12", "MISS"], Numbers());
        stage.Wait(1.2);
        Assert.Empty(Numbers());

        for (var amount = 5; amount >= 0; amount--) Hit(boar, EFlyNumType.DamageCast, EHurtType.Normal, amount);
        stage.Step();
        // The numbers have to outlive their actor: the boar is gone before they are read.
        ActorManager.Instance.DestroyActor(boar);
        stage.Wait(0.5);
        // Six hits went in, from 5 down to 0, and five numbers remain. The oldest, 5, is the one
        // given up, while 0 is shown like any other amount.
        Assert.Equal(["0", "1", "2", "3", "4"], Numbers());
        stage.Wait(0.5);

        for (var amount = 1; amount <= 7; amount++) Hit(player, EFlyNumType.DamageReceive, EHurtType.Normal, amount);
        var played = new List<string>();
        for (var frame = 0; frame < 200; frame++)
        {
            stage.Step();
            played.Add(string.Concat(Numbers()));
        }
        // Numbers over the player play one at a time; two in the same frame would add a joined
        // text such as "-1-2". Of seven hits the first four and the newest survive, and 5 and 6
        // are dropped. Distinct keeps the order of first appearance, so the empty text stands
        // once, for the first frame and all later gaps.
        Assert.Equal(["", "-1", "-2", "-3", "-4", "-7"], played.Distinct());
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void A_grown_stack_pops_up_with_the_gained_count()
    {
        // The same uid and slot make these updates of one stack. Its count goes from nothing to 2,
        // down to 1 and up to 4, which gives gains of 2 and 3 and no line for the loss.
        foreach (var count in (int[])[2, 1, 4])
        {
            var update = new UpdatePackItemRsp();
            update.packItemList.Add(new PPackItem { uid = 900, itemId = 3005, itemNum = count, slot = 19 });
            stage.Server.Player("Mira").Send(update);
            stage.Wait(0.3);
        }

        var lines = Shown(UIRoot.Instance.Transform.Children.Single(static node => node.Object.Name == "HUD_ItemAddRoot").Object);
        Assert.Equal(["Boar Tusk ×2", "Boar Tusk ×3"], lines);
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Bars_follow_their_target_without_garbage_and_leave_with_it()
    {
        var (lion, bars) = (AddMonster(10003), BloodUIManager.Instance);
        lion.ActData.MaxHP = 5000;
        lion.ActData.HP = 5000;
        NotificationManager.Instance.PostMessage(41, (double)EAttackPolicy.peace);
        stage.Wait(0.5);
        BattleTargetManager.Instance.HandSelectLockedTarget(lion);
        Client.WaitForPanel("targetblood");
        Assert.Equal(("Stone Lion (Boss)", "X5"), (TextOf("targetblood", "targetname"), TextOf("targetblood", "hptext")));
        lion.ActData.HP = 1250;
        stage.Step();
        // Both counters match the HP divided by 1000 and rounded up: 5000 gives X5, and 1250 gives
        // X2.
        Assert.Equal(("X2", 0.25f), (TextOf("targetblood", "hptext"), Panels.Fill("targetblood", "targethp")));

        const string PlayerBar = "main_player_blood_bar";
        var data = player.ActData;
        data.shield = 30;
        data.shieldMax = 40;
        // With no guard maximum the shield has a single row, shield3. Once guardMax is 10, two
        // other rows replace it: guard at 5 of 10 fills 0.5, and shield at 30 of 40 fills 0.75.
        data.guardMax = 0;

        bars.PlayerBloodPnl.Show(player);
        Client.WaitForPanel(PlayerBar);
        Assert.Equal(["shield3"], ShownRows());
        data.guard = 5;
        data.guardMax = 10;
        stage.Wait(0.2);
        Assert.Equal(["shield", "shield2"], ShownRows());
        Assert.Equal((0.5f, 0.75f), (Panels.Fill(PlayerBar, "shield_img"), Panels.Fill(PlayerBar, "shield_img2")));

        // Puts a number on screen before the measurement, so that the loop below updates a live
        // number and a live bar, with their loading already done.
        Hit(lion, EFlyNumType.DamageCast, EHurtType.Normal, 1);
        stage.Wait(0.3);
        // Counts this thread's allocations only. The two Update methods are called directly
        // because a whole stage step would include the work of everything else.
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var frame = 0; frame < 10; frame++)
        {
            bars.Update();
            FlynumManager.Instance.Update();
        }
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        ActorManager.Instance.DestroyActor(lion);
        stage.Step();
        Assert.False(Panels.Find("targetblood")!.IsPanelShowing);
        NotificationManager.Instance.PostCommand(NoticeCommand.DUP_OVER);
        Assert.False(Panels.Find(PlayerBar)!.IsPanelShowing);
        Assert.Empty(Client.Errors);

        static IEnumerable<string> ShownRows() =>
            ((string[])["shield", "shield2", "shield3"]).Where(static id => Panels.Element(PlayerBar, id)!.IsElemShowing);
    }

    [Fact]
    public void Tap_on_the_boss_bar_does_not_walk_the_player_to_the_ground_behind_it()
    {
        Client.ChangeMap(MapIds.Cave);
        Client.SkipStory();
        stage.Wait(1);
        var lion = AddMonster(10003);
        NotificationManager.Instance.PostMessage(41, (double)EAttackPolicy.peace);
        BattleTargetManager.Instance.HandSelectLockedTarget(lion);
        Client.WaitForPanel("targetblood");
        var (start, bar) = (Position(), Panels.Bounds("targetblood", "plate").Center);
        Client.Tap(bar.X, bar.Y);
        stage.Wait(0.5);
        Assert.Equal(start, Position());

        ActorManager.Instance.DestroyActor(lion);
        stage.Wait(0.5);
        // The same pixel now moves the player. This proves that there is walkable ground behind
        // the bar, so the first tap was stopped by the bar and not by the place.
        Client.Tap(bar.X, bar.Y);
        stage.Wait(0.5);
        Assert.NotEqual(start, Position());

        static Vector3 Position() => ActorManager.Instance.Player!.Pos;
    }

    static void Hit(Actor actor, EFlyNumType kind, EHurtType type, long amount) =>
        FlynumManager.Instance.ShowFlyNum(new FlyNumRequest(actor, kind, type, amount, Vector3.Zero));

    static IEnumerable<string> Numbers() => Shown(FlynumManager.Instance.FlyNumRoot);

    /// <summary>
    /// Hidden views are left out, non-breaking spaces become plain ones, and sorting makes the
    /// result independent of the order in the scene. The query is lazy and reads the scene when it
    /// is enumerated.
    /// </summary>
    static IEnumerable<string> Shown(SceneObject root) => root.GetAll<TextView>()
        .Where(static view => view.IsActuallyShowing)
        .Select(static view => view.GetTextContent().Replace('\u00A0', ' ')).Order(StringComparer.Ordinal);

    static string TextOf(string panel, string id) => Panels.Read(panel, id).Replace('\u00A0', ' ');

    /// <summary>
    /// Passes the same first argument on each call, which suffices while a test creates one
    /// monster. The monster stands one unit from the player along Z.
    /// </summary>
    Actor AddMonster(int type) => ActorManager.Instance.CreateMonster(
        900000, new PActorPropSet { monsterProp = new PMonsterProp { monsterId = type } },
        ActorManager.Instance.Player!.Pos + Vector3.UnitZ, 0);
}
