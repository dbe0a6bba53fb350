/*
 * Turns elapsed seconds into whole mixer blocks and collects them in Samples, which ToWav converts
 * to a WAV file.
 */
namespace Vorn.Engine.Headless;

/// <summary>Renders the mix into memory as the clock advances.</summary>
public sealed class RecordingAudio : IAudioOutput
{
    readonly float[] block = new float[AudioMixer.BlockLength];
    /// <summary>
    /// Frames still owed. A whole block may overshoot and leave this negative, which the next
    /// Update then offsets, so rounding doesn't accumulate.
    /// </summary>
    double dueFrames;

    /// <summary>Interleaved stereo at <see cref="AudioMixer.SampleRate"/>.</summary>
    public List<float> Samples { get; } = [];

    public void Update(AudioMixer mixer, float seconds)
    {
        for (dueFrames += seconds * AudioMixer.SampleRate; dueFrames > 0; dueFrames -= AudioMixer.BlockFrames)
        {
            mixer.Render(block);
            Samples.AddRange(block);
        }
    }

    public byte[] ToWav() => WavFormat.Write([.. Samples.Select(Pcm.FromFloat)], AudioMixer.Channels, AudioMixer.SampleRate);

    public void Dispose() { }
}
