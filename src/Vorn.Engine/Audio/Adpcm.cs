using static System.Buffers.Binary.BinaryPrimitives;

namespace Vorn.Engine;

/// <summary>
/// Mono ADPCM as in WAV format 2. A block starts with its predictor's index, the step size and its first two samples in reverse
/// order. Each further sample is four bits, high nibble first: its distance from the prediction, in steps.
/// </summary>
static class Adpcm
{
    public const int HeaderBytes = 7, BlockBytes = 256;

    const int MinStep = 16, MaxStep = short.MaxValue;

    /// <summary>For each of the standard predictors, the weights of the last two samples in 256ths.</summary>
    public static ReadOnlySpan<short> Coefficients => [256, 0, 512, -256, 0, 0, 192, 64, 240, 0, 460, -208, 392, -232];

    /// <summary>How a nibble scales the step size, in 256ths.</summary>
    static ReadOnlySpan<short> Adaptation => [230, 230, 230, 230, 307, 409, 512, 614, 768, 614, 512, 409, 307, 230, 230, 230];

    public static int SamplesIn(int blockBytes) => 2 + ((blockBytes - HeaderBytes) * 2);

    public static short[] Decode(ReadOnlySpan<byte> data, int blockBytes, int count)
    {
        var blockSamples = SamplesIn(blockBytes);
        var samples = new short[count];
        for (var start = 0; start < count; start += blockSamples, data = data[blockBytes..])
        {
            DecodeBlock(data, samples.AsSpan(start, Math.Min(blockSamples, count - start)));
        }
        return samples;
    }

    public static byte[] Encode(ReadOnlySpan<short> samples)
    {
        var blockSamples = SamplesIn(BlockBytes);
        var blocks = (samples.Length + blockSamples - 1) / blockSamples;
        var padded = new short[blocks * blockSamples];
        samples.CopyTo(padded);
        padded.AsSpan(samples.Length).Fill(samples.IsEmpty ? default : samples[^1]);
        var data = new byte[blocks * BlockBytes];
        for (var i = 0; i < blocks; i++)
        {
            EncodeBest(padded.AsSpan(i * blockSamples, blockSamples), data.AsSpan(i * BlockBytes, BlockBytes));
        }
        return data;
    }

    static void DecodeBlock(ReadOnlySpan<byte> block, Span<short> samples)
    {
        if (block[0] >= Coefficients.Length / 2) throw new InvalidDataException("it uses an unknown ADPCM predictor");
        var state = new State(block);
        samples[0] = ReadInt16LittleEndian(block[5..]);
        if (samples.Length > 1) samples[1] = ReadInt16LittleEndian(block[3..]);
        for (var i = 2; i < samples.Length; i++)
        {
            var pair = block[HeaderBytes - 1 + (i / 2)];
            samples[i] = state.Decode(i % 2 == 0 ? (sbyte)pair >> 4 : (sbyte)(pair << 4) >> 4);
        }
    }

    /// <summary>Encodes the block with each predictor and keeps the result with the smallest error.</summary>
    static void EncodeBest(ReadOnlySpan<short> samples, Span<byte> block)
    {
        // Predictors that suit tones come first, so that the other trials are abandoned early.
        ReadOnlySpan<byte> predictors = [5, 1, 6, 4, 0, 3, 2];
        Span<byte> trial = stackalloc byte[BlockBytes];
        var smallest = long.MaxValue;
        var curvature = Math.Abs(samples[2] - (2 * samples[1]) + samples[0]);
        foreach (var predictor in predictors)
        {
            trial.Clear();
            trial[0] = predictor;
            WriteInt16LittleEndian(trial[1..], (short)Math.Clamp(curvature / 2, MinStep, MaxStep));
            WriteInt16LittleEndian(trial[3..], samples[1]);
            WriteInt16LittleEndian(trial[5..], samples[0]);
            var error = EncodeNibbles(samples, trial, smallest);
            if (error >= smallest) continue;
            smallest = error;
            trial.CopyTo(block);
        }
    }

    /// <summary>Returns the squared error; stops once it reaches the limit.</summary>
    static long EncodeNibbles(ReadOnlySpan<short> samples, Span<byte> block, long limit)
    {
        var state = new State(block);
        var error = 0L;
        for (var i = 2; i < samples.Length && error < limit; i++)
        {
            var steps = state.StepsTo(samples[i]);
            long miss = state.Decode(steps) - samples[i];
            error += miss * miss;
            block[HeaderBytes - 1 + (i / 2)] |= (byte)(i % 2 == 0 ? steps << 4 : steps & 15);
        }
        return error;
    }

    struct State(ReadOnlySpan<byte> header)
    {
        readonly int lastWeight = Coefficients[header[0] * 2], olderWeight = Coefficients[(header[0] * 2) + 1];
        int step = ReadInt16LittleEndian(header[1..]);
        int last = ReadInt16LittleEndian(header[3..]), older = ReadInt16LittleEndian(header[5..]);

        readonly int Prediction => ((last * lastWeight) + (older * olderWeight)) >> 8;

        public readonly int StepsTo(short sample) => Math.Clamp((int)MathF.Round((float)(sample - Prediction) / step), -8, 7);

        public short Decode(int steps)
        {
            var sample = Math.Clamp(Prediction + (steps * step), short.MinValue, short.MaxValue);
            older = last;
            last = sample;
            step = Math.Clamp((step * Adaptation[steps & 15]) >> 8, MinStep, MaxStep);
            return (short)last;
        }
    }
}
