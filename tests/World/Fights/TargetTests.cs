/*
 * Checks how a player picks whom to fight: the mode button, which has to change client and server
 * alike, and a tap on a monster, which locks it and shows a ring. The ring is checked through the
 * values of its shared material, which the client changes frame by frame.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Server;

namespace Vorn.World.Tests;

public sealed class TargetTests
{
    static BattleTargetManager Targets => BattleTargetManager.Instance;

    /// <summary>
    /// Loaded on each read, because a change of language replaces the material and a kept reference
    /// would show old values.
    /// </summary>
    static Material Ring => (Material)ResourcesHelper.Load("SelectedMat")!;

    [Fact]
    public void Mode_button_changes_between_peace_and_everybody_on_both_sides()
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        foreach (var (mode, policy) in new[] { (FightMode.All, EAttackPolicy.all), (FightMode.Peace, EAttackPolicy.peace) })
        {
            client.Tap("player_card", "mode");
            stage.Wait(0.5);
            Assert.Equal((mode, policy), (stage.Character("Mira").Mode, Targets.AttackPolicy));
        }
    }

    [Fact]
    public void Tap_on_a_hare_locks_it_and_fades_the_ring_in()
    {
        using var stage = new WorldStage(static settings => settings with { CreaturesWander = false });
        var client = stage.Join("Mira");
        NotificationManager.Instance.PostMessage(ENotificationInfo.atkmodechange, (double)EAttackPolicy.peace);
        var meadow = new Vector3(-18, 0, -16);
        StaticModuleFunc.NavPos(meadow, null);
        client.StepUntil(() => Vector3.Distance(ActorManager.Instance.Player!.Pos, meadow) < 2);
        stage.Wait(2);

        // Skips the current target, so that the lock can only come from the tap, and actors off
        // the screen, which can't be tapped.
        var hare = ActorManager.Instance.GetActorsByType(EActorType.Monster)
            .Where(static actor => actor != Targets.GetTarget() && actor.IsInsideScreen(1))
            .MinBy(static actor => Vector3.Distance(actor.Pos, ActorManager.Instance.Player!.Pos))!;
        // Aims at half the hare's height, since its position is at its feet.
        var pixel = CamManager.Instance.MainCam!.WorldToScreen(hare.Pos + (Vector3.UnitY * hare.ActData.Height / 2));
        client.Tap(pixel.X, pixel.Y);
        stage.Step();
        Assert.Same(hare, Targets.LockedTarget);
        // One frame after the tap the fade has begun but is far from done; 0.7 s later the alpha
        // is 1.
        Assert.InRange(Ring.GetColor("_MainColor").A, 0.01, 0.3);
        stage.Wait(0.7);
        Assert.Equal((1, 2), (Ring.GetColor("_MainColor").A, Ring.GetFloat("_Type")));

        // A change of language replaces the material.
        ResourcesHelper.ChangeLanguage();
        stage.Step();
        Assert.Equal(2, Ring.GetFloat("_Type"));
        Assert.Empty(client.Errors);
    }
}
