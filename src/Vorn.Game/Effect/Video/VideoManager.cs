using System.Numerics;
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Plays a video over a panel while the game's sound is muted. Every way in which a video can end, including failure to open it,
/// leads through <see cref="StopVideo"/>, which restores the sound and runs the finish action.
/// </summary>
[ForScripts]
public sealed class VideoManager : Component
{
    const string VideoGoName = "VideoMgr", UIGoName = "VideoPlayerDisplay";
    const string Rule = "------------------------------------";
    const int CutTimeConstant = 93402, DefaultCutTime = 100;

    VideoPlayer? mediaPlayer;
    VideoDisplay? displayUI;
    string inputUrl = "";

    /// <summary>In milliseconds; 0 while no video is open.</summary>
    float clipLength;

    /// <summary>A video is stopped this many milliseconds before its end.</summary>
    int videoCutTime = DefaultCutTime;

    int videoSwitchTime;
    Action? videoSwitchAction;
    Action? BeforePlayEvent, PlayFinishEvent;

    VideoManager() { }

    /// <summary>Null until <see cref="CreateInstance"/>.</summary>
    public static VideoManager? Instance => SharedComponent<VideoManager>.Current;

    /// <summary>The panel that the video is drawn on.</summary>
    public SceneObject? VideoRoot { get; set; }

    public RectNode TransRect => Transform.MakeRect();

    bool HasControl => mediaPlayer is { HasControl: true };

    /// <summary>Creates the manager on first use, and moves its display to this panel.</summary>
    public static VideoManager? CreateInstance(SceneObject? uiPanel)
    {
        if (!uiPanel.Exists())
        {
            CustomDebug.LogError("初始化视频播放组件失败, uiPanel is null !");
            return null;
        }
        var manager = SharedComponent<VideoManager>.Current ??= Create();
        manager.VideoRoot = uiPanel;
        manager.InitConfig();
        return manager;
    }

    /// <summary>Replaces the display and the subscription of an earlier call.</summary>
    public void InitConfig()
    {
        if (mediaPlayer == null)
        {
            LogError("The video player is not set up, so it can't be configured.");
            return;
        }
        mediaPlayer.AutoOpen = false;
        mediaPlayer.AutoStart = false;
        mediaPlayer.Loop = false;
        mediaPlayer.Events -= OnMediaPlayerEvent;
        mediaPlayer.Events += OnMediaPlayerEvent;
        if (displayUI.Exists()) displayUI.Object.Destroy();
        displayUI = VideoRoot.Exists() ? CreateDisplay(VideoRoot) : null;
    }

    /// <summary>Resumes a paused video, whatever the name; otherwise opens the named one.</summary>
    public void PlayVideo(string? name)
    {
        if (mediaPlayer == null) CreateInstance(VideoRoot);
        if (mediaPlayer == null)
        {
            Fail("Play Video faild !!! mediaPlay is null"); // sic
            return;
        }
        AudioManager.Instance.PauseAllSound();
        var resumes = HasControl && Object.Active;
        SetActive(true);
        if (resumes) mediaPlayer.Play();
        else if (!TryOpen(name)) Fail($"The video player is not set up: there is no video '{name}'.");
    }

    public void PauseVideo()
    {
        if (!HasControl)
        {
            LogInfo("PauseVideo failed,video not init ");
            return;
        }
        AudioManager.Instance.PauseAllSound();
        mediaPlayer!.Pause();
    }

    public void StopVideo()
    {
        clipLength = 0;
        videoSwitchAction = null;
        ClosePlayer();
        SetActive(false);
        AudioManager.Instance.ResumeAllSound();
        RunOnce(ref PlayFinishEvent);
    }

    /// <summary>Always plays at once and without a switch action: only the name is used.</summary>
    public void OpenVideoFromFile(string? name, bool autoPlay, int switchTime, Action? switchAction) => TryOpen(name);

    /// <inheritdoc cref="OpenVideoFromFile"/>
    public void OpenVideoFromStreamingAssets(string? name, bool autoPlay, int switchTime, Action? switchAction) => TryOpen(name);

    public void SetLooping(bool loop) => mediaPlayer?.Loop = loop;

    public void SetPlayRate(float rate) => mediaPlayer?.Rate = rate;

    public bool IsAlive() => mediaPlayer != null && Object.ActiveInHierarchy;

    public float GetCurrentTimeMs() => mediaPlayer?.PositionMs ?? 0;

    public float GetDurationMs() => mediaPlayer?.DurationMs ?? 0;

    public void SetCurrentTimeMs(float time) => mediaPlayer?.Seek(time);

    public void SetVolume(float volume) => mediaPlayer?.Volume = volume;

    public float GetVolume() => mediaPlayer?.Volume ?? 0;

    public void SetMute(bool mute) => mediaPlayer?.Muted = mute;

    /// <summary>The action runs once, when the video ends or is stopped.</summary>
    public void SetFinishCallBack(Action? callBack)
    {
        if (callBack == null) LogInfo("[Video] SetFinishCallBack callback is null.");
        PlayFinishEvent = callBack;
    }

    /// <summary>The action runs once, when the video's metadata is ready.</summary>
    public void SetReadyToPlayAction(Action? action) => BeforePlayEvent = action;

