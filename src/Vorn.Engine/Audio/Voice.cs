namespace Vorn.Engine;

/// <summary>
/// One playback of a clip. Its gain never jumps, since a jump is heard as a click; so a stopped voice outlives its source for
/// the length of a fade. Guarded by the mixer's lock.
/// </summary>
sealed class Voice
{
    /// <summary>In output frames. Short enough to keep the attack of a percussive sound.</summary>
    const float EdgeFade = AudioMixer.SampleRate * 0.002f;

    /// <summary>The largest change of gain per output frame: full scale in 15 ms.</summary>
    const float GainSlope = 1 / (AudioMixer.SampleRate * 0.015f);

    AudioClip? clip;
    double position, step;
    float gain, volume, fadeIn;
    bool loop;

    /// <summary>Null once the voice has been stopped or has ended.</summary>
    public AudioSource? Owner { get; private set; }

    public bool IsFree => clip == null;

    /// <summary>The play position in seconds.</summary>
    public float Time => clip == null ? 0 : (float)(position / clip.Frequency);

    public void Start(AudioSource owner, AudioClip started, float time)
    {
        Owner = owner;
        clip = started;
        position = Math.Min((double)time * started.Frequency, started.Samples - 1);
        fadeIn = 0;
        CopySettings(owner);
    }

    public void CopySettings(AudioSource owner)
    {
        volume = owner.Volume;
        loop = owner.Loop;
        step = (double)clip!.Frequency * owner.Pitch / AudioMixer.SampleRate;
        if (fadeIn == 0) gain = volume;
    }

    public void Stop()
    {
        Owner = null;
        volume = 0;
        if (fadeIn == 0) Free();
    }

    /// <summary>Adds the next frames to an interleaved stereo block. Waits while the clip is being decoded.</summary>
    public void MixInto(Span<float> block)
    {
        if (clip is not { Data: { IsEmpty: false } data, Samples: var length, Channels: var channels }) return;
        for (var i = 0; i < block.Length && clip != null; i += AudioMixer.Channels)
        {
            gain += Math.Clamp(volume - gain, -GainSlope, GainSlope);
            fadeIn = Math.Min(fadeIn + (1 / EdgeFade), 1);
            var fadeOut = loop ? 1 : Math.Min((float)((length - position) / step) / EdgeFade, 1);
            var scale = gain * fadeIn * fadeOut / Pcm.FullScale;
            var left = Interpolate(data, length, channels, 0);
            block[i] += left * scale;
            block[i + 1] += (channels == 1 ? left : Interpolate(data, length, channels, 1)) * scale;
            Advance(step, length);
        }
        if (Owner == null && gain == 0) Free();
    }

    /// <summary>Moves the play position without mixing.</summary>
    public void Skip(int frames)
    {
        if (Owner == null) Free();
        else Advance(step * frames, clip!.Samples);
    }

    void Advance(double samples, int length)
    {
        position += samples;
        if (position < length) return;
        if (loop) position %= length;
        else Free();
    }

    void Free()
    {
        Owner = null;
        clip = null;
    }

    /// <summary>Catmull-Rom: linear interpolation would dull clips with a low sample rate and add audible images.</summary>
    float Interpolate(ReadOnlySpan<short> data, int length, int channels, int channel)
    {
        var index = (int)position;
        var t = (float)(position - index);
        float a = data[(Wrap(index - 1, length) * channels) + channel], b = data[(index * channels) + channel];
        float c = data[(Wrap(index + 1, length) * channels) + channel], d = data[(Wrap(index + 2, length) * channels) + channel];
        return b + (0.5f * t * (c - a + (t * ((2 * a) - (5 * b) + (4 * c) - d + (t * ((3 * (b - c)) + d - a))))));
    }

    int Wrap(int index, int length) =>
        (uint)index < (uint)length ? index : loop ? (index + length) % length : Math.Clamp(index, 0, length - 1);
}
