using System.Numerics;

namespace Vorn.Core;

/// <summary>The sound track of a motion. A sound that is still playing when the motion ends plays to its end.</summary>
public sealed class BaseSoundEffect
{
    readonly List<RunningSoundEffect> runningSoundEffectArray = [];
    float passTime;

    public BaseSoundEffect(List<BindAudioVO>? sounds)
    {
        foreach (var sound in sounds ?? [])
        {
            if (sound is { lastTime: 0, soundName.Length: > 0 }) CustomDebug.LogWarning($"音效：{sound.soundName}  长度为0");
            else runningSoundEffectArray.Add(new RunningSoundEffect(sound));
        }
    }

    public void Start()
    {
        passTime = 0;
        End();
    }

    /// <param name="skillIDs">The skill effects that the hit ranges released in this step.</param>
    public void OnProcess(float deltaTime, List<int>? skillIDs)
    {
        passTime += deltaTime;
        foreach (var entry in runningSoundEffectArray) entry.Update(passTime, skillIDs);
    }

    public void End()
    {
        foreach (var entry in runningSoundEffectArray) entry.Release();
    }

    public void Destroy() => runningSoundEffectArray.Clear();

    sealed class RunningSoundEffect(BindAudioVO sound)
    {
        bool isPlaying;
        SoundLease audioInstance;

        public void Update(float passTime, List<int>? skillIDs)
        {
            if (!isPlaying && TrackTrigger.IsDue(sound.belongSkillID, sound.castTime, skillIDs, passTime)) Fire();
            if (passTime <= sound.castTime + sound.lastTime) return;
            audioInstance.Stop();
            audioInstance = default;
        }

        /// <summary>Forgets the sound without stopping it, and lets the entry fire again.</summary>
        public void Release()
        {
            isPlaying = false;
            audioInstance = default;
        }

        void Fire()
        {
            isPlaying = true;
            if (string.IsNullOrEmpty(sound.soundName)) return;
            // The zero position makes the sound non-positional.
            audioInstance = new SoundLease(
                AudioManager.Instance.PlaySound(sound.soundName, sound.delayTime, Vector3.Zero, isLooping: false));
        }
    }
}
