/*
 * Gathers the emitter settings of one layer and builds the final value from them. Read is called
 * once per setting and swaps the settings for a changed copy, so the defaults shared by an
 * effect's layers stay as they were. Validate and Build belong after the last Read, since they
 * relate values that can be set in any order.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Reads the settings that all layers share: when particles are born, how they move, and how they change.</summary>
sealed class EmitterSyntax(EmitterSettings settings, Palette palette)
{
    /// <summary>Seconds; more than a day.</summary>
    const float Forever = 1e5f;

    /// <summary>
    /// Kept apart until Build, as "fade" and "shift" can come in either order and have different
    /// key times.
    /// </summary>
    Gradient alphaOverLife = new(), tintOverLife = new();

    /// <summary>Applies one setting; returns false if the keyword is unknown.</summary>
    public bool Read(string keyword, WordReader words)
    {
        if (keyword == "fade") alphaOverLife = words.AlphaKeys();
        else if (keyword == "shift") tintOverLife = words.EvenColorKeys(palette);
        else if ((ReadTiming(keyword, words) ?? ReadParticle(keyword, words)) is { } changed) settings = changed;
        else return false;
        return true;
    }

    public void Validate(Statement at)
    {
        if (settings.Life.Min <= 0) throw at.Error("The life must be greater than zero.");
        // The end is excluded: with a duration of 2, a burst at 1.9 passes and one at 2 fails.
        if (settings.Bursts.Any(burst => burst.Time < 0 || burst.Time >= settings.Duration))
        {
            throw at.Error($"A burst lies outside the {settings.Duration} s in which the layer emits.");
        }
        // Estimates the particles alive at once from the rate: 50 per second living up to 3 s make
        // 150. Bursts are not counted.
        if (settings.Rate * settings.Life.Max > settings.MaxParticles)
        {
            throw at.Error($"The layer would have more than {settings.MaxParticles} particles.");
        }
    }

    public EmitterSettings Build()
    {
        // Uses the key times of both gradients, so neither loses a key: 0, 0.5, 1 and 0, 1 merge
        // into 0, 0.5, 1.
        var times = alphaOverLife.Keys.Concat(tintOverLife.Keys).Select(static key => key.Time).Distinct().Order();
        var keys = times.Select(time =>
            new ColorKey(time, Color.FromVector(alphaOverLife.Evaluate(time) * tintOverLife.Evaluate(time))));
        return settings with
        {
            ColorOverLife = new Gradient { Keys = [.. keys] },
            Bursts = settings is { Rate: 0, Bursts: [] } ? [new Burst(0, 1)] : settings.Bursts,
        };
    }

    /// <summary>
    /// "COUNT [TIME ...]": "5" is one burst of 5 at time 0, and "5 0.2 0.4" is 5 at each time.
    /// Validate checks the times, because the duration may be set later.
    /// </summary>
    static Burst[] ReadBursts(WordReader words)
    {
        var count = words.Integer(min: 1);
        List<Burst> bursts = [new Burst(words.NumberOr(0), count)];
        while (!words.AtEnd) bursts.Add(new Burst(words.Number(), count));
        return [.. bursts];
    }

    /// <summary>
    /// A cone may omit its radius, which is then 0; a circle may not. Negative box sizes lose their
    /// sign.
    /// </summary>
    static EmitterShape ReadShape(WordReader words) => words.Choice<ShapeKind>() switch
    {
        ShapeKind.Cone => new() { Kind = ShapeKind.Cone, Angle = words.Number(), Radius = words.AtEnd ? 0 : words.Range() },
        ShapeKind.Box => new() { Kind = ShapeKind.Box, Size = Vector3.Abs(words.Vector3()) },
        ShapeKind.Circle => new() { Kind = ShapeKind.Circle, Radius = words.Range() },
        _ => new(),
    };

    /// <summary>
    /// "delay" adds, so a layer's 0.2 and an override's 0.5 give 0.7. "for" and "forever" also
    /// switch off a loop inherited from the effect.
    /// </summary>
    EmitterSettings? ReadTiming(string keyword, WordReader words) => keyword switch
    {
        "delay" => settings with { Delay = settings.Delay + words.Number() },
        "burst" => settings with { Bursts = ReadBursts(words) },
        "rate" => settings with { Rate = words.Positive() },
        "for" => settings with { Duration = words.Positive(), Loop = false },
        "every" => settings with { Duration = words.Positive(), Loop = true },
        "forever" => settings with { Life = Forever, Loop = false },
        "prewarm" => settings with { Prewarm = true },
        "life" => settings with { Life = words.Range() },
        _ => null,
    };

    EmitterSettings? ReadParticle(string keyword, WordReader words) => keyword switch
    {
        "from" => settings with { Shape = ReadShape(words) },
        "world" => settings with { Space = SimulationSpace.World },
        "speed" => settings with { Speed = words.Range() },
        "velocity" => settings with { Velocity = words.Vector3() },
        "gravity" => settings with { Gravity = words.Number() },
        "drag" => settings with { Drag = words.Positive() },
        "orbit" => settings with { Orbit = words.Number() },
        "angle" => settings with { Rotation = words.Range() },
        "spin" => settings with { Spin = words.Range() },
        "size" => settings with { Size = words.Range() },
        "grow" => settings with { SizeOverLife = words.Curve() },
        "color" => settings with { StartColor = words.EvenColorKeys(palette) },
        _ => null,
    };
}