    protected override void OnCreated()
    {
        Object.KeepAcrossScenes();
        videoCutTime = ConstText.Int(CutTimeConstant) ?? DefaultCutTime;
    }

    protected override void OnUpdate()
    {
        var position = GetCurrentTimeMs();
        // The position stops at the duration, so with a cut time of 0 it would never be greater.
        if (clipLength > 0 && (position > clipLength - videoCutTime || position >= clipLength))
        {
            LogInfo("call 视频正常播放结束");
            StopVideo();
        }
        else if (videoSwitchTime > 0 && position > videoSwitchTime) RunOnce(ref videoSwitchAction);
    }

    protected override void OnDestroyed() => mediaPlayer = null;

    static VideoManager Create()
    {
        var owner = App.Current.World.Create(VideoGoName);
        var manager = new VideoManager();
        owner.Add(manager);
        manager.mediaPlayer = owner.Add<VideoPlayer>();
        owner.Transform.SetParent(UIRoot.Instance.RootTransform);
        owner.Layer = Layers.UI;
        return manager;
    }

    /// <summary>Clears the action first, so that it can set its successor.</summary>
    static void RunOnce(ref Action? action)
    {
        var due = action;
        action = null;
        due?.Invoke();
    }

    static void LogInfo(string text) => CustomDebug.Log2File(text, LogLevel.Info);

    static void LogError(string text) => CustomDebug.Log2File(text, LogLevel.Error);

    VideoDisplay CreateDisplay(SceneObject panel)
    {
        var owner = App.World.Create(UIGoName, panel.Transform);
        owner.Layer = panel.Layer;
        owner.Transform.SiblingIndex = 1;
        var rect = owner.Transform.MakeRect();
        rect.AnchorMin = Vector2.Zero;
        rect.AnchorMax = Vector2.One;
        rect.SizeDelta = Vector2.Zero;

        var display = owner.Add<VideoDisplay>();
        display.Player = mediaPlayer;
        return display;
    }

    /// <summary>Returns false if no local source has the video. A failure to open it stops the video instead.</summary>
    bool TryOpen(string? name)
    {
        if (string.IsNullOrEmpty(name))
        {
            LogError("获取视频文件路径失败，不能传入空字符串！！！");
            return false;
        }
        var path = PathManager.GetVideoPath(name, withExtName: false);
        inputUrl = Md5.ChangeFileNameToMd5(path, AES.NewVersionKey, ResExtType.Video, withExtName: true);
        foreach (var source in LoadResPolicy.GetCurrentPolicyOrders())
        {
            if (source == EFileSources.Web || !LoadResPolicy.IsResExist(source, inputUrl)) continue;
            var isInstalled = source == EFileSources.DataPath;
            if (isInstalled) inputUrl = Md5.ChangeFileNameToMd5(path, AES.PackageVersionKey, ResExtType.Video, withExtName: true);
            var url = isInstalled ? PathManager.GetDataDownPath(inputUrl) : $"file://{PathManager.PersistentDataPath}{inputUrl}";
            var location = isInstalled ? VideoLocation.Data : VideoLocation.PersistentData;
            OpenVideo(url, location, autoPlay: true, switchTime: 0, switchAction: null);
            return true;
        }
        return false;
    }

    /// <param name="switchTime">The position in milliseconds after which the switch action runs; 0 for never.</param>
    void OpenVideo(string path, VideoLocation location, bool autoPlay, int switchTime, Action? switchAction)
    {
        SetActive(true);
        LogInfo($"call play video, path:{path} ");
        videoSwitchTime = switchTime;
        videoSwitchAction = switchAction;
        bool isAccepted;
        try
        {
            isAccepted = mediaPlayer?.Open(path, location, autoPlay) ?? false;
        }
        catch (Exception e)
        {
            Fail($"Open Video:{path} ,Error:{e.Message}");
            return;
        }
        if (!isAccepted) FailToOpen();
    }

    void OnMediaPlayerEvent(VideoEvent kind)
    {
        switch (kind)
        {
            case VideoEvent.MetadataReady:
                RunOnce(ref BeforePlayEvent);
                clipLength = GetDurationMs();
                LogInfo($"{Rule}视频准备完成，时长:{clipLength}");
                break;
            case VideoEvent.Started:
                clipLength = GetDurationMs();
                LogInfo($"{Rule}视频开始播放，时长:{clipLength}");
                break;
            case VideoEvent.Failed:
                FailToOpen();
                break;
        }
    }

    void FailToOpen() => Fail("OpenVideoFromFile failed ,call stopVideo");

    void Fail(string reason)
    {
        LogError(reason);
        StopVideo();
    }

    void ClosePlayer()
    {
        try
        {
            mediaPlayer?.Close();
            LogInfo(Rule + (mediaPlayer == null ? "There is no video player to close" : "Playback ended, video player closed"));
        }
        catch (Exception e)
        {
            LogError($"{Rule}Closing the video player failed: {e.Message}");
        }
    }

    void SetActive(bool active)
    {
        Object.Active = active;
        if (displayUI.Exists()) displayUI.Object.Active = active;
    }
}
