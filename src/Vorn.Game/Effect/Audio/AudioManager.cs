using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Plays all sounds except voice messages, on nine channels: one for music, seven for effects and one for spoken lines. A sound
/// is requested by name and starts in a later update, once its clip has loaded. See docs/sound.md.
/// </summary>
public sealed class AudioManager : Component
{
    const int maxCount = 8;

    /// <summary>Distances from the camera in metres: full volume up to the first, silence from the second.</summary>
    const float closestDis = 10, maxDis = 30;

    const float NonPositionalSquared = 1e-10f;
    const int NotPlayed = -1;
    const string LoginMusic = "audio_bgm_login";

    readonly AudioProxy audioProxy = new();

    /// <summary>The sounds that scripts can stop by id.</summary>
    readonly Dictionary<int, AudioInstance> audioInstanceBuffDic = new(maxCount);

    /// <summary>The music channel, then the effect channels. Empty after <see cref="Destroy"/>.</summary>
    AudioSourceInstance[] audioSourceArray = [];

    AudioSourceInstance? speechAudioSource;
    float bgmVolume, sfxVolume, oldBgmVolume, oldSfxVolume;
    bool isPausing, forbidStopSound;
    string? bgName;
    AudioInstance? music;

    public static AudioManager Instance => SharedComponent<AudioManager>.Current ??=
        App.Current.World.Create("AudioSource", MainUpdate.Instance.Transform).Add<AudioManager>();

    AudioSourceInstance? MusicChannel => audioSourceArray is [var music, ..] ? music : null;

    ReadOnlySpan<AudioSourceInstance> EffectChannels => audioSourceArray is [] ? [] : audioSourceArray.AsSpan(1);

    /// <summary>Has nothing to do: <see cref="Instance"/> has created the channels.</summary>
    public void Init() { }

    /// <summary>Plays an effect. Returns null if it would be silent or all effect channels are taken.</summary>
    /// <param name="pos">The zero vector makes the sound non-positional.</param>
    public AudioInstance? PlaySound(string name, float delayTime, Vector3 pos, bool isLooping)
    {
        var volume = GetSoundValuePercent(pos) * sfxVolume;
        if (volume == 0) return null;
        volume = Capped(volume, name);
        foreach (var channel in EffectChannels)
        {
            if (channel.enable) continue;
            channel.PrepareToPlay();
            return DoPlayAudio(name, channel, delayTime, volume, isLooping);
        }
        return null;
    }

    /// <param name="id">A row of the UI sound table.</param>
    public AudioInstance? PlaySoundID(int id) =>
        UIIDTable.GetAudioNameByID(id) is { Length: > 0 } name ? PlaySound(name, 0, Vector3.Zero, isLooping: false) : null;

    /// <returns>An id for <see cref="StopUISound"/>; -1 if the sound is not played.</returns>
    public int PlayUISound(string name, float delayTime, bool isLooping) =>
        AddToBufferDic(PlaySound(name, delayTime, Vector3.Zero, isLooping));

    /// <summary>Plays a spoken line, which replaces the previous one when it starts.</summary>
    /// <inheritdoc cref="PlayUISound"/>
    public int PlaySpeechSound(string name) => AddToBufferDic(PlaySpeechSoundInstance(name));

    public void StopUISound(int id)
    {
        if (audioInstanceBuffDic.Remove(id, out var instance)) instance.StopPlay();
    }

    /// <summary>
    /// Loops music, which replaces the previous music when it starts. Returns null for login music that is still playing, which
    /// is not restarted.
    /// </summary>
    public AudioInstance? PlayBGSound(string name)
    {
        if (name == LoginMusic && IsMusicOn(name)) return null;
        bgName = name;
        return music = DoPlayAudio(name, MusicChannel, 0, Capped(bgmVolume, name), isLooping: true);
    }

    /// <summary>True for the music that was requested last, even if it has been stopped.</summary>
    public bool isBGPlaying(string name) => name == bgName;

