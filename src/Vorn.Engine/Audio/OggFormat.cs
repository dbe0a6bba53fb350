using NVorbis;

namespace Vorn.Engine;

/// <summary>Reads Ogg Vorbis files through NVorbis.</summary>
static class OggFormat
{
    const int ChunkSamples = 4096;

    // The page header ends with the number of segments and a byte for each; then the first packet follows.
    const int SegmentCountOffset = 26;

    public static bool Matches(ReadOnlySpan<byte> file) => file.StartsWith("OggS"u8);

    public static SoundFile Read(byte[] file)
    {
        if (FindOtherCodec(file) is { } codec)
        {
            throw new InvalidDataException($"it contains {codec} sound, which is not supported; convert it to Ogg Vorbis or WAV");
        }
        return WithReader(file, reader =>
            new SoundFile(reader.Channels, reader.SampleRate, reader.TotalSamples, () => WithReader(file, Decode)));
    }

    /// <summary>Ogg is only a container. Returns null for Vorbis, and for anything unknown.</summary>
    static string? FindOtherCodec(ReadOnlySpan<byte> file)
    {
        if (file.Length <= SegmentCountOffset) return null;
        var packet = file[Math.Min(SegmentCountOffset + 1 + file[SegmentCountOffset], file.Length)..];
        return packet.StartsWith("OpusHead"u8) ? "Opus"
            : packet.StartsWith("\u007FFLAC"u8) ? "FLAC"
            : packet.StartsWith("Speex"u8) ? "Speex"
            : null;
    }

    static short[] Decode(VorbisReader reader)
    {
        var samples = new short[reader.TotalSamples * reader.Channels];
        var chunk = new float[ChunkSamples];
        for (var done = 0; done < samples.Length;)
        {
            var count = reader.ReadSamples(chunk, 0, Math.Min(chunk.Length, samples.Length - done));
            if (count == 0) break;
            foreach (var sample in chunk.AsSpan(0, count)) samples[done++] = Pcm.FromFloat(sample);
        }
        return samples;
    }

    static T WithReader<T>(byte[] file, Func<VorbisReader, T> read)
    {
        try
        {
            using var reader = new VorbisReader(new MemoryStream(file));
            return read(reader);
        }
        // NVorbis has no exception type of its own for broken data.
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            throw new InvalidDataException("its Vorbis stream can't be decoded", e);
        }
    }
}
