using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>Plays one voice message at a time, on an audio source of its own, and keeps the clip for playing it again.</summary>
public sealed class SoundHelp : Component
{
    AudioSource soundSource = null!;

    /// <summary>The voice that was requested last; null if it failed to load.</summary>
    string? mName;

    float mVolume = 1;

    /// <summary>True if the source holds the clip of <see cref="mName"/>.</summary>
    bool isLoaded;

    [ForScripts]
    public static SoundHelp Instance => SharedComponent<SoundHelp>.Current ??=
        App.Current.World.Create("SoundSource", MainUpdate.Instance.Transform).Add<SoundHelp>();

    /// <summary>Deletes the voices of the previous run.</summary>
    public void Init() => SoundMsgManager.Instance.Init();

    public void Destroy()
    {
        Object.Destroy();
        SharedComponent<SoundHelp>.Current = null;
        SoundMsgManager.Instance.Destroy();
    }

    /// <summary>Sets the volume of voices, from the next playback on.</summary>
    [ForScripts]
    public void ChangeBGMVolume(float percent) => mVolume = percent;

    /// <summary>Plays a voice from its start, once its file has loaded.</summary>
    [ForScripts]
    public void PlaySound(string? fileName)
    {
        if (SoundMsgManager.CheckedPath(fileName) is not { } path) return;
        if (fileName != mName)
        {
            mName = fileName;
            isLoaded = false;
            Start(Load(fileName!, path));
        }
        else if (isLoaded) Play();
    }

    [ForScripts]
    public void StopSound() => soundSource.Stop();

    /// <summary>Always true; scripts time a voice by its duration.</summary>
    [ForScripts]
    public bool isPlaying() => true;

    protected override void OnAttached() => soundSource = Object.Add<AudioSource>();

    IEnumerator<Wait?> Load(string name, string path)
    {
        using var request = App.Web.Get($"file:///{path}");
        yield return request;
        // A late clip would be kept, and replayed, under the name that was requested since.
        if (name != mName) yield break;
        if ((request.Error == "" ? TakeClip(request.Bytes) : request.Error) is { } error)
        {
            CustomDebug.LogError($"Error:{error}({name})");
            mName = null;
            yield break;
        }
        isLoaded = true;
        Play();
    }

    /// <returns>The error, or null on success.</returns>
    string? TakeClip(byte[] file)
    {
        try
        {
            soundSource.Clip = AudioClip.Load(App, file, "yuyin");
            soundSource.PlayOnAwake = false;
            soundSource.ReverbZoneMix = 0;
            soundSource.Rolloff = AudioRolloff.Linear;
            return null;
        }
        catch (InvalidDataException e)
        {
            return e.Message;
        }
    }

    void Play()
    {
        soundSource.Volume = mVolume;
        soundSource.Loop = false;
        soundSource.Play();
    }
}
