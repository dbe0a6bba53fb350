namespace Vorn.Engine;

public enum AudioRolloff { Logarithmic, Linear }

/// <summary>Plays one clip at a time. Mixing is 2D: the object's position has no effect.</summary>
public sealed class AudioSource : Component
{
    /// <summary>Assigning another clip, or null, stops the source.</summary>
    public AudioClip? Clip
    {
        get;
        set
        {
            if (value != field) Stop();
            field = value;
        }
    }

    /// <summary>Linear gain from 0 to 1. It can change while the source plays.</summary>
    public float Volume
    {
        get;
        set
        {
            field = value > 0 ? Math.Min(value, 1) : 0; // also maps NaN to 0
            App.Audio.ApplySettings(this);
        }
    } = 1;

    public bool Loop
    {
        get;
        set
        {
            field = value;
            App.Audio.ApplySettings(this);
        }
    }

    /// <summary>The playback speed as a factor, which also shifts the pitch. Must be positive.</summary>
    internal float Pitch
    {
        get;
        set
        {
            field = value;
            App.Audio.ApplySettings(this);
        }
    } = 1;

    public bool IsPlaying => App.Audio.PositionOf(this) != null;

    /// <summary>The play position in seconds; 0 when not playing.</summary>
    public float Time => App.Audio.PositionOf(this) ?? 0;

    // Stored only; the mixer ignores these three.
    public bool PlayOnAwake { get; set; } = true;
    public float ReverbZoneMix { get; set; } = 1;
    public AudioRolloff Rolloff { get; set; }

    /// <summary>Plays the clip from its start. Does nothing without a clip, or while the source is disabled.</summary>
    public void Play() => PlayFrom(0);

    public void Stop() => App.Audio.Stop(this);

    /// <summary>Like <see cref="Play"/>, from a position in seconds. Does nothing past the clip's end.</summary>
    internal void PlayFrom(float time)
    {
        if (Running && Clip.Exists() && time < Clip.Length) App.Audio.Play(this, Clip, time);
    }

    protected internal override void OnDisabled() => Stop();
}

/// <summary>Marks the object that hears the scene. Stored only, since mixing is 2D.</summary>
public sealed class AudioListener : Component;
