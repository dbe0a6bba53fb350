using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Server;

namespace Vorn.World.Tests;

/// <summary>A new role hunts in the valley with nothing but the automatic battle. The server's side is what counts.</summary>
public abstract class AutoBattleTests(int career, ITestOutputHelper output)
{
    const double Duration = 300, LongestStall = 3;
    const int FewestKills = 15;

    [Theory]
    [InlineData(1, 15)]
    [InlineData(2, 30)]
    [InlineData(3, 60)]
    public void Five_minutes_of_automatic_battle(int seed, int framesPerSecond)
    {
        using var stage = new WorldStage(seed: seed);
        var client = stage.Join("Mira", career);
        stage.FrameLength = 1.0 / framesPerSecond;
        var hunt = new Hunt(stage.Simulation.Fights, stage.Server.Player("Mira"), stage.FrameLength);

        Assert.True(PlayerIToAController.Instance.AIButtonPress());
        for (var frames = Duration * framesPerSecond; frames > 0; frames--)
        {
            stage.Step();
            hunt.Watch();
            if (hunt.Hunter.IsDead) client.Await<ReliveRsp>(() => client.Send(new ReliveReq { reliveType = 1 }));
        }

        output.WriteLine(hunt.ToString());
        Assert.Empty(client.Errors);
        Assert.Empty(hunt.StrokesAtTheAir);
        Assert.True(hunt.LongestStall.Seconds <= LongestStall, $"Stalled for {hunt.LongestStall}.");
        Assert.InRange(hunt.Kills, FewestKills, int.MaxValue);
        // A monster that burns to death far from the player leaves its drops beyond the search radius.
        Assert.True(hunt.DropsFetched > 10 * hunt.DropsLeftLying, $"{hunt.DropsLeftLying} drops were left lying.");
    }

    // One class for each career, because only classes run in parallel.

    public sealed class Swordsman(ITestOutputHelper output) : AutoBattleTests(career: 1, output);

    public sealed class Caster(ITestOutputHelper output) : AutoBattleTests(career: 2, output);

    /// <summary>Records on the server what one player achieves.</summary>
    sealed class Hunt
    {
        /// <summary>A drop that has lain for this many seconds has been passed over.</summary>
        const double FetchTime = 20;

        /// <summary>In metres. The client aims at where it shows the target, which is a little out of date.</summary>
        const float AimTolerance = 0.5f;

        /// <summary>A walk counts as progress after this many metres, so running on the spot doesn't.</summary>
        const float Stride = 2;

        readonly Player player;
        readonly double frameLength;
        readonly Dictionary<Drop, double> dropTimes = [];
        readonly HashSet<Drop> passedOver = [];
        (Vector3 Position, double Time) lastProgress;
        int casts, hits, deaths;

        public Hunt(Fights fights, Player player, double frameLength)
        {
            this.player = player;
            this.frameLength = frameLength;
            RecordProgress();
            fights.Casting.Started += OnCast;
            fights.Damage.Dealt += (attacker, _, blow) =>
            {
                if (attacker != Hunter || blow.BuffId != 0) return;
                hits++;
                RecordProgress();
            };
            fights.Damage.Killed += (killer, victim) =>
            {
                if (killer == Hunter) Kills++;
                if (victim == Hunter) deaths++;
            };
        }

        public Character Hunter => player.Visit!.Character;

        public int Kills { get; private set; }

        public int DropsFetched { get; private set; }

        public int DropsLeftLying => passedOver.Count;

        /// <summary>The casts that began with no enemy in their area.</summary>
        public List<string> StrokesAtTheAir { get; } = [];

        /// <summary>The longest time in which the player was free to act but made no hit, pick-up or stride.</summary>
        public (double Seconds, double EndTime, Vector3 Position, EAIState State) LongestStall { get; private set; }

        double Now => Hunter.Map.Now;

        public void Watch()
        {
            WatchDrops();
            if (!Hunter.CanAct || Vector3.Distance(Hunter.Position, lastProgress.Position) >= Stride) RecordProgress();
            if (Now - lastProgress.Time <= LongestStall.Seconds) return;
            var agent = (PlayerAIAgent)ActorManager.Instance.Player!.aiAgent!;
            LongestStall = (Now - lastProgress.Time, Now, Hunter.Position, agent.CurrentState);
        }

        public override string ToString() => $"{casts} casts ({StrokesAtTheAir.Count} at the air), {hits} hits, {Kills} kills, "
            + $"{deaths} deaths, {DropsFetched} drops fetched and {DropsLeftLying} left, longest stall {LongestStall}";

        void RecordProgress() => lastProgress = (Hunter.Position, Now);

        void OnCast(Creature caster, Skill skill)
        {
            if (caster != Hunter || caster.Skills.Latest is not { } cast) return;
            casts++;
            // The facing means nothing for an enemy that walks right through the caster.
            var hasVictim = caster.Map.Creatures.Where(IsEnemy).Any(victim =>
                cast.Origin.DistanceTo(victim.Position) < AimTolerance || cast.Motion.Strikes.Any(strike =>
                    strike.Area.Contains(cast.Origin, cast.Facing, victim.Position, victim.Kind.Radius + AimTolerance)));
            if (!hasVictim) StrokesAtTheAir.Add($"skill {skill.Id}, motion {cast.MotionIndex} at {Now:F1} s");
        }

        /// <summary>
        /// Includes an enemy that has died too recently for the client to know: the news arrives a frame later, and takes effect
        /// in the frame after that.
        /// </summary>
        bool IsEnemy(Creature other) =>
            Hostility.CanHarm(Hunter, other) || (other.IsDead && Now - other.LastFightTime < 2.5 * frameLength);

        void WatchDrops()
        {
            foreach (var drop in Hunter.Map.Entities.OfType<Drop>())
            {
                if (drop.Owner == player.Role.Id) dropTimes.TryAdd(drop, Now);
            }
            foreach (var (drop, time) in dropTimes)
            {
                if (Now - time > FetchTime) passedOver.Add(drop);
                if (drop.IsOnMap) continue;
                dropTimes.Remove(drop);
                if (passedOver.Contains(drop)) continue;
                DropsFetched++;
                RecordProgress();
            }
        }
    }
}
