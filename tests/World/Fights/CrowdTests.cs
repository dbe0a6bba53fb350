/*
 * Measures how far a client at 15 frames per second falls behind a brawl of 12 bots and 18 boars.
 * Server and client run on the same stage, so Delays can note a blow when the server deals it and
 * again when the client has it, both on the map's clock. The test calls Watch after each step and
 * keeps the longest queues seen at either end. The limits are checked after the two minutes.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.Protocol;
using Vorn.Server;

namespace Vorn.World.Tests;

public sealed class CrowdTests(ITestOutputHelper output)
{
    const int FramesPerSecond = 15;

    /// <summary>In seconds.</summary>
    const double Duration = 120, LongestDelay = 0.5;

    [Fact]
    public void Slow_client_keeps_up_with_thirty_fighters()
    {
        using var stage = new WorldStage(static settings => settings with { Bots = 12 });
        var client = stage.Join("Mira");
        var player = stage.Server.Player("Mira");
        var character = player.Visit!.Character;
        stage.FrameLength = 1.0 / FramesPerSecond;
        Brawl.Start(stage, "Mira", boars: 18);
        PlayerIToAController.Instance.AIButtonPress();
        // Must exist before the first step, as it learns of blows only through the events it
        // subscribes to here.
        var delays = new Delays(character, stage.Simulation.Fights.Damage);

        var (received, waiting) = (0, 0);
        for (var frames = Duration * FramesPerSecond; frames > 0; frames--)
        {
            stage.Step();
            delays.Watch();
            received = Math.Max(received, PrivateField.Of<NetworkPipeline>(NetworkManager.Instance).GetCacheMessageCount());
            waiting = Math.Max(waiting, PrivateField.Of<List<Outbox.Event>>(player.Outbox).Count);
        }

        output.WriteLine($"{delays}; at most {received} messages waited in the client and {waiting} events in the outbox");
        // Few samples would make short delays meaningless, so a least number of deaths and hits is
        // required.
        Assert.InRange(delays.Deaths.Count, 100, int.MaxValue);
        Assert.InRange(delays.Hits.Count, 30, int.MaxValue);
        // What the client has still not shown is in neither list, so the age of the oldest such
        // event is added.
        Assert.InRange(delays.Deaths.Concat(delays.Hits).Append(delays.OldestUnshown).Max(), 0, LongestDelay);
        // The client handles four messages per frame, and the outbox sends four per tick.
        Assert.InRange(received, 0, 4 * FramesPerSecond * LongestDelay);
        // The limit is what the outbox can send in one second.
        Assert.InRange(waiting, 0, Outbox.MessagesPerTick / Simulation.TickInterval.TotalSeconds);
        Assert.Empty(client.Errors);
    }

    /// <summary>The seconds from each death and each of the player's hits on the server until the client has it.</summary>
    sealed class Delays
    {
        readonly Character player;
        readonly Dictionary<uint, double> unshownDeaths = [];
        /// <summary>
        /// Hits are matched by order alone: the first one dealt is the first one expected at the
        /// client.
        /// </summary>
        readonly Queue<double> unshownHits = [];

        public Delays(Character player, Damage damage)
        {
            this.player = player;
            damage.Killed += (_, victim) =>
            {
                // An actor without a model is updated only twice a second, and its death is not visible.
                if (ActorManager.Instance.GetActorByUID(victim.Uid) is { IsEntityCreated: true }) unshownDeaths[victim.Uid] = Now;
            };
            damage.Dealt += (attacker, target, _) =>
            {
                if (attacker == player) unshownHits.Enqueue(Now);
            };
            NetworkEventManager.Instance.RegisterEventHandler(EProtocol.SyncActorDamageRsp, OnDamage);
        }

        public List<double> Deaths { get; } = [];

        public List<double> Hits { get; } = [];

        /// <summary>
        /// Appending Now makes this 0 when nothing is pending. At 50 s, with the oldest event from
        /// 49.8 s, it is 0.2.
        /// </summary>
        public double OldestUnshown => Now - unshownDeaths.Values.Concat(unshownHits).Append(Now).Min();

        double Now => player.Map.Now;

        public void Watch()
        {
            foreach (var (uid, time) in unshownDeaths)
            {
                // An actor that has already been removed counts as shown dead, just like one
                // marked dead.
                if (ActorManager.Instance.GetActorByUID(uid) is { IsDead: false }) continue;
                Deaths.Add(Now - time);
                // Removing entries during the loop is allowed for a Dictionary in modern .NET.
                unshownDeaths.Remove(uid);
            }
        }

        public override string ToString() =>
            $"{Deaths.Count} deaths within {Deaths.Max():0.00} s, {Hits.Count} hits within {Hits.Max():0.00} s";

        /// <summary>
        /// Runs when the client handles a damage message, which is the moment a hit counts as
        /// received. Blows against the player are left out, and the rest are taken for the player's
        /// own.
        /// </summary>
        void OnDamage(int id, byte[] body)
        {
            var blows = MessageCodec.Decode<SyncActorDamageRsp>(body).actorDamages
                .Where(list => list.uid != player.Uid).SelectMany(static list => list.damageList);
            // Takes one queued time for each blow that did damage. Dequeue throws on an empty
            // queue, so a blow that was never noted on the server would show up as an error.
            for (var hits = blows.Count(static blow => blow.damage > 0); hits > 0; hits--) Hits.Add(Now - unshownHits.Dequeue());
        }
    }
}
