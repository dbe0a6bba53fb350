using System.Numerics;
using Vorn.Core;
using Vorn.Server;
using Vorn.World.Tests;

namespace Vorn.Bench;

/// <summary>
/// How closely each of two clients shows the other's player, over a slow network and while both play at random.
/// </summary>
static class RemotePlayers
{
    const double Minutes = 3, MaxPercent = 1;

    /// <summary>A player is misplaced if shown this many metres from every position of the last moments.</summary>
    const float MaxError = 2;

    /// <summary>In seconds. The server's tick and the network's delay are whole numbers of frames.</summary>
    const double AllowedLag = 0.3, FrameLength = 0.025, Delay = 0.05;

    public static IEnumerable<Result> Run() => TestSeeds.Read("1-10").AsParallel().AsOrdered().Select(Play);

    static Result Play(int seed)
    {
        using var stage = new WorldStage(seed: seed) { FrameLength = FrameLength };
        GameClient[] clients = [stage.Join("Mira"), stage.Join("Bo", career: 2)];
        var map = stage.Character("Mira").Map;
        // No character dies.
        stage.Simulation.Fights.Damage.Dealt += static (_, target, _) =>
        {
            if (target is Character) target.Health = target.MaxHealth;
        };
        var random = new Random(seed);
        var players = Array.ConvertAll(clients, client => new RandomPlayer(stage, client, map.Ground, Valley.Meadow, random));
        Watch[] watches = [new(clients[0], clients[1]), new(clients[1], clients[0])];
        foreach (var client in clients)
        {
            client.Run(static () => StaticModuleFunc.NavPos(Valley.Meadow, null));
            client.Network.Delay = TimeSpan.FromSeconds(Delay);
        }
        stage.Wait(10);
        for (var end = stage.Time + (Minutes * 60); stage.Time < end;)
        {
            Array.ForEach(players, static player => player.Update());
            stage.Step();
            Array.ForEach(watches, static watch => watch.Update());
        }
        var (frames, wrong) = (watches.Sum(static watch => watch.Frames), watches.Sum(static watch => watch.WrongFrames));
        var details = $"at worst {watches.Max(static watch => watch.WorstError):0.0} m, "
            + $"in {frames} frames and {watches.Sum(static watch => watch.Walked):0} m of walks";
        return new Result($"seed {seed}: % of frames with a misplaced player", 100.0 * wrong / frames, MaxPercent, details);
    }

    /// <summary>Compares one client's player with what the other client shows.</summary>
    sealed class Watch(GameClient watched, GameClient watcher)
    {
        /// <summary>The player's own positions, oldest first.</summary>
        readonly Queue<Vector3> recent = [];

        readonly uint uid = watched.Get(static () => ActorManager.Instance.Player!.GUID);

        public int Frames { get; private set; }

        public int WrongFrames { get; private set; }

        public float WorstError { get; private set; }

        /// <summary>In metres.</summary>
        public float Walked { get; private set; }

        public void Update()
        {
            var position = watched.Get(static () => ActorManager.Instance.Player!.Pos);
            if (recent.Count > 0) Walked += Vector3.Distance(recent.Last(), position);
            recent.Enqueue(position);
            if ((recent.Count - 1) * FrameLength > AllowedLag + (FrameLength / 2)) recent.Dequeue();
            if (watcher.Get(() => ActorManager.Instance.GetActorByUID(uid)?.Pos) is not { } shown) return;
            var error = recent.Min(past => Vector3.Distance(past, shown));
            Frames++;
            if (error > MaxError) WrongFrames++;
            WorstError = MathF.Max(WorstError, error);
        }
    }
}
