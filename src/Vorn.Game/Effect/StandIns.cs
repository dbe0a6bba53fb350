using System.Numerics;

// Stubs for the effect, audio and video classes that the core and session code call. Not implemented yet: nothing plays.
namespace Vorn.Core;

public sealed class AudioManager
{
    public static AudioManager Instance => Shared.Of<AudioManager>();

    public void Init() { }

    public AudioInstance? PlaySound(string name, float delayTime, Vector3 pos, bool isLooping) => null;

    public void StopSound(AudioInstance? sound) { }

    public void SetForbidStopSound(bool forbid) { }

    public void ChangeBGMVolume(float percent) { }

    public void ChangeAFXVolume(float percent) { }

    public void PlayBGSound(string audioName) { }

    /// <returns>Always -1, meaning not played.</returns>
    public int PlayUISound(string audioName, float delayTime, bool isLooping) => -1;

    /// <inheritdoc cref="PlayUISound"/>
    public int PlaySpeechSound(string audioName) => -1;

    public void StopUISound(int id) { }

    public void PauseAllSound() { }

    public void ResumeAllSound() { }

    public void Destroy() => Shared.Forget<AudioManager>();
}

public sealed class AudioInstance;

public sealed class SoundHelp
{
    public static SoundHelp Instance => Shared.Of<SoundHelp>();

    public void Init() { }

    public void Destroy() => Shared.Forget<SoundHelp>();
}

public sealed class VideoManager
{
    /// <summary>Null until a panel creates an instance.</summary>
    public static VideoManager? Instance => null;

    public void PlayVideo(string name) { }

    public void SetFinishCallBack(Action callBack) { }

    public bool IsAlive() => false;
}
