/*
 * Turns samples into the bytes of a WAV file, and such bytes into a SoundFile. Reading has two
 * stages: Read checks the header and locates the chunks at once, and the function it returns
 * converts the samples when AudioClip runs it. That function works on slices of the file array,
 * not on copies, so the array must stay unchanged until decoding ends. Writing nests from the
 * inside out: Format builds a chunk's body, Chunk puts an id and a size before it, and Riff wraps
 * the result.
 */
using System.Runtime.InteropServices;
using static System.Buffers.Binary.BinaryPrimitives;

namespace Vorn.Engine;

/// <summary>WAV files: integer PCM of 8 to 32 bits, 32-bit float, and mono <see cref="Adpcm"/>.</summary>
public static class WavFormat
{
    const int IntegerTag = 1, AdpcmTag = 2, FloatTag = 3, ExtensibleTag = 0xFFFE;
    /// <summary>
    /// Byte counts, except for the last, which is an offset into the format chunk: 16 basic bytes,
    /// then 8 bytes of extension fields, then the sub-format.
    /// </summary>
    const int FileHeader = 12, ChunkHeader = 8, BasicFormat = 16, SubFormatOffset = 24;

    /// <summary>Writes interleaved 16-bit samples unchanged.</summary>
    public static byte[] Write(ReadOnlySpan<short> samples, int channels, int frequency) =>
        WriteRaw(MemoryMarshal.AsBytes(samples), channels, frequency);

    /// <summary>The same, for samples that are given as little-endian bytes.</summary>
    public static byte[] WriteRaw(ReadOnlySpan<byte> samples, int channels, int frequency)
    {
        var frameBytes = channels * sizeof(short);
        // 16-bit stereo at 48,000 Hz has frames of 4 bytes and so 192,000 bytes per second.
        var format = Format(IntegerTag, channels, frequency, frequency * frameBytes, frameBytes, bits: 16, extension: []);
        return Riff([.. Chunk("fmt "u8, format), .. Chunk("data"u8, samples)]);
    }

    /// <summary>Writes mono samples as ADPCM, in a quarter of their size.</summary>
    public static byte[] WriteCompressed(ReadOnlySpan<short> samples, int frequency)
    {
        var blockSamples = Adpcm.SamplesIn(Adpcm.BlockBytes);
        // Coefficients come in pairs, hence the halved count before them.
        short[] extension = [(short)blockSamples, (short)(Adpcm.Coefficients.Length / 2), .. Adpcm.Coefficients];
        var bytesPerSecond = frequency * Adpcm.BlockBytes / blockSamples;
        var format = Format(AdpcmTag, channels: 1, frequency, bytesPerSecond, Adpcm.BlockBytes, bits: 4, extension);
        // The last block is padded, so a seamless loop depends on the exact length in the "fact" chunk.
        var length = BitConverter.GetBytes(samples.Length);
        return Riff([.. Chunk("fmt "u8, format), .. Chunk("fact"u8, length), .. Chunk("data"u8, Adpcm.Encode(samples))]);
    }

