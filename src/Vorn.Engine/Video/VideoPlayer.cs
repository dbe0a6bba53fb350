namespace Vorn.Engine;

/// <summary>The folder that a relative video path starts in.</summary>
public enum VideoLocation { Data, PersistentData }

public enum VideoEvent
{
    MetadataReady = 0,

    /// <summary>The first frame is shown and the position has begun to advance.</summary>
    Started = 2,

    /// <summary>The file is broken. The player has logged the reason and closed it.</summary>
    Failed = 5,
}

/// <summary>
/// Plays a video into a texture, which a <see cref="VideoDisplay"/> draws. The sound track sets the pace; frames that are decoded
/// too late are dropped.
/// </summary>
public sealed class VideoPlayer : Component
{
    const float MillisecondsPerSecond = 1000, MinRate = 0.25f, MaxRate = 4;

    AudioSource speaker = null!;
    Task<IVideo>? opening;
    IVideo? video;
    string openPath = "";
    float position;
    bool wantsToPlay, hasStarted, isSeeking;

    /// <summary>Raised on the main thread.</summary>
    public event Action<VideoEvent>? Events;

    // Stored only: a file is opened and started by calls.
    public bool AutoOpen { get; set; } = true;
    public bool AutoStart { get; set; } = true;

    public bool Loop { get; set; }

    /// <summary>The playback speed; the pitch of the sound follows it.</summary>
    public float Rate
    {
        get => speaker.Pitch;
        set => speaker.Pitch = value > MinRate ? Math.Min(value, MaxRate) : MinRate;
    }

    public float Volume
    {
        get;
        set
        {
            field = value;
            ApplyVolume();
        }
    } = 1;

    public bool Muted
    {
        get;
        set
        {
            field = value;
            ApplyVolume();
        }
    }

    /// <summary>True from the first accepted <see cref="Open"/> on, even after <see cref="Close"/>.</summary>
    public bool HasControl { get; private set; }

    public float PositionMs => position * MillisecondsPerSecond;

    /// <summary>0 until the metadata is ready.</summary>
    public float DurationMs => (video?.Info.Duration ?? 0) * MillisecondsPerSecond;

    /// <summary>The current frame; null while no video is open.</summary>
    public Texture2D? Texture { get; private set; }

    /// <summary>Closes the current video and starts opening another in the background.</summary>
    /// <returns>False if the file is missing, or this machine can't decode videos.</returns>
    public bool Open(string path, VideoLocation location, bool autoPlay)
    {
        Close();
        var (files, decoder) = (App.Files, App.VideoDecoder);
        var folder = location == VideoLocation.Data ? $"{files.DataPath}!" : files.PersistentPath;
        var file = openPath = files.Exists(path) ? path : $"{folder}/{path}";
        if (!decoder.IsAvailable) App.Log.WarningOnce("Videos are skipped, because ffmpeg is not installed.");
        if (!decoder.IsAvailable || !files.Exists(file)) return false;
        opening = App.RunInBackground(() => decoder.Open(files, file));
        HasControl = true;
        wantsToPlay = autoPlay;
        return true;
    }

    public void Play() => wantsToPlay = true;

    public void Pause()
    {
        wantsToPlay = false;
        speaker.Stop();
    }

    /// <summary>Pauses; the next <see cref="Play"/> raises <see cref="VideoEvent.Started"/> again.</summary>
    public void Stop()
    {
        Pause();
        hasStarted = false;
    }

    public void Seek(float milliseconds)
    {
        if (video == null) return;
        position = milliseconds > 0 ? Math.Min(milliseconds / MillisecondsPerSecond, video.Info.Duration) : 0;
        speaker.Stop();
        video.Seek(position);
        isSeeking = true;
    }

    public void Close()
    {
        Stop();
        opening?.ContinueWith(DisposeResult, TaskScheduler.Default);
        video?.Dispose();
        Texture?.Destroy();
        opening = null;
        video = null;
        Texture = null;
        speaker.Clip = null;
        position = 0;
    }

    protected internal override void OnAttached() => speaker = Object.Add<AudioSource>();

    protected internal override void OnUpdate()
    {
        try
        {
            if (opening is { IsCompleted: true } opened) Begin(opened);
            if (video != null) Advance(video);
        }
        catch (Exception e) when (e is InvalidDataException or IOException)
        {
            App.Log.Error($"Video '{openPath}' is broken: {e.Message}");
            Close();
            Events?.Invoke(VideoEvent.Failed);
        }
    }

    protected internal override void OnPause(bool paused)
    {
        // A sound device plays on while the window is minimised, and would take the video to its end.
        if (paused) speaker.Stop();
    }

    protected internal override void OnDestroyed() => Close();

    static void DisposeResult(Task<IVideo> abandoned)
    {
        if (abandoned.IsCompletedSuccessfully) abandoned.Result.Dispose();
    }

    void ApplyVolume() => speaker.Volume = Muted ? 0 : Volume;

    void Begin(Task<IVideo> opened)
    {
        opening = null;
        video = opened.GetAwaiter().GetResult();
        Texture = new Texture2D(video.Info.Width, video.Info.Height) { Name = "Video" };
        speaker.Clip = video.Info.Sound;
        Seek(0);
        Events?.Invoke(VideoEvent.MetadataReady);
    }

    void Advance(IVideo playing)
    {
        var duration = playing.Info.Duration;
        if (wantsToPlay && !isSeeking) position = Math.Min(NextPosition(), duration);
        if (playing.CopyFrame(position, Texture!.Pixels))
        {
            Texture.MarkChanged();
            isSeeking = false;
        }
        // Time stands still until the frame at a new position has been decoded.
        if (!wantsToPlay || isSeeking) return;
        if (!speaker.IsPlaying) speaker.PlayFrom(position);
        if (Loop && position >= duration) Seek(0);
        if (hasStarted) return;
        hasStarted = true;
        Events?.Invoke(VideoEvent.Started);
    }

    float NextPosition() =>
        speaker.IsPlaying ? Math.Max(speaker.Time, position) : position + (App.Clock.UnscaledDelta * Rate);
}
