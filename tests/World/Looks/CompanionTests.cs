/*
 * Tests the companions that bag items call: how they run, how they survive journeys, how they
 * fight, and what remains when they change while loading. Mira owns them, and Bo joins where a
 * second view is needed. The tests step the stage and then read the client's actors, while blows
 * are read from the server's simulation. TrainOf, HasTrain and CountCompanions give the shared
 * idea of a complete train. A bag item calls its companion on first use and sends it away on the
 * next.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.Core.ECharactorStateECont;
using static Vorn.World.Tests.MapIds;
using Spawn = Vorn.Server.Spawn;

namespace Vorn.World.Tests;

/// <summary>The sample world's companions, called by bag items, on their owner's client and on a bystander's.</summary>
public sealed class CompanionTests : IDisposable
{
    const int Fox = 6101, Swallow = 6111, Oriole = 6112, Child = 6121, Boar = 6131, Crane = 6141;

    /// <summary>
    /// The five that stay with their owner. The crane is left out because it comes only with a
    /// skill.
    /// </summary>
    static readonly int[] train = [Fox, Swallow, Oriole, Child, Boar];

    readonly WorldStage stage = new(static settings => settings with { Bots = 0, CreaturesWander = false });

    /// <summary>
    /// Mira has to join before her wardrobe can be made, hence the assignment inside the argument.
    /// </summary>
    public CompanionTests() => Items = new Wardrobe(Mira = stage.Join("Mira"));

    GameClient Mira { get; }

    Wardrobe Items { get; }

    /// <summary>
    /// Looked up at each use, so after a map change or reconnect it gives the actor that the
    /// manager holds by then.
    /// </summary>
    static Actor Player => ActorManager.Instance.Player!;

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Companions_run_with_their_owner_without_stumbling_or_teleporting(bool mounted)
    {
        Items.Use(mounted ? [.. train, Wardrobe.Deer] : train);
        Mira.StepUntil(() => HasTrain(Player) && Player.IsOnRider == mounted);
        Actor[] walkers = [Player.follower!, Player.baby!, Player.escort!];
        var (start, stops) = (Player.Pos, new int[walkers.Length]);

        StaticModuleFunc.AddNavigationTask([Valley, 30, 0], null, 0, false);
        // Ends after 25 units or 300 frames. The check behind the loop tells an arrival from a run
        // that got stuck.
        for (var frame = 0; frame < 300 && Vector3.Distance(start, Player.Pos) < 25; frame++)
        {
            // ToArray reads positions and states now; a lazy query would read them after the step
            // and compare each walker with itself.
            var before = walkers.Select(static walker => (walker.Pos, WasRunning: IsIn(MoveState, walker))).ToArray();
            stage.Step();
            // The escort starts 4 m back, and loses some more until it has noticed that its owner runs.
            AssertTrainWithin(8);
            for (var i = 0; i < walkers.Length; i++)
            {
                // More than half a unit in a single frame counts as a teleport.
                Assert.InRange(Vector3.Distance(before[i].Pos, walkers[i].Pos), 0, 0.5f);
                // A stumble is a change from running to anything else within one frame. Each
                // walker may do so twice at most, which leaves room for the real stop at the end.
                if (before[i].WasRunning && !IsIn(MoveState, walkers[i])) stops[i]++;
            }
        }

        Assert.True(Vector3.Distance(start, Player.Pos) >= 25);
        Assert.All(stops, static count => Assert.InRange(count, 0, 2));
        Assert.Empty(Mira.Errors);
    }

    [Fact]
    public void Companions_follow_through_a_map_change_a_re_entry_and_a_reconnect()
    {
        var bo = stage.Join("Bo");
        Items.Use(train);
        // The first journey does nothing, so the freshly called train is checked before anything
        // disturbs it.
        Action[] journeys =
        [
            static () => { }, () => Mira.ChangeMap(Valley), () => Mira.CutAndReconnect(), () => bo.CutAndReconnect(),
            () => Mira.ChangeMap(Cave), () => Mira.ChangeMap(Valley),
        ];
        foreach (var journey in journeys)
        {
            journey();
            stage.Wait(1.5);
            Assert.True(HasTrain(Player));
            AssertTrainWithin(4.1f);
            Assert.Equal(train.Length, CountCompanions());
            var uid = Player.GUID;
            var seen = bo.Get(() => ActorManager.Instance.GetActorByUID(uid));
            // When Bo's client does not know Mira, it must not keep any of her companions either.
            Assert.Equal(seen == null ? 0 : train.Length, bo.Get(CountCompanions));
            if (seen is { IsEntityCreated: true }) Assert.True(HasTrain(seen));
        }
        Assert.Empty(Mira.Errors.Concat(bo.Errors));
    }

    [Fact]
    public void Fox_and_child_strike_the_target_and_the_crane_comes_with_every_third_whirl()
    {
        const int WhirlSlot = 1, CraneSkill = 1005, Foxfire = 3101, Petals = 3102;
        var bo = stage.Join("Bo");
        Items.Use(Fox, Child, Crane);
        var (simulation, character) = (stage.Simulation, stage.Character("Mira"));
        character.Displace(character.Map.Ground.Nearest(new Vector3(0, 0, -22))!.Value);
        // The server's character was moved directly, so the client's player is set to the same
        // spot to keep the two in agreement.
        Player.Pos = character.Position;
        // The lions stand on opposite sides, at 2 and 2.5 units. The nearer one, lions[0], is the
        // one the blows are expected to treat as the target.
        var lions = ((float[])[2, -2.5f]).Select(north => simulation.Population.SpawnMonster(
            character.Map, new Spawn(0, character.Position + (Vector3.UnitZ * north), 0, 1, 10003, 0))).ToArray();
        var blows = new List<(int Skill, bool IsTarget)>();
        simulation.Fights.Damage.Dealt += (_, target, blow) => blows.Add((blow.SkillId, target == lions[0]));
        stage.Wait(1);

        for (var cast = 1; cast <= 3; cast++)
        {
            // Checked before every cast, so it also proves that the first and second whirl brought
            // no crane.
            Assert.Null(Player.dragon);
            Mira.StepUntil(static () => StaticModuleFunc.GetSkillRemainCD(WhirlSlot) <= 0);
            Mira.Press(Key.D2, 0.1);
            Mira.StepUntil(static () => IsIn(SkillState, Player.follower) && IsIn(SkillState, Player.baby), seconds: 1);
            // There is no pause after the third cast, because the crane must be seen striking
            // within a second of it.
            if (cast < 3) stage.Wait(1);
        }
        Mira.StepUntil(static () => IsIn(SkillState, Player.dragon), seconds: 1);
        stage.Wait(2);

        // The crane's actor remains after its attack, but nothing of it is drawn any more.
        Assert.DoesNotContain(Player.dragon!.ActEntity!.GetAll<Renderer>(), static renderer => renderer.Enabled);
        Assert.Equal([(CraneSkill, true), (CraneSkill, false)], blows.Where(static blow => blow.Skill == CraneSkill));
        // Skills from 3101 up are those of fox and child; the crane's 1005 falls below. Distinct
        // merges the repeats of three casts, and a hit on the other lion would appear as an extra
        // pair with false.
        Assert.Equal([(Foxfire, true), (Petals, true)], blows.Where(static blow => blow.Skill >= Foxfire).Distinct().Order());
        Assert.Empty(Mira.Errors.Concat(bo.Errors));
    }

    [Fact]
    public void Last_wish_holds_and_nothing_is_left_when_companions_change_or_leave_while_they_load()
    {
        const uint Visitor = 900;
        Churn();
        // The first churn has already loaded and pooled what it needs, so growth during the second
        // is something left behind.
        var before = Census.Take(stage, Mira);
        Churn();
        Assert.Empty(Census.Take(stage, Mira).GrowthSince(before));
        Assert.Empty(Mira.Errors);

        void Churn()
        {
            // Seven rounds wait 0, 2, 4 and so on up to 12 frames between changes, so that changes
            // and the departure meet the loading at different stages.
            for (var frames = 0; frames < 14; frames += 2)
            {
                var props = new PActorPropSet { playerProp = new() { roleType = 1 } };
                var owner = ActorManager.Instance.CreatePlayerHero(Visitor, props, Player.Pos, 0);
                Mira.StepUntil(() => owner.IsEntityCreated);
                // 206 comes last and is therefore the wish that must hold; whatever was still
                // loading for 207 must not replace it.
                foreach (var entity in (int[])[207, 206])
                {
                    (owner.ActData.FollowerID, owner.ActData.BabyId) = entity == 206 ? (212, 5) : (1, -1);
                    owner.ActData.EscortID = owner.ActData.PetEntityID = owner.ActData.PetEntityID2 = entity;
                    owner.ChangeDragonState(1005, true);
                    stage.Wait(frames * stage.FrameLength);
                }
                // Six in all: the five of the train and the dragon. Mira has no companions of her
                // own at this point.
                Assert.Equal((206, train.Length + 1), (owner.pet!.TypeID, CountCompanions()));
                // The owner's leaving must take all six along, even those still loading.
                Mira.Receive(new LeaveViewRsp { uidList = { Visitor } });
                Assert.Equal(0, CountCompanions());
                Census.Take(stage, Mira);
            }
            // Three uses call, send away and call again, so an odd number ends with the train
            // present. The fourth use below sends it away.
            Items.Use([.. train, .. train, .. train]);
            Mira.StepUntil(static () => HasTrain(Player));
            Assert.Equal(train.Length, CountCompanions());
            Items.Use(train);
            stage.Wait(2);
            Assert.Equal(0, CountCompanions());
        }
    }

    static bool IsIn(ECharactorStateECont state, Actor? actor) => actor?.ActStateControl?.currentState == state;

    /// <summary>
    /// Needs a complete train, since an empty place would fail on its position and not on the
    /// distance.
    /// </summary>
    static void AssertTrainWithin(float distance) =>
        Assert.All(TrainOf(Player), companion => Assert.InRange(Vector3.Distance(Player.Pos, companion!.Pos), 0, distance));

    static Actor?[] TrainOf(Actor owner) => [owner.follower, owner.pet, owner.pet2, owner.baby, owner.escort];

    /// <summary>
    /// Every one of the five places must be filled, and by a companion whose entity has been
    /// created.
    /// </summary>
    static bool HasTrain(Actor owner) => TrainOf(owner).All(static companion => companion is { IsEntityCreated: true });

    /// <summary>
    /// Counts the whole client regardless of owner or loading state, so the expected numbers hold
    /// only while one player has companions.
    /// </summary>
    static int CountCompanions() => ActorManager.Instance.GetAllActor().Count(static actor => actor.ActData.ActorType
        is EActorType.Follower or EActorType.Pet or EActorType.Pet2 or EActorType.Baby or EActorType.Escort or EActorType.Dragon);
}
