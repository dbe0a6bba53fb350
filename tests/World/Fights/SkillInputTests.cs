/*
 * Sends taps, key presses and a double click to a client and checks which casts the server starts,
 * where the player ends up and what the screen tells. The first test records casts through the
 * server's Started event, the second counts visible notices, and the third has another client
 * watch leaps over the edge of the walkable ground. Server characters are relocated directly to
 * set up a scene, and a wait afterwards lets the clients catch up.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Server;
using Vorn.UI;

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
        // Monsters cast too, so only the player's own casts are kept. The motion index tells the
        // steps of a combo apart, since they share one skill id.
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
        // Four casts are the leap from before plus three motions of Cut, all from the single key
        // press above. The range below skips the leap.
        stage.StepUntil(() => casts.Count == 4, seconds: 5);

        Assert.Equal([(Cut, 0), (Cut, 1), (Cut, 2)], casts[1..]);
        Assert.Empty(client.Errors);
    }

    [Fact]
    public void Repeated_notice_is_shown_once()
    {
        using var stage = new WorldStage(static settings => settings with { Bots = 0 });
        var client = stage.Join("Mira");
        stage.Character("Mira").Relocate(new Vector3(3, 0, 17));
        stage.Wait(3);
        for (var press = 0; press < 4; press++)
        {
            client.Press(Key.D1);
            stage.Wait(0.4);
        }
        // Four presses without a target must leave one visible text. Inactive objects are filtered
        // out, since they may still hold the same words.
        Assert.Single(UIRoot.Instance.Object.GetAll<Text>(),
            static text => text.Object.ActiveInHierarchy && text.Content == "No target nearby.");
    }

    [Fact]
    public void Leap_off_the_mesh_ends_at_its_edge_for_everybody()
    {
        const float LeapDistance = 5, Cooldown = 8;
        using var stage = new WorldStage(static settings => settings with { CreaturesWander = false });
        var (client, watcher) = (stage.Join("Mira"), stage.Join("Bo"));
        var (player, character, random) = (ActorManager.Instance.Player!, stage.Character("Mira"), new Random(1));
        var (ground, born, corrections) = (character.Map.Ground, character.Position, 0);
        client.On<SetIdleRsp>(_ => corrections++);

        for (var leap = 0; leap < 3; leap++)
        {
            var (start, direction) = FindLeapOffTheMesh();
            character.Relocate(start);
            // Lets the leap's cooldown pass between rounds and gives the client time to follow the
            // relocation.
            stage.Wait(Cooldown);
            player.Trans!.Forward = direction;
            // Reset only now, so that messages caused by the relocation don't count against the
            // leap.
            corrections = 0;
            // The click is on the player's own spot and gives no direction, hence the Forward set
            // above.
            PlayerIToAController.Instance.DoubleClickGround(start);
            stage.Wait(1);
            // Any command reports the position, and the server puts back whoever can't be there.
            client.Press(Key.W, 0.2);
            stage.Wait(1);

            Assert.Equal(0, corrections);
            // Nearest gives null when there is no ground near; the comparison is then with the
            // origin, which fails for a player far from it.
            Assert.InRange(Vector3.Distance(player.Pos, ground.Nearest(player.Pos) ?? Vector3.Zero), 0, 0.1f);
            // Goes through the watcher, so that this is the position Bo's client shows for Mira's
            // character.
            var seen = watcher.Get(() => ActorManager.Instance.GetActorByUID(character.Uid)!.Pos);
            Assert.InRange(Vector3.Distance(player.Pos, seen), 0, 0.5f);
        }
        Assert.Empty(client.Errors.Concat(watcher.Errors));

        (Vector3 Start, Vector3 Direction) FindLeapOffTheMesh()
        {
            while (true)
            {
                // Draws a start within 15 metres and a whole-degree direction until the point 5
                // metres ahead has no ground near it. It ends only on a map with such an edge in
                // reach.
                var start = ground.RandomPoint(born, 15, random);
                var direction = Vector3.Transform(Vector3.UnitZ, Rotation.FromYaw(random.Next(360)));
                if (!ground.Nearest(start + (direction * LeapDistance)).HasValue) return (start, direction);
            }
        }
    }
}
