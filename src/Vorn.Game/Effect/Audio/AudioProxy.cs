namespace Vorn.Core;

/// <summary>Updates the live sounds in request order, and pools those that have ended.</summary>
public sealed class AudioProxy
{
    readonly List<AudioInstance> audioInstanceList = [], toDeleteList = [];
    readonly List<AudioPool> audioPool = [];

    /// <summary>Freezes the timers of all live sounds. It mutes nothing, unlike the manager's method of this name.</summary>
    public void PauseAllSound() => audioInstanceList.ForEach(static instance => instance.isPause = true);

    public void ResumeAllSound() => audioInstanceList.ForEach(static instance => instance.isPause = false);

    /// <summary>Registers a pooled or new instance, which the caller must activate.</summary>
    internal AudioInstance Add(string audioName)
    {
        var instance = FindPool(audioName)?.Take() ?? new AudioInstance(audioName);
        audioInstanceList.Add(instance);
        return instance;
    }

    /// <summary>Changes the volume at which the channel's waiting sounds will start.</summary>
    internal void SetStartVolume(AudioSourceInstance channel, float volume)
    {
        foreach (var instance in audioInstanceList)
        {
            if (instance.AudioSourceIns == channel) instance.soundValue = volume;
        }
    }

    internal void Update(float deltaTime)
    {
        foreach (var instance in audioInstanceList)
        {
            if (instance.Update(deltaTime) >= 1) toDeleteList.Add(instance);
        }
        foreach (var instance in toDeleteList) StopAudioInstance(instance);
        toDeleteList.Clear();
    }

    internal void Destroy()
    {
        while (audioInstanceList.Count > 0) StopAudioInstance(audioInstanceList[^1]);
        foreach (var pool in audioPool) pool.Destroy();
        audioPool.Clear();
    }

    void StopAudioInstance(AudioInstance instance)
    {
        audioInstanceList.Remove(instance);
        instance.StopPlay();
        if (instance.LastTime <= 0)
        {
            instance.Destroy();
            return;
        }
        var pool = FindPool(instance.AudioName);
        if (pool == null) audioPool.Add(pool = new AudioPool(instance.AudioName));
        pool.Add(instance);
    }

    AudioPool? FindPool(string audioName)
    {
        foreach (var pool in audioPool)
        {
            if (pool.typeName == audioName) return pool;
        }
        return null;
    }
}