    internal static SoundFile Read(byte[] file)
    {
        // The length test comes first, because slicing a shorter array at 8 could throw.
        var isWav = file.Length >= FileHeader && file.AsSpan().StartsWith("RIFF"u8) && file.AsSpan(8).StartsWith("WAVE"u8);
        if (!isWav) throw new InvalidDataException("it is neither a WAV nor an Ogg file; convert it to one of them");
        var format = FindChunk(file, "fmt "u8).Span;
        if (format.Length < BasicFormat) throw new InvalidDataException("its format chunk is missing");
        int tag = ReadUInt16LittleEndian(format), channels = ReadUInt16LittleEndian(format[2..]);
        int frequency = ReadInt32LittleEndian(format[4..]), blockBytes = ReadUInt16LittleEndian(format[12..]);
        int bits = ReadUInt16LittleEndian(format[14..]);
        // The extensible tag only says that the real one follows, in the first two bytes of the
        // sub-format.
        if (tag == ExtensibleTag && format.Length >= SubFormatOffset + 2) tag = ReadUInt16LittleEndian(format[SubFormatOffset..]);

        var data = FindChunk(file, "data"u8);
        // An ADPCM file that fails these conditions falls through to the encoding check below,
        // which refuses it.
        if (tag == AdpcmTag && channels == 1 && blockBytes > Adpcm.HeaderBytes)
        {
            var stored = (long)(data.Length / blockBytes) * Adpcm.SamplesIn(blockBytes);
            var fact = FindChunk(file, "fact"u8).Span;
            // The "fact" count cuts off the last block's padding, but can't claim more samples
            // than the whole blocks hold. The cast to int is reached only after AudioClip has
            // refused counts above its maximum.
            var count = fact.Length < sizeof(uint) ? stored : Math.Min(stored, ReadUInt32LittleEndian(fact));
            return new SoundFile(channels, frequency, count, () => Adpcm.Decode(data.Span, blockBytes, (int)count));
        }
        // The "or" joins the two patterns, so the channel test covers both and keeps the division
        // below from dividing by zero.
        var isSupported = channels > 0 && (tag, bits) is (IntegerTag, 8 or 16 or 24 or 32) or (FloatTag, 32);
        if (!isSupported)
        {
            throw new InvalidDataException(
                $"its encoding (format {tag}, {bits} bits) is not supported; convert it to 16-bit PCM");
        }
        var size = bits / 8;
        // Rounds down to whole frames: 10 bytes of 16-bit stereo give 5 samples but a length of 2.
        return new SoundFile(channels, frequency, data.Length / size / channels, () => Convert(data.Span, size, tag == FloatTag));
    }

    static short[] Convert(ReadOnlySpan<byte> data, int size, bool isFloat)
    {
        var samples = new short[data.Length / size];
        for (var i = 0; i < samples.Length; i++)
        {
            var sample = data.Slice(i * size, size);
            // 8-bit samples are unsigned around 128, so 0 becomes -32768 and 255 becomes 32512.
            // Wider integers keep just their two highest bytes, which come last in little-endian
            // order.
            samples[i] = isFloat ? Pcm.FromFloat(ReadSingleLittleEndian(sample))
                : size == 1 ? (short)((sample[0] - 128) << 8)
                : ReadInt16LittleEndian(sample[^2..]);
        }
        return samples;
    }

    /// <summary>Empty if the chunk is missing. Streaming recorders leave its size too large, so that is clamped.</summary>
    static ReadOnlyMemory<byte> FindChunk(byte[] file, ReadOnlySpan<byte> id)
    {
        for (var offset = FileHeader; offset + ChunkHeader <= file.Length;)
        {
            var start = offset + ChunkHeader;
            // The minimum is taken as a long, so even the largest unsigned size is cut to the rest
            // of the file before the cast.
            var size = (int)Math.Min(ReadUInt32LittleEndian(file.AsSpan(offset + id.Length)), file.Length - start);
            if (file.AsSpan(offset).StartsWith(id)) return file.AsMemory(start, size);
            // Chunks start at even offsets, so an odd size is followed by a padding byte: 5 bytes
            // from 20 put the next chunk at 26.
            offset = start + size + (size & 1);
        }
        return default;
    }

    static byte[] Format(int tag, int channels, int frequency, int bytesPerSecond, int blockBytes, int bits, short[] extension)
    {
        using var chunk = new MemoryStream();
        using var writer = new BinaryWriter(chunk);
        writer.Write((short)tag);
        writer.Write((short)channels);
        writer.Write(frequency);
        writer.Write(bytesPerSecond);
        writer.Write((short)blockBytes);
        writer.Write((short)bits);
        // Plain PCM omits this field, which leaves its chunk at exactly 16 bytes.
        if (extension.Length > 0) writer.Write((short)(extension.Length * sizeof(short)));
        foreach (var value in extension) writer.Write(value);
        return chunk.ToArray();
    }

    /// <summary>
    /// A WAV file is itself one chunk, whose size counts "WAVE" and all inner chunks but not its
    /// own 8-byte header.
    /// </summary>
    static byte[] Riff(ReadOnlySpan<byte> chunks) => Chunk("RIFF"u8, [.. "WAVE"u8, .. chunks]);

    static byte[] Chunk(ReadOnlySpan<byte> id, ReadOnlySpan<byte> data) =>
        [.. id, .. BitConverter.GetBytes(data.Length), .. data];
}
