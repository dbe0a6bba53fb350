/*
 * Has a lion cast skills at a player who stands just inside or outside the drawn warning, and
 * compares the drawing with the damage on the server. The constructor enters the cave, takes the
 * monsters' brains away and waits until the client shows the lion. IsStruck then runs a whole
 * cast: it starts the skill, measures the recorded warning, moves the player with PlacePlayer and
 * reports whether health was lost. Further checks cover the states after a blow, and the first
 * frames after a change of map.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Server;
using static Vorn.Core.ECharactorStateECont;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>Compares the warnings that the client draws with the ground that the server strikes.</summary>
public sealed class WarningTests : IDisposable
{
    const int Lion = 10003, Stamp = 9002, Roar = 9003;

    /// <summary>In metres; how far outside the drawn edge the player waits.</summary>
    const float Margin = 0.05f;

    readonly WorldStage stage = new(static settings => settings with { CreaturesWander = false });
    readonly Character character;
    readonly Monster lion;

    public WarningTests()
    {
        Client = stage.Join("Mira", platform: () => new AppSetup { Graphics = Graphics });
        Client.ChangeMap(Cave);
        Client.SkipStory();
        character = stage.Character("Mira");
        var monsters = character.Map.Creatures.OfType<Monster>().ToList();
        // Without a brain the monsters start nothing by themselves, so the casts are those that
        // IsStruck starts.
        monsters.ForEach(static monster => monster.Brain = null);
        lion = monsters.Single(static monster => monster.Kind.Row.id == Lion);
        PlacePlayer(180, 3);
        Client.StepUntil(() => ActorManager.Instance.GetActorByUID(lion.Uid) is { IsEntityCreated: true });
    }

    static Actor Player => ActorManager.Instance.Player!;

    RecordingDevice Graphics { get; } = new();

    GameClient Client { get; }

    /// <summary>
    /// Throws if two warnings are drawn at once, so the tests also notice duplicates.
    /// </summary>
    RecordedDraw? Warning => Graphics.Draws.SingleOrDefault(static draw => draw.Mesh?.Name == "warning");

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Lions_circle_never_strikes_outside_its_warning_and_throws_a_player_who_is_a_metre_inside()
    {
        // Five bearings, 0, 72, 144, 216 and 288 degrees, sample the whole circle.
        for (var bearing = 0; bearing < 360; bearing += 72)
        {
            Assert.False(IsStruck(Stamp, bearing, Margin));
            Assert.Equal(IdleState, Player.ActStateControl!.currentState);

            Assert.True(IsStruck(Stamp, bearing, -1));
            Assert.Equal(KnockState, Player.ActStateControl.currentState);
            // The server's character stays on the ground while the client shows the flight, so the
            // height is the difference between the two.
            Client.StepUntil(() => Player.Pos.Y > character.Position.Y + 2, seconds: 1);
            Client.StepUntil(() => Player.ActStateControl.currentState == StandState, seconds: 2);
            Client.StepUntil(() => Player.ActStateControl.currentState == IdleState, seconds: 2);
            Assert.Equal(0, Vector3.Distance(character.Position, Player.Pos), 0.05f);
        }
        Assert.True(Walks());
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void New_map_draws_a_ring_behind_the_loading_screen_and_a_warning_too_small_to_be_seen()
    {
        var (runFrame, frames) = (Client.RunFrame, new List<(bool HasRing, bool IsCovered)>());
        Client.RunFrame = () =>
        {
            // The frame runs first, so that the recorded draws are its own. A last draw without a
            // camera counts as the loading screen covering the scene.
            runFrame();
            frames.Add((Graphics.Draws.Any(static draw => draw.Shader.Name == "selected"), Graphics.Draws[^1].Camera == null));
        };
        Client.ChangeMap(Valley);
        stage.Wait(0.5);
        // Until the loading screen appears, the ring is under the lion.
        Assert.True(Assert.Single(frames.SkipWhile(static frame => !frame.IsCovered), static frame => frame.HasRing).IsCovered);
        Assert.False(frames[^1].IsCovered);
        Assert.All(Warning!.Mesh!.Vertices, static vertex => Assert.InRange(vertex.Length(), 0, 0.002f));
        stage.Wait(1);
        Assert.Null(Warning);
    }

    [Fact]
    public void Lions_fan_stuns_only_inside_its_warning_and_only_for_a_while()
    {
        Assert.Equal(0, ActorManager.Instance.GetActorByUID(lion.Uid)!.Trans!.Forward.AngleTo(lion.Facing), 1f);
        // The cast goes south, which is bearing 180. Being 47 degrees off to either side is
        // outside and 43 is inside, so the fan spans about 90 degrees. Three metres inside the far
        // edge, only the angle can decide.
        Assert.False(IsStruck(Roar, 180, Margin));
        Assert.False(IsStruck(Roar, 180 + 47, -3));
        Assert.False(IsStruck(Roar, 180 - 47, -3));
        Assert.True(Walks());

        Assert.True(IsStruck(Roar, 180 + 43, -3));
        Assert.False(Walks());
        Client.StepUntil(static () => !Player.ActData.IsDizzy, seconds: 3);
        Assert.True(Walks());
        Assert.Empty(Client.Errors);
    }

    /// <summary>Lets the lion cast toward the south, and moves the player to a spot near the edge of the drawn warning.</summary>
    /// <param name="bearing">In degrees from the lion.</param>
    /// <param name="beyondEdge">In metres; negative for inside.</param>
    bool IsStruck(int skill, float bearing, float beyondEdge)
    {
        Client.StepUntil(() => ActorManager.Instance.GetActorByUID(lion.Uid)!.ActStateControl!.currentState == IdleState);
        // Full health at the start makes any later loss the work of this cast.
        character.Health = character.MaxHealth;
        var casting = stage.Simulation.Fights.Casting;
        var known = lion.Kind.Skills.Single(known => known.Id == skill);
        casting.Start(lion, known, 0, lion.Position, -Vector3.UnitZ, character.Uid);
        Client.StepUntil(() => Warning != null, seconds: 0.3);

        var (toWorld, reach) = (Warning!.ToWorld, Warning.Mesh!.Bounds.Max.Z);
        var farEdge = Vector3.Transform(Vector3.UnitZ * reach, toWorld);
        // The mesh's reach, moved into the world, must end that far south of the lion. This proves
        // place, direction and scale before reach is used as a distance.
        Assert.Equal(0, farEdge.DistanceTo(lion.Position - (Vector3.UnitZ * reach)), 0.01f);
        PlacePlayer(bearing, reach + beyondEdge);

        // The blow comes with the end of the warning, give or take a server tick.
        Client.StepUntil(() => Warning!.GetVector(Material.MainTextureName).Z > 0.8f);
        // A blow this early would hit players who still see time to leave.
        Assert.Equal(character.MaxHealth, character.Health);
        Client.StepUntil(() => Warning == null);
        // Leaves room for a server tick that comes after the drawing has gone.
        stage.Wait(0.2);
        return character.Health < character.MaxHealth;
    }

    void PlacePlayer(float bearing, float distance)
    {
        var spot = lion.Position + Vector3.Transform(Vector3.UnitZ * distance, Rotation.FromYaw(bearing));
        var ground = lion.Map.Ground.Nearest(spot)!.Value;
        // Nearest may shift the spot to the edge of the ground, and a shift of a centimetre or
        // more would blur the 5 cm margin under test.
        Assert.True(ground.DistanceTo(spot) < 0.01f, $"{spot} is not walkable.");
        character.Relocate(ground);
    }

    /// <summary>
    /// Judged by the client's position, so a stunned player, whose key press has no effect there,
    /// yields false.
    /// </summary>
    bool Walks()
    {
        var start = Player.Pos;
        Client.Press(Key.W, 0.3);
        stage.Wait(0.2);
        return Vector3.Distance(start, Player.Pos) > 0.3f;
    }
}
