using NVorbis;

namespace Vorn.Engine;

/// <summary>Reads Ogg Vorbis files through NVorbis.</summary>
static class OggFormat
{
    const int ChunkSamples = 4096;

    public static bool Matches(ReadOnlySpan<byte> file) => file.StartsWith("OggS"u8);

    public static SoundFile Read(byte[] file) => WithReader(file, reader =>
        new SoundFile(reader.Channels, reader.SampleRate, reader.TotalSamples, () => WithReader(file, Decode)));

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
