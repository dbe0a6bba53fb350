using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// Selects the high or low target frame rate. After a long run of slow frames it steps down automatically: first to the
/// low rate, then one display level at a time. The next run starts with the saved settings again.
/// </summary>
public sealed class FPSManager
{
    const int LOW_FPS_LAST_FRAME_MAX = 600;
    const string GAME_FPS = "GAME_FPS";

    /// <summary>The number of consecutive slow frames.</summary>
    int lowFpsLastFrame;

    [ForScripts]
    public static FPSManager Instance => Shared.Of<FPSManager>();

    [ForScripts]
    public bool IsHighFPS { get; private set; } = true;

    /// <summary>Frames per second, smoothed over about 20 frames.</summary>
    [ForScripts]
    public float CurFPS { get; private set; } = 60;

    /// <summary>The target frame rate.</summary>
    [ForScripts]
    public int DefaultFPS { get; private set; } = 60;

    /// <summary>Below this rate a frame counts as slow.</summary>
    public int LowFPS { get; private set; } = 54;

    /// <summary>Applies the saved preference. The constants table, which defines the rates, must be loaded.</summary>
    public void Init() =>
        SetFPS(App.Current.Preferences.GetInt(GAME_FPS, ConstTable.DefaultFrameRateMode) == 1, needSave: false);

    [ForScripts]
    public void SetFPS(bool toHighFPS, bool needSave)
    {
        IsHighFPS = toHighFPS;
        DefaultFPS = toHighFPS ? ConstTable.DefaultHighFrameRate : ConstTable.DefaultLowFrameRate;
        LowFPS = toHighFPS ? ConstTable.DefaultHighFrameRateLowFPS : ConstTable.DefaultLowFrameRateLowFPS;
        App.Current.TargetFrameRate = DefaultFPS;
        CurFPS = DefaultFPS;
        lowFpsLastFrame = 0;
        if (needSave) App.Current.Preferences.SetInt(GAME_FPS, toHighFPS ? 1 : 0);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        var seconds = App.Current.Clock.UnscaledDelta;
        // A zero delta would give an infinite rate, which would stay in the average forever.
        if (seconds <= 0) return;
        CurFPS = (0.95f * CurFPS) + (0.05f / seconds);
        if (CurFPS >= LowFPS)
        {
            lowFpsLastFrame = 0;
            return;
        }
        if (++lowFpsLastFrame < LOW_FPS_LAST_FRAME_MAX) return;
        lowFpsLastFrame = 0;
        if (DefaultFPS == ConstTable.DefaultHighFrameRate) SetFPS(toHighFPS: false, needSave: false);
        else GameSetting.ReduceDisplayLevel();
    }

    public void Destroy() => Shared.Forget<FPSManager>();
}
