/*
 * Follows look items from their use in the bag to the models drawn by the clients. Mira uses items
 * through her wardrobe, the server changes her character's look, and the tests wait for her
 * client, and in some cases Bo's, to show it. Two helpers meet in the middle: Expected derives the
 * names of models from the server's look, and Shown lists what stands in the client's scene. Using
 * an item a second time takes it off, which several tests rely on. Others cover riding, disguises,
 * hidden players and what stays behind after many changes.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Server;
using static Vorn.World.Tests.MapIds;
using static Vorn.World.Tests.Wardrobe;

namespace Vorn.World.Tests;

/// <summary>Look items, from the bag through the server to the models of every client in view.</summary>
public sealed class LookTests : IDisposable
{
    /// <summary>
    /// The test framework makes a new instance for each test, so every test gets its own stage and
    /// its own Mira.
    /// </summary>
    readonly WorldStage stage = new(static settings => settings with { Bots = 0, CreaturesWander = false });
    readonly Wardrobe wardrobe;

    public LookTests() => wardrobe = new Wardrobe(Mira = stage.Join("Mira"));

    static Actor Player => ActorManager.Instance.Player!;

    GameClient Mira { get; }

    /// <summary>
    /// The server's side of Mira, as opposed to Player, which is the client's actor. Comparing the
    /// two shows whether a change has arrived.
    /// </summary>
    PlayerCharacter Character => stage.Character("Mira");

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Second_client_sees_a_new_robe_within_a_second_and_the_robe_still_flashes()
    {
        var bo = stage.Join("Bo", career: 2);
        var seen = bo.Get(() => ActorManager.Instance.GetActorByUID(Character.Uid)!);
        // The body must exist before its materials can be read below.
        bo.StepUntil(() => seen.IsEntityCreated);

        wardrobe.Use(NightRobe);
        bo.StepUntil(() => seen.Smr!.Materials[0]!.Name.StartsWith("person_night0", StringComparison.Ordinal), seconds: 1);

        // Sets off a short white flash on the robe just put on. One step later the colour must be
        // on the material now in use, which fails if the driver still holds the old robe's
        // materials.
        bo.Run(() => PrivateField.Of<ModelDrivers>(seen.ActStateControl!).actorRimColor.SetRimColor(Color.White, 0.3f));
        stage.Step();
        Assert.Equal(Vector4.One, bo.Get(() => seen.Smr!.Materials[0]!.GetVector("_RimColor")));
        // Its own disguise must not keep a client from seeing the others change.
        new Wardrobe(bo).Use(FoxMask);
        bo.StepUntil(static () => GameSetting.GetMorphState() == 1);
        // The second use takes the robe off, so Bo's client must return to the plain body,
        // person_sword0.
        wardrobe.Use(NightRobe);
        bo.StepUntil(() => ActorManager.Instance.GetActorByUID(Character.Uid)!.ActRes?.PartNameArray[0] == "person_sword0", 1);
        Assert.Empty(Mira.Errors.Concat(bo.Errors));
    }

    [Fact]
    public void Looks_that_change_faster_than_they_load_end_as_last_asked_and_leave_nothing_behind()
    {
        int[] items =
            [GinkgoRobe, ShimmerRobe, StrawHat, Daggers, JadeBlade, CraneWings, PhoenixWings, Deer, FoxMask, Costume, Medal];
        // The fixed seed repeats the same sequence of items and pauses in each run, so a failure
        // can be reproduced.
        var random = new Random(1);
        for (var round = 0; round < 25; round++)
        {
            for (var change = 0; change < 6; change++)
            {
                // Half of the changes replace the whole model.
                wardrobe.Use(random.Next(4) switch { 0 => FoxMask, 1 => Costume, _ => items[random.Next(items.Length)] });
                // Waits 0 to 4 frames, so the next change often comes while the last one is still
                // loading.
                stage.Wait(random.Next(5) * stage.FrameLength);
            }
            stage.Wait(1);
            // Taking the expectation from the server spares the test from tracking which items the
            // random uses have left on.
            Assert.Equal(Expected(Character), Shown());
        }
        Assert.Empty(Mira.Errors);
    }

    [Fact]
    public void Wearing_everything_again_and_again_leaks_nothing()
    {
        var first = WearAllAndTakeOff();
        // The first pass fills pools and caches; only what a second, identical pass adds counts as
        // a leak.
        Assert.Empty(WearAllAndTakeOff().GrowthSince(first));
        // The two phrases mean "does not exist" and "cannot be found", so a log line about a
        // missing resource fails the test even though it is not an error.
        Assert.DoesNotContain(Mira.Lines, static line => line.Text.Contains("不存在") || line.Text.Contains("找不到"));
        Assert.Empty(Mira.Errors);

        Census WearAllAndTakeOff()
        {
            foreach (var item in wardrobe.Looks)
            {
                wardrobe.Use(item);
                stage.Wait(0.4);
                // Takes the item off again, so that each look is worn alone and both passes end in
                // the same state.
                wardrobe.Use(item);
            }
            // Footprints and the morph's smoke return to their pools.
            stage.Wait(3);
            return Census.Take(stage, Mira);
        }
    }

    [Theory]
    [InlineData(FoxMask)]
    [InlineData(Costume)]
    public void Disguise_outlasts_a_reconnect_and_can_fight(int disguise)
    {
        // The deer is used first, so the disguise has a rider to deal with; afterwards neither
        // disguise may leave her mounted.
        wardrobe.Use(Deer, disguise);
        stage.Wait(1);
        Mira.CutAndReconnect();
        stage.Wait(2);
        Assert.Equal(Expected(Character), Shown());
        // Only the fox mask counts as a transformation. The costume has a state of its own, which
        // the next line expects to be 1 for it and 0 for the mask.
        Assert.Equal((disguise == FoxMask, false), (Player.IsInTransState(), Player.IsOnRider));
        Assert.Equal(disguise == Costume ? 1 : 0, GameSetting.GetCrossDessState());

        // Copies an existing spawn of the map but puts it one unit beside the player; a radius of
        // 0 leaves no scatter.
        var spawn = Character.Map.Data.Nodes.Spawns[0] with { Position = Character.Position + Vector3.UnitX, Radius = 0 };
        var hare = stage.Simulation.Population.SpawnMonster(Character.Map, spawn);
        stage.Wait(1.5);
        Mira.Press(Key.D1);
        // Health is read on the server, so the blow must have counted there and not just been
        // shown.
        stage.StepUntil(() => hare.Health < hare.MaxHealth, seconds: 3);
        Assert.Empty(Mira.Errors);
    }

    [Theory]
    [InlineData(JadeBlade)]
    [InlineData(FoxMask)]
    public void Player_whom_a_story_replaces_vanishes_and_comes_back_whole(int item)
    {
        const int Follower = 6101;
        wardrobe.Use(NightRobe, CraneWings, Follower, item);
        stage.Wait(1.5);
        // Kept to check that the player returns with the same agent and not with a new one.
        var battle = (PlayerAIAgent)Player.aiAgent!;

        ActorManager.Instance.ChangeActorShowStateByActorID(Player.GUID, show: false);
        stage.Wait(1.5);
        // The follower's actor stays while its body goes. Wings, in contrast, must vanish as
        // actors, as checked below.
        Assert.False(Player.IsEntityCreated || Player.follower!.IsEntityCreated);
        Assert.Empty(Weapons());
        Assert.Empty(ActorManager.Instance.GetActorsByType(EActorType.Wing));

        ActorManager.Instance.ChangeActorShowStateByActorID(Player.GUID, show: true);
        stage.Wait(1);
        Assert.Equal(Expected(Character), Shown());
        Assert.Equal((true, battle), (Player.follower!.IsEntityCreated, Player.aiAgent));
        var start = Player.Pos;
        Mira.Press(Key.S, 1);
        // Having moved 3 to 7 units in a second shows that the returned player obeys the keys
        // again.
        Assert.InRange(Vector3.Distance(start, Player.Pos), 3, 7);
        Assert.Empty(Mira.Errors);
    }

    [Fact]
    public void Running_winged_rider_keeps_seat_weapon_and_wings_on_their_bones()
    {
        wardrobe.Use(JadeBlade, CraneWings, Deer);
        // Mount and wings load separately, and the bones can be compared only when both exist.
        Mira.StepUntil(static () => Player.propOnAct is { IsRiderCreate: true, IsWingCreate: true }, seconds: 2);
        stage.Wait(0.5);
        var (deer, wings) = (Only(EActorType.Mount), Only(EActorType.Wing));
        var (sword, start) = (Assert.Single(Weapons()), Player.Pos);

        foreach (var key in (Key[])[Key.S, Key.D, Key.A])
        {
            // Pushes the press alone, so the key stays down through the 20 frames until the
            // release is pushed after them.
            Mira.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: key));
            for (var frame = 0; frame < 20; frame++)
            {
                stage.Step();
                // Checked after every single frame, since a part that trails its bone by one frame
                // shows only while running.
                AssertOn(deer, "ride", Player.InnerGO!.Transform);
                AssertOn(Player, "Bone002", sword);
                AssertOn(Player, "Bone_wing", wings.Trans!);
            }
            Assert.Equal(ECharactorStateECont.MoveState, deer.ActStateControl!.currentState);
            Mira.Push(new WindowEvent(WindowEventKind.KeyReleased, Key: key));
            // 20 frames on foot would cover 3.3 m.
            if (key == Key.S) Assert.InRange(Player.Pos.DistanceTo(start), 4, 4.7);
        }
        stage.Wait(0.3);
        Assert.Equal(ECharactorStateECont.IdleState, deer.ActStateControl!.currentState);
        // Client and server must agree on where the ride ended.
        Assert.InRange(Character.Position.DistanceTo(Player.Pos), 0, 0.1);
        Assert.Empty(Mira.Errors);

        // The carried part must sit on the bone and face the same way: a dot product of 1 means
        // equal directions.
        static void AssertOn(Actor carrier, string bone, Transform carried)
        {
            var anchor = carrier.Trans!.FindDeep(bone)!;
            Assert.InRange(Vector3.Distance(anchor.Position, carried.Position), 0, 0.001);
            Assert.InRange(Vector3.Dot(anchor.Forward, carried.Forward), 0.999, 1.001);
        }
    }

    [Fact]
    public void Called_deer_leaves_for_a_fight_and_returns_until_it_is_sent_away()
    {
        var bo = stage.Join("Bo");
        Mira.Tap("mount_button", "mount");
        AwaitRiding(true, seconds: 1);
        // Without a fight the deer must still be there after eight seconds.
        stage.Wait(8);
        Assert.True(Player.IsOnRider);

        Mira.Press(Key.D1);
        AwaitRiding(false, seconds: 0.5);
        // Off the deer, the inner object must return to its own origin, or the body would keep the
        // height of the saddle.
        Assert.True(Player.InnerGO!.Transform.LocalPosition.Near(Vector3.Zero));
        AwaitRiding(true, seconds: 7);
        Mira.CutAndReconnect();
        AwaitRiding(true, seconds: 4);

        Mira.Tap("mount_button", "mount");
        AwaitRiding(false, seconds: 0.5);
        stage.Wait(4);
        Assert.False(Character.IsRiding || Player.IsOnRider || FuncManager.Instance.IsOpened(301));
        Assert.Empty(Mira.Errors.Concat(bo.Errors));

        // Waits for a single moment at which the server, Mira's client and Bo's client all agree,
        // so neither view may lag beyond the time given.
        void AwaitRiding(bool isRiding, double seconds) => stage.StepUntil(
            () => Character.IsRiding == isRiding && HasDeer() == isRiding && bo.Get(HasDeer) == isRiding, seconds);

        static bool HasDeer() =>
            ActorManager.Instance.GetActorsByType(EActorType.Mount).Exists(static deer => deer.IsEntityCreated);
    }

    [Fact]
    public void Disguise_and_cave_hide_the_mount_button_and_the_blade_keeps_its_glow_there()
    {
        foreach (var disguise in new[] { FoxMask, Costume })
        {
            wardrobe.Use(disguise);
            Mira.StepUntil(static () => !Panels.Shows("mount_button", "mount"), seconds: 2);
            // The second use removes the disguise, so that each one is tested alone and the button
            // can return.
            wardrobe.Use(disguise);
        }
        wardrobe.Use(JadeBlade);
        Mira.StepUntil(static () => Player.ActData.FowingLightId > 0 && Panels.Shows("mount_button", "mount"), seconds: 2);

        Mira.ChangeMap(Cave);
        Mira.SkipStory();
        // The skill bar must be up first; before that, a missing mount button would prove nothing.
        Mira.StepUntil(static () => Panels.Shows("skill_bar", "skill_1"), seconds: 3);
        stage.Wait(0.5);

        Assert.False(Panels.Shows("mount_button", "mount"));
        Assert.Equal(Character.Look[LookProperty.Glow], Player.ActData.FowingLightId);
    }

    [Fact]
    public void Nine_of_twelve_bots_keep_their_bodies_and_the_settings_hide_them_all()
    {
        // The command works as a switch: here it brings twelve bots, and at the end of the test it
        // sends them away.
        wardrobe.Say("/bots");
        stage.Wait(5);
        // All twelve are loaded and on screen, so the nine below result from the limit and not
        // from bots out of view.
        Assert.Equal(12, Others().Count(static bot => bot.IsEntityCreated && bot.IsOverHeadInsideScreen(1)));
        Assert.Equal(9, Others().Count(static bot => bot.Smr!.Enabled));
        // A hidden bot must not leave a mount, wings or any other visible part standing about.
        Assert.All(Others().Where(static bot => bot.IsHideModel), static bot =>
        {
            Assert.False(bot.propOnAct is { IsRiderCreate: true } or { IsWingCreate: true });
            Assert.DoesNotContain(bot.ActEntity!.GetAll<Renderer>(), static renderer => renderer.Enabled);
        });

        Mira.TapIcon("settings");
        Mira.WaitForPanel("settings_view");
        (string, EActorType)[] switches =
        [
            ("check_players", EActorType.OnLinePlayer), ("check_wild_players", EActorType.OnLinePlayer),
            ("check_monsters", EActorType.Monster),
        ];
        foreach (var (check, kind) in switches)
        {
            var before = Bodies(kind);
            // Without a body to hide, the zero expected after the tap would hold for no reason.
            Assert.NotEqual(0, before);
            Mira.Tap("settings_view", check);
            stage.Wait(1.5);
            Assert.Equal(0, Bodies(kind));
            Assert.True(Player.Smr!.Enabled);
            Mira.Tap("settings_view", check);
            // Longer than the wait after hiding, as every body that was visible before has to be
            // back.
            stage.Wait(5);
            Assert.Equal(before, Bodies(kind));
        }

        wardrobe.Say("/bots");
        stage.Wait(0.5);
        Assert.Empty(Others());
        Assert.Equal(Expected(Character), Shown());
        Assert.Empty(Mira.Errors);

        static IEnumerable<Actor> Others(EActorType kind = EActorType.OnLinePlayer) =>
            ActorManager.Instance.GetActorsByType(kind).Where(static actor => actor != Player);

        // An actor without a body yet counts as not visible.
        static int Bodies(EActorType kind) => Others(kind).Count(static actor => actor.Smr is { Enabled: true });
    }

    [Fact]
    public void Setting_hides_the_followers_of_others_and_brings_them_back_with_their_halos()
    {
        const int Follower = 6101, Halo = 6081;
        new Wardrobe(stage.Join("Bo")).Use(Follower, Halo);
        // The pattern demands exactly one follower, already loaded. Mira has none, so it must be
        // Bo's.
        Mira.StepUntil(static () => ActorManager.Instance.GetActorsByType(EActorType.Follower) is [{ IsEntityCreated: true }], 3);
        var follower = Only(EActorType.Follower);
        Mira.TapIcon("settings");
        Mira.WaitForPanel("settings_view");

        Mira.Tap("settings_view", "check_followers");
        Mira.StepUntil(() => !follower.IsEntityCreated, seconds: 1.5);
        Mira.Tap("settings_view", "check_followers");
        // The same actor must get its body back, and exactly one halo with it: none would mean it
        // was lost, two that it was added twice.
        Mira.StepUntil(() => follower.IsEntityCreated && follower.haloOnActor!.GetFxCount() == 1, seconds: 2);
        Assert.Empty(Mira.Errors);
    }

    /// <summary>
    /// Fails unless exactly one such actor exists, so a duplicate is caught as well as a missing
    /// one.
    /// </summary>
    static Actor Only(EActorType kind) => Assert.Single(ActorManager.Instance.GetActorsByType(kind));

    /// <summary>The weapons around the player; idle ones are parked far away, and the NPCs stand further off.</summary>
    static IEnumerable<Transform> Weapons() => PropResManager.Instance.GetRootGOTrans().Children
        .Where(static weapon => Vector3.Distance(weapon.Position, Player.Pos) < 4);

    /// <summary>The player's parts and weapons, and the entities of all wings and mounts that exist.</summary>
    static IEnumerable<string> Shown() => Player.ActRes!.PartNameArray
        .Concat(Weapons().Select(static weapon => weapon.Object.Name))
        .Concat(ActorManager.Instance.GetActorsByType(EActorType.Wing).Select(static wings => $"{wings.TypeID}"))
        .Concat(ActorManager.Instance.GetActorsByType(EActorType.Mount).Select(static mount => $"{mount.TypeID}"));

    /// <summary>
    /// Lists names in the order that Shown uses: parts, weapons, wings, mount. A morph replaces
    /// everything, so it yields the fox alone. Otherwise missing models, null or empty, drop out:
    /// with a wing look of 1 while riding, the list ends in "208", "203"; with no wings and on
    /// foot, it ends with the weapon.
    /// </summary>
    static IEnumerable<string> Expected(Character character)
    {
        var look = character.Look;
        if (look[LookProperty.Morph] != 0) return ["fox_red0"];
        string?[] names =
        [
            ItemTable.GetModel(look[LookProperty.Cloth]), ItemTable.GetModel(look[LookProperty.Head]),
            ItemTable.GetModel(look[LookProperty.Weapon]), ItemTable.GetModel2(look[LookProperty.Weapon]),
            look[LookProperty.Wing] switch { 1 => "208", 2 => "211", _ => null }, character.IsRiding ? "203" : null,
        ];
        return names.OfType<string>().Where(static name => name != "");
    }
}