    /// <summary>True for the music that was requested last, until it is stopped.</summary>
    internal bool IsMusicOn(string name) => isBGPlaying(name) && music is { IsInUsed: true };

    /// <summary>The table's maximum volume is not applied to music that was already requested.</summary>
    public void ChangeBGMVolume(float percent)
    {
        bgmVolume = percent;
        if (MusicChannel is not { } channel) return;
        channel.audioSource.Volume = percent;
        // Otherwise music that is loading during a pause would start silent and stay so.
        audioProxy.SetStartVolume(channel, percent);
    }

    /// <summary>Effects that are playing get exactly this volume, whatever their distance and maximum volume.</summary>
    public void ChangeAFXVolume(float percent)
    {
        sfxVolume = percent;
        foreach (var channel in EffectChannels)
        {
            if (channel.enable) channel.audioSource.Volume = percent;
        }
    }

    /// <summary>Mutes music and effects, which keep running.</summary>
    public void PauseAllSound()
    {
        if (isPausing) return;
        oldBgmVolume = bgmVolume;
        oldSfxVolume = sfxVolume;
        isPausing = true;
        ChangeBGMVolume(0);
        ChangeAFXVolume(0);
    }

    /// <summary>Restores the volumes from before the pause, overwriting any change made since.</summary>
    public void ResumeAllSound()
    {
        if (!isPausing) return;
        ChangeBGMVolume(oldBgmVolume);
        ChangeAFXVolume(oldSfxVolume);
        isPausing = false;
    }

    /// <summary>Stops the sound in the next update.</summary>
    public void StopSound(AudioInstance? sound)
    {
        if (forbidStopSound) sound?.EndWhenReplaced();
        else sound?.IsInUsed = false;
    }

    /// <summary>While set, <see cref="StopSound"/> is ignored.</summary>
    public void SetForbidStopSound(bool state) => forbidStopSound = state;

    public void Destroy()
    {
        forbidStopSound = false;
        Object.Destroy();
        audioProxy.Destroy();
        audioSourceArray = [];
        speechAudioSource = null;
        audioInstanceBuffDic.Clear();
        SharedComponent<AudioManager>.Current = null;
    }

    protected override void OnAttached()
    {
        Object.Add<AudioListener>();
        audioSourceArray = [.. Enumerable.Range(0, maxCount).Select(_ => AddChannel())];
        speechAudioSource = AddChannel();
    }

    protected override void OnUpdate() => audioProxy.Update(App.Clock.Delta);

    static float GetSoundValuePercent(Vector3 pos)
    {
        if (pos.LengthSquared() < NonPositionalSquared) return 1;
        var camera = CamManager.Instance.MainCam;
        if (!camera.Exists()) return 0;
        var distance = Vector3.Distance(pos, camera.Transform.Position);
        return Math.Clamp((maxDis - distance) / (maxDis - closestDis), 0, 1);
    }

    static float Capped(float volume, string name) => Math.Min(volume, UIIDTable.GetAudioVolumeByName(name));

    AudioSourceInstance AddChannel() => new(Object.Add<AudioSource>());

    AudioInstance? PlaySpeechSoundInstance(string name) =>
        sfxVolume == 0 ? null : DoPlayAudio(name, speechAudioSource, 0, Capped(sfxVolume, name), isLooping: false);

    AudioInstance? DoPlayAudio(string name, AudioSourceInstance? channel, float delayTime, float volume, bool isLooping)
    {
        if (channel == null) return null;
        var instance = audioProxy.Add(name);
        instance.Activate(channel, delayTime, volume, isLooping);
        return instance;
    }

    int AddToBufferDic(AudioInstance? instance)
    {
        // A dictionary allows removal during enumeration.
        foreach (var (id, known) in audioInstanceBuffDic)
        {
            if (!known.IsInUsed) audioInstanceBuffDic.Remove(id);
        }
        if (instance == null) return NotPlayed;
        audioInstanceBuffDic[instance.id] = instance;
        return instance.id;
    }
}
