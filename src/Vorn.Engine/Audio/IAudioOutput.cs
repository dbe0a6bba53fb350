namespace Vorn.Engine;

/// <summary>Takes the mixer's blocks, and so sets the pace at which sounds play.</summary>
public interface IAudioOutput : IDisposable
{
    /// <summary>Called once a frame on the main thread. A device ignores the time, because it has its own clock.</summary>
    /// <param name="seconds">The frame's unscaled duration.</param>
    void Update(AudioMixer mixer, float seconds);
}
