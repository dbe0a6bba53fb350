namespace Vorn.Packing;

/// <summary>Reverberation: eight delay lines that feed back into each other, losing treble on every round.</summary>
/// <param name="Level">The reverberation's level relative to a sustained dry signal; 0 for none.</param>
/// <param name="Seconds">The time in which it decays by 60 dB.</param>
readonly record struct Room(float Level, float Seconds)
{
    /// <summary>The coefficient of each line's low-pass filter; 1 would keep all treble.</summary>
    const float Brightness = 0.72f;

    /// <summary>In samples, 26 to 91 ms. Primes, so that the echoes don't coincide.</summary>
    static ReadOnlySpan<int> Delays => [631, 797, 967, 1163, 1381, 1613, 1879, 2179];

    public void Apply(Span<float> signal)
    {
        if (Level == 0) return;
        var lines = new Line[Delays.Length];
        for (var k = 0; k < lines.Length; k++)
        {
            lines[k] = new Line(Delays[k], feedback: MathF.Pow(0.001f, Delays[k] / (Seconds * Signal.Rate)));
        }
        // The energy that builds up in the lines grows with the decay time; this cancels that.
        var typical = lines[lines.Length / 2].Feedback;
        var wet = Level * MathF.Sqrt((1 - (typical * typical)) / lines.Length);
        foreach (ref var sample in signal)
        {
            var (sum, output) = (0f, 0f);
            foreach (var line in lines)
            {
                // Alternating signs keep the first echoes from colouring the bass.
                output = line.Read() - output;
                sum += line.Filtered;
            }
            // A Householder reflection mixes the lines without changing their energy.
            var shared = sample - (2 * sum / lines.Length);
            foreach (var line in lines) line.Write(line.Filtered + shared);
            sample += output * wet;
        }
    }

    sealed class Line(int delay, float feedback)
    {
        readonly float[] buffer = new float[delay];
        int position;

        public float Feedback => feedback;

        /// <summary>The last output after its losses.</summary>
        public float Filtered { get; private set; }

        public float Read()
        {
            Filtered += ((buffer[position] * feedback) - Filtered) * Brightness;
            return buffer[position];
        }

        public void Write(float sample)
        {
            buffer[position] = sample;
            if (++position == buffer.Length) position = 0;
        }
    }
}
