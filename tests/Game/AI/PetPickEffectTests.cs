/*
 * Checks the effect that flies from a picked-up item to the pet. The constructor installs the
 * effect, shows it at the item's place and waits until it plays, so each test starts with one
 * effect that has not moved yet. Nothing else drives the state here: Fly advances the clock and
 * then calls DoInState for each frame.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class PetPickEffectTests : IDisposable
{
    const string Effect = "fx_autopickup";

    readonly ContentStage content = new();
    readonly PetPickState state = new();
    readonly Actor pet = new(1) { Pos = new Vector3(5, 1, 5) };

    public PetPickEffectTests()
    {
        content.InstallEffect(Effect);
        state.Init(pet, owner: null);
        // The effect starts 6 m from its goal, the point 1 m above the pet at (5, 2, 5). A first
        // frame covering a sixth therefore moves it 1 m, to X 10.
        state.ShowPickFx(new Vector3(11, 2, 5));
        content.Stage.StepUntil(() => Flying.Count > 0);
    }

    static List<Transform> Flying => EffectContent.Playing(Effect);

    public void Dispose() => content.Dispose();

    [Fact]
    public void Effect_flies_to_a_point_above_the_moving_pet_and_ends_there()
    {
        var effect = Assert.Single(Flying);
        Fly();
        Assert.Equal(0, Vector3.Distance(new Vector3(10, 2, 5), effect.Position), 0.01f);

        // The goal is now (10, 2, 11), again 6 m away, so the next frame moves the effect 1 m
        // along Z.
        pet.Pos = new Vector3(10, 1, 11);
        Fly();
        Assert.Equal(0, Vector3.Distance(new Vector3(10, 2, 6), effect.Position), 0.01f);

        // Each frame covers a sixth of the remaining 5 m, which leaves 0.32 m after 15 frames.
        Fly(frames: 15);
        Assert.Single(Flying);
        // One more frame would leave about 0.27 m, which is close enough for the effect to end.
        Fly();
        Assert.Empty(Flying);
    }

    [Fact]
    public void Long_frame_does_not_carry_the_effect_past_the_pet()
    {
        // At a sixth for 1/60 s, a quarter of a second amounts to 2.5 times the distance. The step
        // must be limited to the goal, or the effect would fly beyond the pet and go on.
        Fly(seconds: 0.25);

        Assert.Empty(Flying);
    }

    [Fact]
    public void Destroyed_state_stops_its_effects()
    {
        state.OnDestroy();

        Assert.Empty(Flying);
    }

    void Fly(int frames = 1, double seconds = 1 / 60.0)
    {
        for (var i = 0; i < frames; i++)
        {
            // The clock goes first, so that DoInState works with the length of this frame.
            content.Stage.Step(seconds);
            state.DoInState();
        }
    }
}
