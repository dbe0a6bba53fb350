using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Bench;

/// <summary>
/// The registry's own share of a frame: its queue, its policy and its passes over the actors. Thirty actors count as having a
/// model; the others stand too far away for one, so their requests keep rotating through the queue.
/// </summary>
static class ActorRegistry
{
    const int Nearby = 30, Crowd = 200;

    public static IEnumerable<Result> Run()
    {
        using var app = new App(new AppSetup { FixedDelta = 1 / 60f });
        var (small, large) = (Populate(Nearby), Populate(Crowd));
        var race = new Race($"frames with {Crowd} actors against {Nearby}", 3, () => Play(app, large), () => Play(app, small))
        {
            MustNotAllocate = true,
        };
        return [.. race.Run()];
    }

    static ActorManager Populate(int count)
    {
        var registry = new ActorManager();
        registry.OnEnter();
        registry.SetDisplayEnemies(true);
        for (uint uid = 1; uid <= count; uid++)
        {
            var pos = new Vector3(uid <= Nearby ? 5 : 50, 0, 0);
            var actor = uid == 1 ? registry.CreatePlayer(uid, null, pos, 0) : registry.CreateMonster(uid, null, pos, 0);
            if (uid > Nearby) continue;
            registry.RemoveEntityCreateRequest(actor);
            actor.IsEntityCreated = true;
        }
        return registry;
    }

    static void Play(App app, ActorManager registry)
    {
        for (var frame = 0; frame < 600; frame++)
        {
            app.Step();
            registry.Update();
            registry.LateUpdate();
        }
    }
}
