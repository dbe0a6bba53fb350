using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// Chooses between a high and a low frame rate. When frames stay too slow for long it steps down by itself: to the low
/// rate first, then one display level at a time.
/// </summary>
public sealed class FPSManager
{
    const int LOW_FPS_LAST_FRAME_MAX = 600;
    const string GAME_FPS = "GAME_FPS";

    /// <summary>Slow frames since the last one that was fast enough.</summary>
    int lowFpsLastFrame;

    [ForScripts]
    public static FPSManager Instance => Shared.Of<FPSManager>();

    [ForScripts]
    public bool IsHighFPS { get; private set; } = true;

    /// <summary>Frames a second, evened out over some 20 frames.</summary>
    [ForScripts]
    public float CurFPS { get; private set; } = 60;

    /// <summary>What the engine aims at.</summary>
    [ForScripts]
    public int DefaultFPS { get; private set; } = 60;

    /// <summary>Frames are slow below this rate.</summary>
    public int LowFPS { get; private set; } = 54;

    /// <summary>Takes up the player's choice. The constants table has to be loaded: the rates are in it.</summary>
    public void Init() =>
        SetFPS(App.Current.Preferences.GetInt(GAME_FPS, ConstTable.DefaultFrameRateMode) == 1, needSave: false);

    [ForScripts]
    public void SetFPS(bool toHighFPS, bool needSave)
    {
        IsHighFPS = toHighFPS;
        (DefaultFPS, LowFPS) = toHighFPS
            ? (ConstTable.DefaultHighFrameRate, ConstTable.DefaultHighFrameRateLowFPS)
            : (ConstTable.DefaultLowFrameRate, ConstTable.DefaultLowFrameRateLowFPS);
        App.Current.TargetFrameRate = DefaultFPS;
        CurFPS = DefaultFPS;
        lowFpsLastFrame = 0;
        if (needSave) App.Current.Preferences.SetInt(GAME_FPS, toHighFPS ? 1 : 0);
    }

    /// <summary>Once a frame.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        var seconds = App.Current.Clock.UnscaledDelta;
        // A frame that took no time has no rate, and one infinite rate would stay in the average for ever.
        if (seconds <= 0) return;
        CurFPS = (0.95f * CurFPS) + (0.05f / seconds);
        if (CurFPS >= LowFPS)
        {
            lowFpsLastFrame = 0;
            return;
        }
        if (++lowFpsLastFrame < LOW_FPS_LAST_FRAME_MAX) return;
        lowFpsLastFrame = 0;
        if (DefaultFPS == ConstTable.DefaultHighFrameRate) SetFPS(toHighFPS: false, needSave: true);
        else GameSetting.ReduceDisplayLevel();
    }

    public void Destroy() => Shared.Forget<FPSManager>();
}
