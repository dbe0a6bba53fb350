/*
 * Plays one client, "Mira", through map changes, snare nodes and line switches on a WorldStage
 * whose creatures stand still. The constructor joins her before a test body runs, and Dispose
 * takes the stage down afterwards. The tests act through Client or the server's Character, let the
 * stage run, then read the outcome from the client's managers. They end by requiring that the
 * client logged no errors.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Server;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>The valley's music, thorns and lines.</summary>
public sealed class ValleyNodeTests : IDisposable
{
    const int Pedlar = 3;

    readonly WorldStage stage = new(static settings => settings with { CreaturesWander = false });

    public ValleyNodeTests() => Client = stage.Join("Mira");

    GameClient Client { get; }

    Character Character => stage.Character("Mira");

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Each_map_plays_its_own_music_once()
    {
        foreach (var (map, music) in new[] { (Cave, "audio_bgm_cave"), (Valley, "audio_bgm_valley") })
        {
            Client.ChangeMap(map);
            stage.Wait(1);
            var channels = AudioManager.Instance.Object.GetAll<AudioSource>();
            // Single fails both when the previous map's loop is still playing and when the new one
            // was started twice.
            var source = Assert.Single(channels, static one => one.Loop && one.IsPlaying);
            Assert.Contains(music, source.Clip!.Name, StringComparison.Ordinal);
        }
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Thorns_are_shown_and_reported_and_hurt_without_killing()
    {
        var entered = new List<object?>();
        NotificationManager.Instance.AddMessage(ENotificationInfo.EnterSnareArea, (_, node) => entered.Add(node));
        var snares = Character.Map.Data.Nodes.Snares;
        foreach (var snare in snares)
        {
            // Refilled for each snare, so that ending at 1 shows this snare's damage and not what
            // the last one left behind.
            Character.Health = 10;
            Character.Relocate(snare.Position);
            stage.Wait(3);
            Assert.Equal(1, Character.Health);
            var actor = ActorManager.Instance.GetActorsByType(EActorType.Snare).Single(one => one.ActData.nodeId == snare.Id);
            Assert.Equal(0, Vector3.Distance(snare.Position, actor.InnerGO!.Transform.Position), 0.2f);
        }
        Assert.Equal([24, 25], entered);
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Line_changes_without_loading_and_decides_which_npcs_exist()
    {
        // Held across the switches: if changing lines reloaded the map, this object would be
        // destroyed and the Exists check below would fail.
        var scene = SceneResManager.Instance.RootTransform.Children[0];
        var npcs = ActorManager.Instance.GetActorsByType(EActorType.Npc).Count;
        foreach (var line in (int[])[2, 1])
        {
            Client.Tap("line_button", "line");
            Client.WaitForPanel("lines_view");
            Client.Await<WaitForStartRsp>(() => Client.Tap("lines_view", $"line_{line}"));
            // The checks follow a dropped connection, so the chosen line has to survive a
            // reconnect as well.
            Client.CutAndReconnect();
            stage.Wait(0.5);

            Assert.Equal($"Line {line}", Panels.Read("line_button", "line"));
            Assert.Equal(line == 1, ActorManager.Instance.GetNPCByNPCType(Pedlar) != null);
            Assert.Equal(line == 1 ? npcs : npcs - 1, ActorManager.Instance.GetActorsByType(EActorType.Npc).Count);
        }
        Assert.True(scene.Object.Exists());
        Assert.Empty(Client.Errors);
    }
}
