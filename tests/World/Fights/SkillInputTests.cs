using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.World.Tests;

/// <summary>Real input events start skills that the server accepts.</summary>
public sealed class SkillInputTests
{
    [Fact]
    public void Double_tap_leaps_and_one_key_press_plays_the_whole_combo()
    {
        const int Cut = 1001, Leap = 1002, Hare = 10001;
        using var stage = new WorldStage(static settings => settings with { CreaturesWander = false });
        var client = stage.Join("Mira");
        var (player, character) = (ActorManager.Instance.Player!, stage.Character("Mira"));
        List<(int Skill, int Motion)> casts = [];
        stage.Simulation.Fights.Casting.Started += (caster, skill) =>
        {
            if (caster == character) casts.Add((skill.Id, caster.Skills.Latest!.MotionIndex));
        };
        stage.Wait(1);
        var start = player.Pos;

        client.Tap(360, 450);
        client.Tap(360, 450);
        stage.Wait(1.5);

        Assert.Equal([(Leap, 0)], casts);
        Assert.InRange(Vector3.Distance(start, player.Pos), 5, 7);
        Assert.True(Vector3.Distance(character.Position, player.Pos) < 0.5f, $"Server {character.Position}, client {player.Pos}");

        // With only the basic attack on the priority list, no other skill comes first.
        SkillsOnPlayerManager.Instance.UpdateUnlockSkills([Cut]);
        Assert.Equal(Hare, BattleTargetManager.Instance.GetTarget()?.TypeID);
        client.Press(Key.D1);
        stage.StepUntil(() => casts.Count == 4, seconds: 5);

        Assert.Equal([(Cut, 0), (Cut, 1), (Cut, 2)], casts[1..]);
        Assert.Empty(client.Errors);
    }
}
