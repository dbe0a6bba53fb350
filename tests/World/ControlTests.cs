using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.World.Tests;

/// <summary>One client walks the valley with real input events while another watches.</summary>
public sealed class ControlTests
{
    static Actor Player => ActorManager.Instance.Player!;

    [Fact]
    public void Stick_keys_taps_and_travel_move_the_player_for_everyone()
    {
        using var stage = new WorldStage();
        var (walker, watcher) = (stage.Join("Mira"), stage.Join("Bo"));
        stage.Wait(1);
        var (uid, last) = (Player.GUID, Player.Pos);

        walker.Push(new WindowEvent(WindowEventKind.PointerPressed, 300, 500));
        stage.Step();
        walker.Push(new WindowEvent(WindowEventKind.PointerMoved, 300, 600));
        stage.Wait(1);
        walker.Push(new WindowEvent(WindowEventKind.PointerReleased, 300, 600));
        AssertWalkWasSeen();

        walker.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: Key.S));
        stage.Wait(1);
        walker.Push(new WindowEvent(WindowEventKind.KeyReleased, Key: Key.S));
        AssertWalkWasSeen();

        walker.Tap(100, 700);
        stage.Wait(0.2);
        walker.Tap(620, 700);
        stage.Wait(0.2);
        var goal = Player.NavAgent!.Path!.Last();
        walker.StepUntil(() => Vector3.Distance(Player.Pos, goal) < 0.1f, seconds: 10);
        AssertWalkWasSeen();

        const int Elder = 30;
        StaticModuleFunc.AddNavigationTask([LevelManager.Instance.CurrentDupID, Elder, 0], null, 0, false);
        walker.StepUntil(static () => !StaticModuleFunc.IsNav());
        Assert.True(StaticModuleFunc.IsNearby(Elder));
        Assert.Empty(walker.Errors.Concat(watcher.Errors));

        void AssertWalkWasSeen()
        {
            stage.Wait(1);
            Assert.InRange(Vector3.Distance(last, Player.Pos), 1, 20);
            last = Player.Pos;
            Assert.InRange(Vector3.Distance(last, watcher.Get(() => ActorManager.Instance.GetActorByUID(uid)!.Pos)), 0, 0.5f);
        }
    }
}
