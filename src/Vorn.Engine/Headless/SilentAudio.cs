namespace Vorn.Engine.Headless;

/// <summary>The output without a sound device: nothing is mixed, but play positions advance with the clock.</summary>
public sealed class SilentAudio : IAudioOutput
{
    public void Update(AudioMixer mixer, float seconds) => mixer.Skip((int)MathF.Round(seconds * AudioMixer.SampleRate));

    public void Dispose() { }
}
