using Tip = Vorn.UI.LoadingView.ELoadTipType;

namespace Vorn.Core;

/// <summary>The state of the current file list download.</summary>
public enum ELoadCndInfoState
{
    None,
    OpInfoActive,
    InfoActive,
    Success,
    Fail,
}

/// <summary>Loads the content server's file lists, one at a time, and shows the waiting overlay meanwhile.</summary>
/// <param name="showTip">Receives the status when a request starts, and the retry prompt when it fails.</param>
sealed class ServerListRequests(MainUpdate main, ResFileManager files, BaseDelegate<Tip> showTip)
{
    bool isCancelled;

    public ELoadCndInfoState State { get; private set; }

    /// <param name="loaded">Receives null if the list can't be loaded. May run inside this call.</param>
    public void LoadOptional(string version, Action<FileInfoDic?> loaded)
    {
        Begin(ELoadCndInfoState.OpInfoActive, GameTips.LoadingOpInfoTip);
        files.LoadCdnOpInfo(version, list => End(list, Tip.LoadOpInfoFail, loaded));
    }

    /// <param name="isStaged">True for a version that isn't active yet.</param>
    /// <inheritdoc cref="LoadOptional"/>
    public void LoadRequired(string version, bool isStaged, Action<FileInfoDic?> loaded)
    {
        Begin(ELoadCndInfoState.InfoActive, GameTips.LoadingInfoTip);
        files.LoadCdnInfo(version, isStaged, list => End(list, Tip.LoadHotInfoFail, loaded));
    }

    /// <summary>Ignores the lists that arrive from now on.</summary>
    public void Cancel() => isCancelled = true;

    void Begin(ELoadCndInfoState state, string waitingText)
    {
        showTip(Tip.VerifyRes);
        State = state;
        main.HideLoadingTip();
        main.ShowConnecting(waitingText, 1);
    }

    void End(FileInfoDic? list, Tip failure, Action<FileInfoDic?> loaded)
    {
        main.HideReconnectTipView();
        if (isCancelled) return;
        State = list == null ? ELoadCndInfoState.Fail : ELoadCndInfoState.Success;
        if (list == null) showTip(failure);
        loaded(list);
    }
}
