/*
 * Tests the names, bars and other overheads above actors by reading the texts and images beneath
 * the root of OverHeadManager. A test creates, moves or changes actors, posts notifications or
 * asks the server, and mostly steps the stage before it reads the screen again. Texts gives the
 * visible contents in sorted order, while Offset measures a line in pixels from the projected head
 * of its actor. Each test has its own stage with Mira in it, but the managers are static
 * instances, so helpers such as Player and Bus reach whatever game is running at that moment.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>The overheads with the sample world's panels and tables, judged by the texts that are on screen.</summary>
public sealed class OverheadTests : IDisposable
{
    /// <summary>
    /// Contents are compared with their colour tags. The player's own name is green, while other
    /// players' names are white.
    /// </summary>
    const string OwnName = "<color=#49FF70FF>Mira</color>";
    /// <summary>
    /// Uid is the id of the one player or monster that a test adds first; further monsters count up
    /// from it.
    /// </summary>
    const uint Uid = 9001, StatuePoint = 4, TotemPoint = 72;

    readonly WorldStage stage = new(static settings => settings with { CreaturesWander = false, Bots = 0 });

    public OverheadTests()
    {
        Client = stage.Join("Mira");
        stage.Wait(1);
    }

    /// <summary>Owned by the stage.</summary>
    GameClient Client { get; }

    static ActorManager Actors => ActorManager.Instance;

    static Actor Player => Actors.Player!;

    static NotificationManager Bus => NotificationManager.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Player_lines_stack_above_the_head_and_a_pooled_overhead_keeps_nothing()
    {
        var rich = AddPlayer(new() { nick = "<b>Bo</b>", guildName = "Cloud", titleId = 1, honorId = 1001, hangup = 1 });
        const string Name = "<color=#FFFFFFFF>‹b>Bo‹/b></color>";
        string[] lines = ["Away", Name, "[Cloud] Member", "Vale Legend"];
        // The pivots lie 25, 50, 75 and 135 pixels above the head. "Away" takes the lowest place
        // and moves the others up; without it the guild stands at 50, as the running test expects.
        // The angle brackets of the nick are replaced, so it can't act as markup.
        Assert.Equal([25, 50, 75, 135], lines.Select(text => Offset(text, rich).Y));
        Assert.Contains("Wanderer", Texts());

        rich.ActData.AssistPlayerId = 7;
        rich.ActData.totemOccpuant = 1;
        stage.Step();
        // The first of these titles takes the height that "Vale Legend" had, and the second stands
        // 60 pixels above it.
        Assert.Equal((135, 195), (Offset("Helping Hand", rich).Y, Offset("Totem Keeper", rich).Y));

        Actors.DestroyActor(Uid);
        var plain = AddPlayer(new() { nick = "Al" });
        plain.ActData.showRedname = 1;
        stage.Step();
        const string RedName = "<color=#FF4141>Al</color>";
        // The whole list is compared, so a guild, title or "Away" left over from the destroyed
        // player would fail here.
        Assert.Equal([OwnName, RedName], Texts());
        // The text begins half its width left of the head: one 40 pixels wide should have an X of
        // about -20, give or take 2.
        Assert.InRange(Offset(RedName, plain).X + (Find(RedName).PreferredWidth / 2), -2, 2);
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Names_stay_on_the_heads_while_running_and_zooming_without_garbage()
    {
        var other = AddPlayer(new() { nick = "Bo", guildName = "Cloud" });
        // The key is never released, so the player runs through all the frames below.
        Client.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: Key.W));
        var start = Player.Pos;
        for (var frame = 0; frame < 20; frame++)
        {
            CamManager.Instance.DealZoomValue(-0.3f);
            stage.Step();
            Assert.Equal(new Vector2(0, 50), Offset("[Cloud] Member", other));
            // The moving player's name may be one pixel off the usual 25, while the guild of the
            // player who stands still must be exact.
            Assert.InRange(Offset(OwnName, Player).Y, 24, 26);
        }
        // Without this the test could pass with a player who never ran.
        Assert.True(Vector3.Distance(start, Player.Pos) > 1);

        // Calls both updates directly, so that only their own allocations on this thread are
        // counted and not those of a whole frame.
        var before = GC.GetAllocatedBytesForCurrentThread();
        OverHeadManager.Instance.Update();
        OverHeadManager.Instance.LateUpdate();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void Names_return_after_a_full_screen_panel_a_reconnect_a_map_change_and_a_language_change()
    {
        Bus.PostCommand(NoticeCommand.FULL_SCREEN_UI_OPEN);
        Assert.False(HUDManager.Instance.HUDCanvas!.Enabled);
        Bus.PostCommand(NoticeCommand.FULL_SCREEN_UI_ClOSE);
        Assert.True(HUDManager.Instance.HUDCanvas.Enabled);

        // Run in this order on one client, so each change starts from the state that the one
        // before it left behind.
        Action[] changes =
        [
            () => Client.CutAndReconnect(),
            () =>
            {
                Client.ChangeMap(Cave);
                Client.SkipStory();
            },
            ReconnectWhileLoading,
            static () => Bus.PostMessage(ENotificationInfo.ChangeLanguage, 3),
            static () =>
            {
                HUDManager.Instance.HideHUDName(Player);
                Bus.PostCommand(NoticeCommand.PlayerRelive);
            },
        ];
        foreach (var change in changes)
        {
            change();
            stage.Wait(1);
            // Given a value, Single asks that it occur exactly once and lets other texts be. A
            // name that is lost or doubled fails.
            Assert.Single(Texts(), OwnName);
        }

        void ReconnectWhileLoading()
        {
            LevelManager.Instance.TryChangeToLevel(Valley);
            // Stops in the middle of the level change, so that the reconnect comes while loading
            // is still under way.
            Client.StepUntil(static () => LevelManager.Instance.BeingChangeDup);
            Client.Await<WaitForStartRsp>(NetworkStateManager.Instance.TryReconnect);
        }
    }

    [Fact]
    public void Npc_name_follows_a_language_change()
    {
        var elder = Actors.GetNPCByNPCType(1)!;
        // Brings the elder beside the player, because IsVisible ignores the top of the screen
        // where the NPCs stand.
        elder.Pos = Player.Pos + Vector3.UnitX;
        stage.Wait(1);
        Assert.Contains(Texts(), static text => text.Contains("Elder Song"));

        Bus.PostMessage(ENotificationInfo.ChangeLanguage, (int)MultiLanguage.simpleChinese);
        stage.Wait(1);
        Assert.Contains(Texts(), static text => text.Contains("松长老"));
    }

    [Fact]
    public void Morphed_player_has_its_name_on_the_head_of_the_morph()
    {
        Player.ActData.ChModel = 1;
        stage.Wait(1);
        Assert.True(Player.IsInTransState());
        // Head uses the height that the actor has now, so the usual 25 pixels show that the name
        // moved with the morph.
        Assert.InRange(Offset(OwnName, Player).Y, 24, 26);
    }

    [Fact]
    public void Winged_player_has_its_name_above_the_face()
    {
        new Wardrobe(Client).Use(Wardrobe.CraneWings);
        stage.Wait(1.5);
        // Higher than the usual 25 pixels, with a wide range.
        Assert.InRange(Offset(OwnName, Player).Y, 45, 75);
    }

    [Fact]
    public void Free_vip_honour_is_claimed_once_and_hidden_when_it_expires()
    {
        Player.ActData.vipLevel = 10;
        Player.IsFirstRecharge = false;
        HUDManager.Instance.ResetShowHUDName(Player);
        // The second reset must not claim again; Single below fails if the list holds two entries.
        HUDManager.Instance.ResetShowHUDName(Player);
        stage.Step();
        Assert.Contains("Trial", Texts());

        // An end time of 1 has long passed, so the next step is enough to hide the honour.
        Assert.Single(Actors.FreeVipHonorList!).endTime = 1;
        stage.Step();
        Assert.Equal([OwnName], Texts());
    }

    [Fact]
    public void Overheads_are_capped_and_go_to_the_actors_on_screen()
    {
        const int Cap = 20;
        // NowTime is in milliseconds and the end time in seconds. The 600 seconds added keep the
        // stones from running out during the test.
        var now = (int)(TimeManager.Instance.NowTime / 1000);
        var stones = Enumerable.Range(0, Cap + 1)
            .Select(i => Actors.CreateCountDownActor(210, Player.Pos + Vector3.UnitX, 0, $"stone {i}", now + 600)).ToList();
        stage.Wait(3);
        Assert.Equal(Cap, Texts().Count(static text => text.StartsWith("stone", StringComparison.Ordinal)));
        // The message may be logged more than once, so repeats are dropped first. No other error
        // may appear.
        Assert.Equal("CountDown超过最大HUD数量:20", Assert.Single(Client.Errors.Distinct()));

        // One stone of the 21 leaves the picture. Its overhead must go to the one that had none,
        // so that the other 20 are all named.
        stones[0].Pos += Vector3.UnitX * 10;
        stage.Wait(0.5);
        Assert.All(stones.Skip(1), stone => Assert.Contains(stone.ActData.NickName, Texts()));
    }

    [Fact]
    public void Actor_behind_the_camera_has_neither_a_name_nor_numbers_in_the_picture()
    {
        var other = AddPlayer(new() { nick = "Bo" });
        Assert.Contains("<color=#FFFFFFFF>Bo</color>", Texts());

        // Mirrored through the camera, this point is in the middle of the picture.
        var camera = CamManager.Instance.MainCam!.Transform;
        // Subtracting the height puts the head, not the feet, exactly 3 units behind the camera.
        other.Pos = camera.Position - (camera.Forward * 3) - (Vector3.UnitY * other.ActData.Height);
        stage.Step();
        Assert.Equal([OwnName], Texts());
        FlynumManager.Instance.ShowFlyNum(new FlyNumRequest(other, EFlyNumType.DamageCast, EHurtType.Normal, 77, Vector3.UnitX));
        stage.Wait(0.5);
        Assert.Equal([OwnName], Texts());
        Assert.Empty(FlynumManager.Instance.FlyNumRoot.GetAll<Text>());
    }

    [Fact]
    public void Name_returns_with_its_actor_among_many_actors()
    {
        var other = AddPlayer(new() { nick = "Bo" });
        var (near, far) = (other.Pos, other.Pos + (Vector3.UnitX * 12));
        for (uint i = 1; i <= 50; i++)
        {
            // AddMonster adds the player's position, so it is subtracted here to put the monsters
            // at the far point.
            HUDManager.Instance.ShowHUDName(AddMonster(Uid + i, 10001, far - Player.Pos), EHUDType.MonsterOverheadName);
        }
        other.Pos = far;
        stage.Wait(1);
        // At the far point nothing is on screen, neither Bo nor the monsters.
        Assert.Equal([OwnName], Texts());

        other.Pos = near;
        stage.Wait(0.5);
        Assert.Contains("<color=#FFFFFFFF>Bo</color>", Texts());
    }

    [Fact]
    public void Statues_and_the_totem_show_what_the_server_sends()
    {
        Teleport(StatuePoint);
        // The first set is the one that must contain the second, so other texts on screen are
        // allowed.
        Assert.Subset(Texts().ToHashSet(), new HashSet<string> { "Azure Cloud", "Skyward", "Rain Pavilion", "Plumshade" });
        PlayerIToAController.Instance.SelectActor(Actors.GetActorsByType(EActorType.Stone)[0]);
        Client.WaitForPanel("main_player_blood_bar");
        Assert.Equal(("30", "Honoured in the vale"),
            (Panels.Read("main_player_blood_bar", "targetlvl"), Panels.Read("main_player_blood_bar", "hptext")));
        WorshipManager.Instance.SetSignature(1, "New motto");
        Bus.PostMessage(ENotificationInfo.WorshipGuildInfoUpdate);
        // Read without a step in between: the message itself must have updated the text.
        Assert.Contains("New motto", Texts());

        Teleport(TotemPoint);
        var totem = Actors.GetAllActor().Single(static actor => actor.ActData.totemId > 0);
        // 3725 seconds are 1 hour, 2 minutes and 5 seconds. After the wait of 1.1 seconds a second
        // or two is gone, so the check below leaves the last digit open.
        BossManager.Instance.SetRefreshTime(totem.ActData.collectBossId, (TimeManager.Instance.NowTime / 1000) + 3725);
        HUDManager.Instance.ShowHUDName(totem, EHUDType.MonsterOverheadName);
        stage.Wait(1.1);
        Assert.Subset(Texts().ToHashSet(), new HashSet<string> { "Mountain Totem", "Claimed 1/5", "Totem Keeper" });
        Assert.Contains(Texts(), static text => text.StartsWith("Boss in 01:02:0", StringComparison.Ordinal));
        Assert.DoesNotContain("Step close to claim", Texts());

        totem.ActData.collectguildName = "Cloud";
        stage.Step();
        Assert.Contains("Cloud is gathering", Texts());
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Follower_talks_for_the_time_of_its_row_and_not_from_the_pool()
    {
        const string Talk = "Where are we off to today?";
        HUDManager.Instance.ShowHUDName(Player, EHUDType.Follower);
        stage.Wait(0.5);
        // The follower's overhead replaces the player's name and stays empty until there is talk.
        Assert.Empty(Texts());

        Bus.PostMessage(ENotificationInfo.ShowFollowerTalk, 1.0);
        stage.Wait(2.5);
        Assert.Equal([Talk], Texts());
        AddPlayer(new() { nick = "Al" });
        // Visible keeps the order of the hierarchy, which Texts would lose by sorting. The talk is
        // still there after about 3.5 seconds, since AddPlayer waits one, and must come after the
        // new name.
        Assert.Equal(Talk, Visible().Last().Content);
        Actors.DestroyActor(Uid);
        stage.Wait(1);
        // About 4.5 seconds after the message the talk has ended.
        Assert.Empty(Texts());

        HUDManager.Instance.HideHUDName(Player);
        Bus.PostMessage(ENotificationInfo.ShowFollowerTalk, 1.0);
        stage.Step();
        // With the overhead hidden first, the same message must not bring it back.
        Assert.Empty(Texts());
    }

    [Fact]
    public void Monster_is_named_only_as_the_target_and_another_kind_exchanges_its_overhead()
    {
        var (boar, hare) = (AddMonster(Uid, 10002, new Vector3(0, 0, 2)), AddMonster(Uid + 1, 10001, new Vector3(0, 0, -1)));
        // Locks the hare, so that the boar has a bar without being the target.
        BattleTargetManager.Instance.HandSelectLockedTarget(hare);
        HUDManager.Instance.ShowHUDName(boar, EHUDType.MonsterOverheadName);
        stage.Wait(1);
        var bar = Images().Where(image => Vector2.Distance(image.Transform.Position.Xy(), Head(boar)) < 50).ToList();
        // The bar is 84 pixels wide and its filling 21, a quarter, because AddMonster sets 25 of
        // 100 HP.
        Assert.Equal([84, 21], bar.Select(static image => image.Transform.Rect!.Size.X));
        Assert.DoesNotContain(boar.ActData.NickName, Texts());

        BattleTargetManager.Instance.HandSelectLockedTarget(boar);
        stage.Wait(0.2);
        Assert.Contains(boar.ActData.NickName, Texts());

        boar.ActData.FruitIndex = 2;
        HUDManager.Instance.ShowHUDName(boar, EHUDType.Fruit);
        stage.Wait(1);
        Assert.DoesNotContain(boar.ActData.NickName, Texts());
        // One peach for each step of FruitIndex, here 2, in place of the name.
        Assert.Equal(2, Images().Count(static image => image.Sprite?.Name == "peach"));
    }

    /// <summary>Leaves out the top of the screen, where the village's NPCs are.</summary>
    static bool IsVisible(Graphic graphic) =>
        graphic.Object.ActiveInHierarchy && graphic.Transform.Position is { X: < 720, Y: < 1120 };

    /// <summary>
    /// Fully transparent images are left out, as they are active but can't be seen.
    /// </summary>
    static IEnumerable<Image> Images() =>
        OverHeadManager.Instance.PlayerHUDRoot.GetAll<Image>().Where(static image => IsVisible(image) && image.Color.A > 0);

    static IEnumerable<Text> Visible() =>
        OverHeadManager.Instance.PlayerHUDRoot.GetAll<Text>().Where(static text => IsVisible(text) && text.Content.Length > 0);

    /// <summary>
    /// Ordinal order makes whole lists comparable, whatever the order of the overheads in the
    /// hierarchy.
    /// </summary>
    static List<string> Texts() => [.. Visible().Select(static text => text.Content).Order(StringComparer.Ordinal)];

    /// <summary>
    /// Throws when the text is missing or shown twice, so each use also checks that it is there
    /// once.
    /// </summary>
    static Text Find(string content) => Visible().Single(text => text.Content == content);

    /// <summary>Returns the pixels from the actor's head to the pivot of a text.</summary>
    static Vector2 Offset(string content, Actor actor) => Vector2.Round(Find(content).Transform.Position.Xy()) - Head(actor);

    /// <summary>
    /// Rounded like the text in Offset, so that differences are whole pixels.
    /// </summary>
    static Vector2 Head(Actor actor) =>
        Vector2.Round(HUDManager.ChangeWorldPosToScreenPos(actor.Pos + (Vector3.UnitY * actor.ActData.Height)).Xy());

    /// <summary>
    /// Always uses Uid, so a test destroys its first player before it adds another. Sets the role
    /// type and avatar itself, overwriting those of the caller, and waits for the overhead to
    /// appear.
    /// </summary>
    Actor AddPlayer(PPlayerProp properties)
    {
        properties.roleType = 1;
        properties.avatar = new PAvatar { cloth = 4001, head = 4101 };
        var actor = Actors.CreatePlayerHero(Uid, new() { playerProp = properties }, Player.Pos + new Vector3(1, 0, 2), 0);
        stage.Wait(1);
        return actor;
    }

    /// <summary>
    /// Doesn't wait or ask for an overhead; callers do so with ShowHUDName and then let the stage
    /// run.
    /// </summary>
    static Actor AddMonster(uint uid, int monsterId, Vector3 offset)
    {
        var monster = Actors.CreateMonster(uid, new() { monsterProp = new() { monsterId = monsterId } }, Player.Pos + offset, 0);
        monster.ActData.MaxHP = 100;
        monster.ActData.HP = 25;
        return monster;
    }

    void Teleport(uint point)
    {
        Client.Await<TeleportPosRsp>(() => Client.Send(new TeleportReq { pointId = point }));
        // The answer comes before the actors around the new place are ready, so the stage runs on
        // for a while.
        stage.Wait(3);
    }
}
