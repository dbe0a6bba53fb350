using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// One requested sound: it loads its clip, waits for its delay and plays on its channel. When it ends it is pooled with its clip
/// and its id, so a caller that stops it later keeps a <see cref="SoundLease"/>.
/// </summary>
public sealed class AudioInstance
{
    /// <summary>Seconds after the request at which a sound that doesn't loop is cut off.</summary>
    const float MaxOneShotTime = 10;

    const float Loading = 0, Failed = -1;

    readonly AssetLeases clip;
    AudioClip? orgAC;
    float delayTime, passTime;
    bool isLooping, isEnable, endsWhenReplaced;
    int request;

    internal AudioInstance(string audioName)
    {
        id = ++Shared.Of<Ids>().Last;
        AudioName = audioName;
        clip = new AssetLeases(failed: () => LastTime = Failed);
        clip.Request<AudioClip>(AudioClipLab.Instance, PathManager.AudioPath(audioName), OnClipLoaded);
    }

    public int id { get; }

    public string AudioName { get; }

    public AudioSourceInstance? AudioSourceIns { get; private set; }

    /// <summary>The clip's length in seconds; 0 while it loads, -1 if loading failed.</summary>
    public float LastTime { get; private set; }

    /// <summary>Clearing this stops the sound in the next update.</summary>
    public bool IsInUsed { get; set; } // sic

    /// <summary>The volume that the channel gets when playback starts.</summary>
    internal float soundValue { get; set; }

    /// <summary>Freezes the sound's timer, but not its playback.</summary>
    internal bool isPause { get; set; }

    /// <summary>Distinguishes one use of the instance from the next.</summary>
    internal int UseCount { get; private set; }

    /// <summary>For a loop that no owner will stop: it is pooled once another sound has taken its channel.</summary>
    internal void EndWhenReplaced() => endsWhenReplaced = true;

    /// <summary>Silences the sound immediately; it is recycled in the next update.</summary>
    public void StopPlay()
    {
        IsInUsed = false;
        isEnable = false;
        AudioSourceIns?.Stop(id, request);
    }

    internal void Activate(AudioSourceInstance aoSource, float delay, float volume, bool loop)
    {
        AudioSourceIns = aoSource;
        request = aoSource.AddRequest();
        delayTime = delay;
        soundValue = volume;
        isLooping = loop;

        passTime = 0;
        isPause = false;
        isEnable = false;
        endsWhenReplaced = false;
        IsInUsed = true;
        UseCount++;
    }

    /// <summary>Returns the progress; 1 or more means that the sound has ended.</summary>
    internal float Update(float deltaTime)
    {
        if (!IsInUsed || LastTime == Failed) return 1;
        if (endsWhenReplaced && isEnable && AudioSourceIns?.UsingInstanceId != id) return 1;
        if (!isPause) passTime += deltaTime;
        if (!isLooping && passTime > MaxOneShotTime) return 1;
        if (LastTime == Loading || passTime < delayTime) return 0;

        var end = LastTime + delayTime;
        // A one-shot that would be over by now is skipped; a loop starts however late it is.
        if (!isEnable && (isLooping || passTime <= end))
        {
            isEnable = true;
            AudioSourceIns?.Play(orgAC, soundValue, id, isLooping, request);
            return 0;
        }
        return isLooping ? 0 : passTime / end;
    }

    internal void Destroy()
    {
        orgAC = null;
        clip.Release();
    }

    void OnClipLoaded(AudioClip loaded)
    {
        orgAC = loaded;
        LastTime = loaded.Length;
    }

    sealed class Ids
    {
        public int Last;
    }
}
