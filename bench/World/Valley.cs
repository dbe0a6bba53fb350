using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.World.Tests;

namespace Vorn.Bench;

/// <summary>Frame times of the real game in a real window, at the default display level.</summary>
static class Valley
{
    public static readonly Vector3 Meadow = new(-18, 0, -16);

    /// <summary>From the born point through the village to the waterfall, across to the cave and down to the wood.</summary>
    static readonly Vector3[] tour = [new(0, 0, 26), new(-24, 0, 32), new(23, 0, 6), new(12, 0, -10)];

    public static IEnumerable<Result> Run()
    {
        using var stage = SixtyFrames();
        var client = stage.Join("Mira", platform: stage.Window(720, 1280, defersUploads: true));
        stage.Wait(3);
        var walk = FrameMeter.During(client, () => Array.ForEach(tour, goal => Travel(client, goal)));
        yield return new Result("walk across the valley, median ms", walk.Median, 1000 / 30.0, Level());
        yield return new Result("  worst frame, times the median", walk.Worst / walk.Median, 3, $"{walk.Worst:0} ms");
        yield return BloomCost(stage, client);
        var fight = Fight(stage, client);
        var times = $"{fight.Median:0.0} ms, worst {fight.Worst:0} ms, {Level()}";
        yield return new Result("ten boars and three bots fight, times the walk", fight.Median / walk.Median, 2, times);
    }

    /// <summary>The client's work from the request until the map runs. A first visit also compiles code and shaders.</summary>
    public static IEnumerable<Result> RunMapChanges()
    {
        using var stage = SixtyFrames();
        var client = stage.Join("Mira", platform: stage.Window(720, 1280, defersUploads: true));
        foreach (var visit in (string[])["first", "second"])
        {
            foreach (var (name, map) in ((string, int)[])[("cave", MapIds.Cave), ("valley", MapIds.Valley)])
            {
                stage.Wait(1);
                var change = FrameMeter.During(client, () => client.ChangeMap(map));
                var details = $"{change.Frames} frames, worst {change.Worst:0} ms";
                yield return new Result($"{visit} change to the {name}, ms", change.Total, Details: details);
                if (map == MapIds.Cave) client.SkipStory();
            }
        }
    }

    public static IEnumerable<Result> RunHeadlessFight()
    {
        using var stage = SixtyFrames();
        var fight = Fight(stage, stage.Join("Mira"), warmUp: 60);
        var worst = $"worst {fight.Worst:0.0} ms";
        yield return new Result("ten boars and three bots fight, ms a frame", fight.Median, Details: worst);
        yield return new Result("  bytes in a steady frame", fight.SteadyBytes, 0, fight.Garbage);
    }

    public static void Travel(GameClient client, Vector3 goal)
    {
        StaticModuleFunc.NavPos(goal, null);
        client.StepUntil(() => (ActorManager.Instance.Player!.Pos - goal).Horizontal().Length() < 2);
    }

    /// <summary>
    /// At the stage's usual 30 frames per second, <see cref="FPSManager"/> would take every frame for a slow one, and lower the
    /// display level every 20 seconds.
    /// </summary>
    static WorldStage SixtyFrames() => new() { FrameLength = 1 / 60.0 };

    static string Level() => $"display level {GameSetting.DisplayLevel}";

    static FrameMeter Fight(WorldStage stage, GameClient client, double warmUp = 0)
    {
        Travel(client, Meadow);
        Brawl.Start(stage, "Mira", boars: 10);
        PlayerIToAController.Instance.AIButtonPress();
        stage.Wait(warmUp);
        return FrameMeter.During(client, () => stage.Wait(30));
    }

    /// <summary>Alternates short rounds, so that other load on the machine hits both sides alike.</summary>
    static Result BloomCost(WorldStage stage, GameClient client)
    {
        var bloom = CamManager.Instance.MainCam!.Object.Get<BloomEffect>()!;
        List<double> off = [], on = [];
        for (var round = 0; round < 12; round++)
        {
            bloom.Enabled = round % 2 == 1;
            (bloom.Enabled ? on : off).Add(FrameMeter.During(client, () => stage.Wait(0.5)).Median);
        }
        var (without, with) = (Race.Median(off), Race.Median(on));
        return new Result("  with bloom, times the frame without", with / without, null, $"{with:0.0} and {without:0.0} ms");
    }
}
