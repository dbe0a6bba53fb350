using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Server;
using Vorn.World.Tests;

namespace Vorn.Bench;

/// <summary>
/// The headless frame of the real game with players and hares running around in view. The messages are made here, because the
/// sample server shows a client 30 actors at most.
/// </summary>
sealed class MovingActors(WorldStage stage, GameClient client)
{
    const int Hare = 10001, Players = 9;
    const uint FirstUid = 900_000;

    /// <summary>The actors run from one side of a circle to the other, and turn round before they arrive.</summary>
    const float Radius = 7, Speed = 3.5f;

    const int FramesPerTurn = 90;

    readonly Vector3 centre = ActorManager.Instance.Player!.Pos;
    int count, turns;

    public static IEnumerable<Result> Run()
    {
        using var stage = new WorldStage(static settings => settings with { Bots = 0, CreaturesWander = false });
        var client = stage.Join("Mira");
        Valley.Travel(client, Valley.Meadow);
        var actors = new MovingActors(stage, client);
        var few = actors.Measure(30);
        yield return new Result("30 moving actors, ms a frame", few.Median, Details: Bodies());
        yield return new Result("  bytes in a steady frame", few.SteadyBytes, 0, few.Garbage);
        var many = actors.Measure(200);
        var details = $"{many.Median:0.00} ms, {Bodies()}";
        yield return new Result("200 moving actors, times as long", many.Median / few.Median, 3, details);
    }

    /// <summary>Counts the map's own actors too.</summary>
    static string Bodies()
    {
        var actors = ActorManager.Instance.GetAllActor();
        return $"{actors.Count(static actor => actor.ActEntity != null)} of {actors.Count} actors have a body";
    }

    FrameMeter Measure(int total)
    {
        var arrivals = new EnterViewRsp();
        for (; count < total; count++) arrivals.actors.Add(Describe(count));
        client.Receive(arrivals);
        // Builds the bodies and warms up the JIT.
        RunToAndFro(40);
        return FrameMeter.During(client, () => RunToAndFro(10));
    }

    void RunToAndFro(int times)
    {
        for (var end = turns + times; turns < end; turns++)
        {
            for (var index = 0; index < count; index++)
            {
                var uid = FirstUid + (uint)index;
                var (from, to) = (ActorManager.Instance.GetActorByUID(uid)!.Pos, OnCircle(index, turns % 2 == 0 ? -1 : 1));
                client.Receive(new StartMoveRsp { uid = uid, pos = from.ToMessage(), des = to.ToMessage() });
            }
            for (var frame = 0; frame < FramesPerTurn; frame++) stage.Step();
        }
    }

    Vector3 OnCircle(int index, int side)
    {
        var (sin, cos) = MathF.SinCos(index);
        var point = centre + (new Vector3(sin, 0, cos) * Radius * side);
        return stage.Character("Mira").Map.Ground.Nearest(point) ?? centre;
    }

    PActor Describe(int index)
    {
        var actor = stage.Character("Mira").Describe(Language.English);
        actor.uid = FirstUid + (uint)index;
        actor.pos = OnCircle(index, 1).ToMessage();
        actor.props!.fighterProp!.movespeed = Speed;
        if (index < Players)
        {
            actor.props.playerProp!.playerId = actor.uid;
            return actor;
        }
        actor.actorType = (int)ActorKind.Monster;
        actor.props.playerProp = null;
        actor.props.monsterProp = new PMonsterProp { monsterId = Hare, level = 1 };
        return actor;
    }
}
