using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Server;
using Vorn.World.Tests;

namespace Vorn.Bench;

/// <summary>
/// Plays one client at random: steps, leaps, casts, automatic battle and travel. An action starts whether or not the last one
/// has finished. Travel leads back to the same area, so that several players stay in view of each other.
/// </summary>
sealed class RandomPlayer
{
    /// <summary>In metres.</summary>
    const float Radius = 10;

    static readonly Key[] directions = [Key.W, Key.A, Key.S, Key.D];

    readonly WorldStage stage;
    readonly GameClient client;
    readonly Ground ground;
    readonly Vector3 centre;
    readonly Random random;
    readonly (Action Play, double MaxSeconds)[] actions;

    /// <summary>Touches that are still to come, one in each frame.</summary>
    readonly Queue<WindowEvent> touches = [];

    Key? held;
    double nextTime;

    public RandomPlayer(WorldStage stage, GameClient client, Ground ground, Vector3 centre, Random random)
    {
        this.stage = stage;
        this.client = client;
        this.ground = ground;
        this.centre = centre;
        this.random = random;

        (int Weight, double MaxSeconds, Action Play)[] table =
        [
            (8, 1.5, Steer), (3, 2, Walk), (3, 1, Leap), (4, 1, Cast),
            (1, 8, SwitchAutomaticBattle), (2, 5, Travel), (1, 2, Rest),
        ];
        actions = [.. table.SelectMany(static row => Enumerable.Repeat((row.Play, row.MaxSeconds), row.Weight))];
    }

    /// <summary>Call before each frame.</summary>
    public void Update()
    {
        if (touches.TryDequeue(out var touch)) client.Push(touch);
        if (stage.Time < nextTime) return;
        Release();
        var (play, maxSeconds) = actions[random.Next(actions.Length)];
        play();
        nextTime = stage.Time + (maxSeconds * Math.Pow(random.NextDouble(), 2));
    }

    void Steer() => Press(directions[random.Next(directions.Length)]);

    void Cast() => Press(Key.D1 + random.Next(5));

    void Walk() => Tap(times: 1);

    void Leap() => Tap(times: 2);

    void SwitchAutomaticBattle() => client.Run(static () => PlayerIToAController.Instance.AIButtonPress());

    void Travel()
    {
        var goal = ground.RandomPoint(centre, Radius, random);
        client.Run(() => StaticModuleFunc.NavPos(goal, null));
    }

    void Rest() { }

    /// <summary>Taps the scene, between the buttons.</summary>
    void Tap(int times)
    {
        var (x, y) = (random.Next(client.App.Screen.Width), random.Next(client.App.Screen.Height));
        if (client.Get(() => TouchAreas.Reachable().Exists(area => area.IsInAera(new Vector2(x, y))))) return;
        for (; times > 0; times--)
        {
            touches.Enqueue(new WindowEvent(WindowEventKind.PointerPressed, x, y));
            touches.Enqueue(new WindowEvent(WindowEventKind.PointerReleased, x, y));
        }
    }

    void Press(Key key)
    {
        held = key;
        client.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: key));
    }

    void Release()
    {
        if (held is { } key) client.Push(new WindowEvent(WindowEventKind.KeyReleased, Key: key));
        held = null;
    }
}
