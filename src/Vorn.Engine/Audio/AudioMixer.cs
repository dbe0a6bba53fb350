namespace Vorn.Engine;

/// <summary>
/// Mixes all playing sources into blocks of interleaved stereo. The main thread controls the voices and the output may render on
/// a thread of its own; one lock guards both, and is held for one block at most.
/// </summary>
public sealed class AudioMixer
{
    public const int SampleRate = 48_000, Channels = 2;

    /// <summary>5 ms.</summary>
    public const int BlockFrames = 240;

    public const int BlockLength = BlockFrames * Channels;

    readonly Lock voicesLock = new();
    readonly Limiter limiter = new();

    // Grows to the largest number of simultaneous sounds; voices are reused.
    readonly List<Voice> voices = [];

    internal AudioMixer() { }

    /// <summary>Fills <see cref="BlockLength"/> samples with the next block. Only the output calls this.</summary>
    public void Render(Span<float> block)
    {
        ArgumentOutOfRangeException.ThrowIfNotEqual(block.Length, BlockLength);
        block.Clear();
        lock (voicesLock)
        {
            foreach (var voice in voices) voice.MixInto(block);
        }
        limiter.Process(block);
    }

    /// <summary>Advances all play positions without mixing.</summary>
    public void Skip(int frames)
    {
        lock (voicesLock)
        {
            foreach (var voice in voices) voice.Skip(frames);
        }
    }

    internal void Play(AudioSource source, AudioClip clip, float time)
    {
        lock (voicesLock)
        {
            VoiceOf(source)?.Stop();
            var voice = voices.Find(static voice => voice.IsFree);
            if (voice == null) voices.Add(voice = new Voice());
            voice.Start(source, clip, time);
        }
    }

    internal void Stop(AudioSource source)
    {
        lock (voicesLock) VoiceOf(source)?.Stop();
    }

    internal void ApplySettings(AudioSource source)
    {
        lock (voicesLock) VoiceOf(source)?.CopySettings(source);
    }

    /// <summary>In seconds; null if the source is not playing.</summary>
    internal float? PositionOf(AudioSource source)
    {
        lock (voicesLock) return VoiceOf(source)?.Time;
    }

    Voice? VoiceOf(AudioSource source)
    {
        foreach (var voice in voices)
        {
            if (voice.Owner == source) return voice;
        }
        return null;
    }
}
