/*
 * Holds the loading screen's state for other code to read: whether it is running, its progress and
 * at most one tip. Init already marks it as running, before any call to ShowLoading.
 */
#pragma warning disable IDE0060
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

public sealed class LoadingView : Component
{
    public enum ViewType
    {
        Hot,
        Normal,
        WaitingNetwork,
    }

    public enum ELoadTipType : byte
    {
        Memery, // sic
        LoadHotFail,
        LoadOpInfoFail,
        LoadHotInfoFail,
        LoadHotRepairFail,
        PhpFile,
        ForcePhpFile,
        ForceReaTip,
        NewVersion,
        DealRes,
        VerifyRes,
        ReadyEnter,
        RepairRes,
        NoNetwork,
        LoadTimeout,
    }

    public bool IsRunning { get; private set; }

    internal float Progress { get; private set; }

    /// <summary>
    /// Null while no tip is shown. A new tip replaces the current one together with its callback,
    /// and HideTip drops the callback without invoking it.
    /// </summary>
    internal (ELoadTipType Type, BaseDelegate? Confirm)? Tip { get; private set; }

    public void Init() => IsRunning = true;

    public void ShowLoading(ViewType type) => IsRunning = true;

    public void HideLoading() => IsRunning = false;

    /// <summary>
    /// The value is stored as given, without clamping.
    /// </summary>
    public void SetProgress(float progress) => Progress = progress;

    public void SetHotProgress(string progress) { }

    public void ShowTip(ELoadTipType tipType, BaseDelegate? Okfunc) => Tip = (tipType, Okfunc);

    public void HideTip() => Tip = null;

    public void RefreshScreenSetting() { }
}
