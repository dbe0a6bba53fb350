using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// One channel. Sounds start and stop some frames after they are requested, and not always in that order, so the channel numbers
/// its requests and ignores those that have been superseded.
/// </summary>
public sealed class AudioSourceInstance
{
    int newestRequest, startedRequest;

    internal AudioSourceInstance(AudioSource source)
    {
        audioSource = source;
        source.PlayOnAwake = false;
        source.ReverbZoneMix = 0;
        source.Rolloff = AudioRolloff.Linear;
    }

    public AudioSource audioSource { get; }

    /// <summary>True while an effect channel is reserved or playing. The music and speech channels are never reserved.</summary>
    public bool enable { get; private set; }

    public bool isLooping => audioSource.Loop;

    /// <summary>The sound that started last, even if it has stopped since.</summary>
    public int UsingInstanceId { get; private set; }

    public void PrepareToPlay() => enable = true;

    /// <summary>Returns the number that the sound passes to <see cref="Play"/> and <see cref="Stop"/>.</summary>
    internal int AddRequest() => ++newestRequest;

    internal void Play(AudioClip? clip, float volume, int id, bool loop, int request)
    {
        // Music that was slow to load must not replace music that was requested after it.
        if (request < startedRequest) return;
        // The clip comes first, so that the previous sound fades out from its own volume.
        audioSource.Clip = clip;
        audioSource.Volume = volume;
        audioSource.Loop = loop;
        audioSource.Play();
        UsingInstanceId = id;
        startedRequest = request;
    }

    internal void Stop(int id, int request)
    {
        // The reservation belongs to the newest request, whether or not its sound ever started.
        if (request == newestRequest) enable = false;
        if (id != UsingInstanceId) return;
        audioSource.Clip = null;
        audioSource.Loop = false;
    }
}
