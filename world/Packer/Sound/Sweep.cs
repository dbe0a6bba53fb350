namespace Vorn.Packing;

/// <summary>A tone or a band of noise that glides through evenly spaced pitches while it swells and decays.</summary>
/// <param name="pitches">In Hz.</param>
sealed class Sweep(float[] pitches, float seconds, bool isNoise)
{
    const int MaxHarmonics = 40;

    float attack = 0.002f, width = 1, brightness, flutterRate, flutterDepth;

    public void ReadOption(WordReader words)
    {
        switch (words.Word())
        {
            case "attack": attack = words.Number(0.001f, seconds * 0.9f); break;
            case "width" when isNoise: width = words.Number(0.02f, 2); break;
            case "bright" when !isNoise: brightness = words.Number(0, 0.98f); break;
            case "flutter":
                flutterRate = words.Number(0.1f, 200);
                flutterDepth = words.Number(0, 1);
                break;
            case var other: throw words.Error($"Unexpected '{other}'. 'at', 'for' and 'gain' come first, in this order.");
        }
    }

    public float[] Render(Random random)
    {
        var signal = new float[Signal.Samples(seconds)];
        var (first, second) = (default(BandPass), default(BandPass));
        var (phase, flutterPhase, flutterSpeed) = (0.0, 0.0, 1f);
        for (var i = 0; i < signal.Length; i++)
        {
            var time = (float)i / Signal.Rate;
            var pitch = PitchAt(time / seconds);
            phase += pitch / Signal.Rate;
            // Each cycle of the flutter has its own speed; a regular one sounds like a motor.
            flutterPhase += flutterRate * flutterSpeed / Signal.Rate;
            if (flutterPhase >= 1)
            {
                flutterPhase -= 1;
                flutterSpeed = 1 + (0.3f * random.Signed());
            }
            // Two filters in series: the skirts of a single one let too much hiss through.
            var sample = isNoise ? second.Next(first.Next(random.Signed(), pitch, width), pitch, width) : Tone(phase, pitch);
            var dip = Signal.Sine(flutterPhase / 2);
            signal[i] = sample * LevelAt(time) * (1 - (flutterDepth * dip * dip));
        }
        return signal;
    }

    float PitchAt(float progress)
    {
        var position = progress * (pitches.Length - 1);
        var index = (int)position;
        return pitches[index] * MathF.Pow(pitches[Math.Min(index + 1, pitches.Length - 1)] / pitches[index], position - index);
    }

    float LevelAt(float time)
    {
        if (time < attack) return Signal.Ease(time / attack);
        var remaining = (seconds - time) / (seconds - attack);
        return remaining * remaining * remaining;
    }

    /// <summary>Each harmonic has <see cref="brightness"/> times the level of the one below.</summary>
    float Tone(double phase, float pitch)
    {
        var (sum, level) = (0f, 1f);
        for (var k = 1; k <= MaxHarmonics && level > 0 && k * pitch <= Signal.HighestPitch; k++, level *= brightness)
        {
            sum += level * Signal.Sine(k * phase);
        }
        return sum;
    }
}
