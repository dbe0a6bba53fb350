namespace Vorn.Core;

/// <summary>
/// One use of a pooled sound. A sound that has played to its end goes to the next requester of its name, so a holder that keeps
/// only the instance could cut off that requester's sound.
/// </summary>
readonly struct SoundLease(AudioInstance? sound)
{
    readonly int use = sound?.UseCount ?? 0;

    public void Stop()
    {
        if (sound?.UseCount == use) AudioManager.Instance.StopSound(sound);
    }
}
