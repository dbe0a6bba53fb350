/*
 * Plays particle effects in the gallery's effect sheet and judges them by pixels read back from
 * the screen. Open stops the clock, so an effect moves on only when a test calls Simulate on its
 * emitters. Capture steps one frame to draw the current state, and comparing it with a capture
 * taken while the effect is inactive isolates what the effect painted.
 */
using System.Numerics;
using Vorn.Engine;
using Vorn.Gallery;
using Vorn.Gallery.Sheets;

namespace Vorn.Window.Tests;

[Collection(nameof(GalleryWindow))]
public sealed class EffectTests
{
    [Fact]
    public void Every_effect_paints_and_ends_in_time_unless_it_loops()
    {
        using var gallery = Open();
        foreach (var name in EffectSheet.AllNames())
        {
            var effect = ((EffectSheet)gallery.Sheet).Play(name);
            var emitters = effect.GetAll<ParticleEmitter>();
            // Emitters may start late, so time counts from the earliest: delays of 0.3 and 0.5 are
            // simulated to 0.42 s, just after the first begins.
            var castTime = emitters.Min(static emitter => emitter.Settings.Delay);
            emitters.ForEach(emitter => emitter.Simulate(castTime + 0.12f));
            var shown = Capture(gallery).Colors(Screenshot.Whole);
            effect.Active = false;
            // The same frame without the effect; each pixel that differs was painted by it.
            var painted = shown.Zip(Capture(gallery).Colors(Screenshot.Whole)).Count(static pair => pair.First != pair.Second);
            Assert.True(painted > 25, $"{name} painted {painted} pixels.");

            // Motions and table rows give an effect 1.5 s.
            if (emitters.Exists(static emitter => emitter.Settings.Loop)) continue;
            // Continues from 0.12 s, so the emitters reach 1.5 s after the cast time, when no
            // particle may be left.
            emitters.ForEach(static emitter => emitter.Simulate(1.5f - 0.12f));
            Assert.True(emitters.TrueForAll(static emitter => emitter.Particles.IsEmpty), $"{name} would be cut off.");
        }
        Assert.Empty(gallery.Lines);
    }

    [Fact]
    public void An_interface_effect_is_clipped_to_its_area()
    {
        using var gallery = Open();
        var effect = ((EffectSheet)gallery.Sheet).Play("fx_finger_circle");
        effect.GetAll<ParticleEmitter>().ForEach(static emitter => emitter.Simulate(0.5f));
        // Two halves that meet at y = 640, both covered by the effect.
        var (upper, lower) = (new Rect(280, 640, 160, 80), new Rect(280, 560, 160, 80));
        var whole = Capture(gallery);

        var material = effect.GetAll<Renderer>().Single().SharedMaterial!;
        // The area is given as left, bottom, right and top, here 280, 640, 440, 720, and not as a
        // size.
        material.SetVector("_Area", new Vector4(upper.X, upper.Y, upper.Right, upper.Top));
        var clipped = Capture(gallery);
        effect.Active = false;
        var empty = Capture(gallery);

        Assert.Equal(whole.Colors(upper), clipped.Colors(upper));
        Assert.Equal(empty.Colors(lower), clipped.Colors(lower));
        // Without these two checks, an effect that painted nothing would pass the comparisons
        // above.
        Assert.NotEqual(empty.Colors(upper), whole.Colors(upper));
        Assert.NotEqual(empty.Colors(lower), whole.Colors(lower));
    }

    /// <summary>Stops the clock once the sprites' texture is uploaded, so that only the test changes what is shown.</summary>
    static GalleryWindow Open()
    {
        var gallery = new GalleryWindow("effects");
        ((EffectSheet)gallery.Sheet).Play("fx_portal");
        gallery.TakeScreenshot();
        gallery.App.Clock.Scale = 0;
        return gallery;
    }

    static Screenshot Capture(GalleryWindow gallery)
    {
        gallery.Step(1);
        return new Screenshot(gallery.App.RenderPipeline.ReadPixels(gallery.App.RenderPipeline.ScreenTarget));
    }
}
