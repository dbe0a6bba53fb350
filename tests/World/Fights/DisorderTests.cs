/*
 * Plays random fight events on a simulated server and one client, and checks after each round that
 * the player can still act and that the client has cleaned up. The test method builds the stage
 * and hands it to the nested Disorder, where PlayEvent runs one event and CalmDown brings both
 * sides back to a known state. CalmDown has to come before the asserts, because buffs, drops and
 * effects may outlast the final event. One Random made from the seed feeds the choices, so an
 * added or reordered draw changes what a seed plays.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Server;
using Vorn.UI;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>The events of a fight in a random order. A seed always plays the same run; see <see cref="TestSeeds"/>.</summary>
public sealed class DisorderTests(ITestOutputHelper output)
{
    const int Rounds = 6, EventsPerRound = 15;

    public static TheoryData<int> Seeds => [.. TestSeeds.Read("1-4")];

    [Theory]
    [MemberData(nameof(Seeds))]
    public void Player_can_always_move_again_and_nothing_is_left_behind(int seed)
    {
        using var stage = new WorldStage(static settings => settings with { Bots = 0 }, seed);
        var graphics = new RecordingDevice();
        // Odd seeds join with career 2 and even seeds with career 1, so a range of seeds covers
        // both.
        var client = stage.Join("Mira", career: 1 + (seed % 2), () => new AppSetup { Graphics = graphics });
        var disorder = new Disorder(stage, client, new Random(seed));
        disorder.CalmDown();

        for (var round = 0; round < Rounds; round++)
        {
            for (var i = 0; i < EventsPerRound; i++) output.WriteLine($"seed {seed}: {disorder.PlayEvent()}");
            disorder.CalmDown();

            var player = ActorManager.Instance.Player!;
            Assert.True(disorder.PlayerWalks(), $"The player is stuck in {player.ActStateControl!.currentState}.");
            Assert.InRange(Vector3.Distance(disorder.Character.Position, player.Pos), 0, 0.5f);
            Assert.Equal(disorder.Character.Health, (long)player.ActData.HP);
            Assert.Empty(player.buffOnActor!.GetAllBuffOnActor());
            Assert.DoesNotContain(graphics.Draws, static draw => draw.Mesh?.Name == "warning");
            Assert.DoesNotContain(["targetblood", "main_player_blood_bar"],
                static bar => Panels.Find(bar) is { IsPanelShowing: true });
            Assert.Empty(PlayingEffects());
            Assert.Empty(client.Errors);
        }
    }

    /// <summary>The effects of skills and buffs. The weather counts as one of those, so it is stopped first.</summary>
    static IEnumerable<string> PlayingEffects()
    {
        // Runs at the call and not at enumeration, since this method is no iterator; only the
        // query below is lazy.
        WeatherManger.Instance.ClearFx();
        return PrivateField.Of<Dictionary<uint, EffectRes>>(PrivateField.Of<EffectPool>(EffectManager.Instance)).Values
            .Where(static effect => effect is { Type: EffectRes.EffectType.Actor, Status: EffectRes.EffectStatus.Playing })
            .Select(static effect => effect.Name);
    }

    sealed class Disorder(WorldStage stage, GameClient client, Random random)
    {
        const int FirstBornPoint = 10, Stun = 5, Burn = 2;

        /// <summary>Hare, boar and lion.</summary>
        static readonly uint[] monsterIds = [10001, 10002, 10003];

        static readonly Key[] directions = [Key.W, Key.A, Key.S, Key.D];

        public Character Character => stage.Character("Mira");

        /// <summary>The nearest monster that is alive, or a new one.</summary>
        Monster Foe => Character.Map.Creatures.OfType<Monster>()
            .Where(monster => !monster.IsDead && monster.Position.DistanceTo(Character.Position) < 8)
            .MinBy(monster => monster.Position.DistanceTo(Character.Position)) ?? Spawn();

        /// <summary>Plays one event and up to a second after it, so that the next one often interrupts it.</summary>
        /// <returns>The event's name.</returns>
        public string PlayEvent()
        {
            // Repeated entries are weights: of 16, three are Cast and two are Revive, so a plain
            // cast has a chance of 3 in 16.
            Action[] events =
            [
                Cast, Cast, Cast, ToggleAutoBattle, Walk, Knock, StunPlayer, BurnBoth, Die, Revive, Revive,
                SpawnMonster, KillFoe, FoeVanishesDuringCast, ChangeMap, CutConnection,
            ];
            var next = events[random.Next(events.Length)];
            next();
            // The product of two numbers below 1 favours short waits: 0.5 and 0.5 give 0.25 s,
            // which is also the average.
            stage.Wait(random.NextDouble() * random.NextDouble());
            return next.Method.Name;
        }

        /// <summary>Returns to an empty valley, and waits until every buff and drop has had its time.</summary>
        public void CalmDown()
        {
            FinishPortal();
            if (Character.Map.Id != Valley) ChangeMap();
            for (var second = 0; second < 10; second++)
            {
                var map = Character.Map;
                // ToList copies the matches first, since Remove changes the collection that is
                // being read. The sweep repeats each second to catch monsters and drops that turn
                // up during the wait.
                map.Entities.Where(static entity => entity is Monster or Drop).ToList().ForEach(map.Remove);
                // Revive, auto battle and teleport come a second apart, in this order. After the
                // teleport six more seconds pass in which buffs can run out.
                if (second == 2) Revive();
                // The button is a toggle, so pressing it while auto battle is off would switch it
                // on.
                if (second == 3 && StaticModuleFunc.IsAIActive()) ToggleAutoBattle();
                // Away from the portal, which the test walk could enter.
                if (second == 4) client.Send(new TeleportReq { pointId = FirstBornPoint });
                stage.Wait(1);
            }
        }

        /// <summary>Tries each direction, since the player may face a rock.</summary>
        public bool PlayerWalks() => directions.Any(key =>
        {
            // Measured on the server's character, so a walk counts only if the server followed it.
            // Any stops at the first direction that gains more than half a metre.
            var start = Character.Position;
            client.Press(key, 0.4);
            stage.Wait(0.5);
            return start.DistanceTo(Character.Position) > 0.5f;
        });

        void Cast()
        {
            // Read for its side effect: the property spawns a monster if none is alive within 8
            // metres, so the cast has a possible target.
            _ = Foe;
            client.Press(Key.D1 + random.Next(5));
        }

        void ToggleAutoBattle() => client.Run(static () => PlayerIToAController.Instance.AIButtonPress());

        void Walk() => client.Press(directions[random.Next(directions.Length)], random.NextDouble());

        void Knock()
        {
            if (!Character.IsDead) Character.Knock(Character.Facing, 0.5f);
        }

        void StunPlayer()
        {
            if (!Character.IsDead) stage.Simulation.Fights.Buffs.Apply(Character, Stun, Foe);
        }

        void BurnBoth()
        {
            if (Character.IsDead) return;
            stage.Simulation.Fights.Buffs.Apply(Character, Burn, Foe);
            stage.Simulation.Fights.Buffs.Apply(Foe, Burn, Character);
        }

        /// <summary>
        /// The attacker comes first and the victim second; KillFoe swaps them. Nothing checks for
        /// death here, so a dead character can be hit again.
        /// </summary>
        void Die() => stage.Simulation.Fights.Damage.Deal(Foe, Character, new Blow(1e6f));

        /// <summary>
        /// The upper bound is exclusive, so the type is 1 or 2. The request also goes out while the
        /// player is alive.
        /// </summary>
        void Revive() => client.Send(new ReliveReq { reliveType = random.Next(1, 3) });

        void SpawnMonster() => Spawn();

        void KillFoe() => stage.Simulation.Fights.Damage.Deal(Character, Foe, new Blow(1e6f));

        void FoeVanishesDuringCast()
        {
            Cast();
            stage.Wait(random.NextDouble() * 0.4);
            // Foe is looked up anew, so this need not be the monster that the cast aimed at. If
            // none is near, one is spawned only to be removed.
            Character.Map.Remove(Foe);
        }

        void ChangeMap()
        {
            FinishPortal();
            // Leads from the valley to the cave, and from any other map to the valley, which
            // CalmDown relies on.
            client.ChangeMap(Character.Map.Id == Valley ? Cave : Valley);
        }

        /// <summary>A walk may have led into a portal, and the server refuses other changes during that one.</summary>
        void FinishPortal() => stage.StepUntil(() => stage.Server.Player("Mira").Visit!.IsRunning);

        void CutConnection() => client.CutAndReconnect(serverNotices: random.Next(2) == 0);

        /// <summary>
        /// Uses the character's position, so that later reads of Foe can find this monster instead
        /// of spawning another.
        /// </summary>
        Monster Spawn() => stage.Simulation.Population.SpawnMonster(
            Character.Map, new Spawn(0, Character.Position, 3, 1, monsterIds[random.Next(monsterIds.Length)], 0));
    }
}
