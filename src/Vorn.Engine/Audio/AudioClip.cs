namespace Vorn.Engine;

/// <summary>The header of a sound file, and a function that decodes its interleaved 16-bit samples on any thread.</summary>
/// <param name="Samples">Per channel.</param>
readonly record struct SoundFile(int Channels, int Frequency, long Samples, Func<short[]> Decode);

/// <summary>A mono or stereo sound, held in memory as 16-bit samples.</summary>
public sealed class AudioClip : Asset
{
    const int MinFrequency = 1000, MaxFrequency = 192_000;

    /// <summary>About 25 minutes at 44.1 kHz. Keeps a forged header from exhausting the memory.</summary>
    const int MaxSamples = 1 << 26;

    readonly Task<short[]> pcm;

    /// <param name="samples">Interleaved. The clip keeps the array.</param>
    public AudioClip(short[] samples, int channels, int frequency)
        : this(new SoundFile(channels, frequency, samples.Length / Math.Max(channels, 1), () => samples), Now) { }

    AudioClip(SoundFile file, Func<Func<short[]>, Task<short[]>> run)
    {
        if (file.Channels is not (1 or 2)) throw new InvalidDataException($"it has {file.Channels} channels, not 1 or 2");
        if (file.Frequency is < MinFrequency or > MaxFrequency) throw new InvalidDataException("its sample rate is invalid");
        if (file.Samples is < 1 or > MaxSamples) throw new InvalidDataException("it is empty or too long");
        Channels = file.Channels;
        Frequency = file.Frequency;
        Samples = (int)file.Samples;
        pcm = run(file.Decode);
    }

    public int Channels { get; }

    /// <summary>The sample rate in Hz.</summary>
    public int Frequency { get; }

    /// <summary>The number of samples per channel.</summary>
    public int Samples { get; }

    /// <summary>In seconds.</summary>
    public float Length => (float)Samples / Frequency;

    /// <summary>The interleaved samples; empty while they are being decoded. Thread-safe.</summary>
    public ReadOnlySpan<short> Data => pcm.IsCompletedSuccessfully ? pcm.Result : [];

    /// <summary>Reads the header of a WAV or Ogg Vorbis file immediately, and decodes the samples on a worker thread.</summary>
    /// <exception cref="InvalidDataException">The header is broken, or the encoding is not supported.</exception>
    public static AudioClip Load(App app, byte[] file, string name)
    {
        var sound = OggFormat.Matches(file) ? OggFormat.Read(file) : WavFormat.Read(file);
        var log = app.Log;
        return new AudioClip(sound with { Decode = DecodeOrSilence }, app.RunInBackground) { Name = name };

        short[] DecodeOrSilence()
        {
            try
            {
                return sound.Decode();
            }
            catch (InvalidDataException e)
            {
                log.Error($"Sound '{name}' is broken: {e.Message}.");
                return new short[sound.Samples * sound.Channels];
            }
        }
    }

    static Task<short[]> Now(Func<short[]> decode) => Task.FromResult(decode());
}

/// <summary>Converts between 16-bit samples and the range -1 to 1.</summary>
public static class Pcm
{
    public const float FullScale = 32768;

    public static short FromFloat(float sample) => (short)Math.Clamp(MathF.Round(sample * FullScale), -FullScale, FullScale - 1);
}
