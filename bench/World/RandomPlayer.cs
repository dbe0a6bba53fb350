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
    Key? held;
    double nextTime;

    public RandomPlayer(WorldStage stage, GameClient client, Ground ground, Vector3 centre, Random random)
    {
        (this.stage, this.client, this.ground, this.centre, this.random) = (stage, client, ground, centre, random);
        (int Weight, double MaxSeconds, Action Play)[] table =
        [
            (8, 1.5, Steer), (3, 2, Tap), (3, 1, Leap), (4, 1, Cast), (1, 8, SwitchAutomaticBattle), (2, 5, Travel), (1, 2, Rest),
        ];
        actions = [.. table.SelectMany(static row => Enumerable.Repeat((row.Play, row.MaxSeconds), row.Weight))];
    }

    /// <summary>Call before each frame.</summary>
    public void Update()
    {
        if (stage.Time < nextTime) return;
        Release();
        var (play, maxSeconds) = actions[random.Next(actions.Length)];
        play();
        nextTime = stage.Time + (maxSeconds * Math.Pow(random.NextDouble(), 2));
    }

    void Steer() => Press(directions[random.Next(directions.Length)]);

    void Cast() => Press(Key.D1 + random.Next(5));

    void Tap()
    {
        var goal = RandomPoint();
        client.Run(() => PlayerIToAController.Instance.ClickGround(goal));
    }

    void Leap() => client.Run(static () => PlayerIToAController.Instance.DoubleClickGround(Vector3.Zero));

    void SwitchAutomaticBattle() => client.Run(static () => PlayerIToAController.Instance.AIButtonPress());

    void Travel()
    {
        var goal = RandomPoint();
        client.Run(() => StaticModuleFunc.NavPos(goal, null));
    }

    void Rest() { }

    Vector3 RandomPoint() => ground.RandomPoint(centre, Radius, random);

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
