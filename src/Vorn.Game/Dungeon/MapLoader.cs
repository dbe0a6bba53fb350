using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;
using static Vorn.Core.LevelManager;

namespace Vorn.Core;

/// <summary>
/// The state of the current map, and all steps that change it. docs/map-change.md lists the states and what ends them.
/// </summary>
sealed class MapLoader
{
    const float LoadedThreshold = 0.9999f;

    const int FailureTitleText = 8796, FailureText = 310040, FailureButtonText = 5012;

    /// <summary>Game time in seconds at which the current stage began.</summary>
    float dupLoadTime;

    /// <summary>Shown to the player after the return to the login; null for the general message.</summary>
    string? failureMessage;

    public Status status { get; private set; }

    /// <summary>From 0 to 1.</summary>
    public float Fraction { get; set; }

    static float Now => App.Current.Clock.Time;

    public void AwaitTransfer() => status = Status.WaitingTransfer;

    public void BeginLoading()
    {
        status = Status.LoadingRes;
        dupLoadTime = Now;
        Fraction = 0;
    }

    /// <param name="needsServer">False starts the map as soon as it has loaded.</param>
    public void UpdateLoading(AbstractDupProgress progress, bool needsServer)
    {
        if (LoadFactoryManager.Instance.Failure is { } reason) Abandon(reason);
        else if (Fraction > LoadedThreshold) FinishLoading(progress, needsServer);
        else ShowProgress(LoadFactoryManager.Instance.OnProgress());
    }

    public void Reenter(AbstractDupProgress progress)
    {
        // A reconnect clears all actors, which also stops the overheads.
        OverHeadManager.Instance.OnEnter();
        if (status == Status.LoadingRes)
        {
            // The map cannot start yet. The server sends the actors again, and the end of the load reports readiness.
            LoadFactoryManager.Instance.OnReenter();
            return;
        }
        progress.OnReenter();
        ReportReady();
    }

    /// <summary>Handles the server's start signal. Returns false if the signal is outdated.</summary>
    public bool TryStart(AbstractDupProgress? progress)
    {
        // The signal is for a map that a newer transfer has replaced; the map now loading gets its own.
        if (progress != null && status is not (Status.WaitingServer or Status.DupRunning)) return false;
        status = Status.DupRunning;
        if (progress != null) App.Current.Guard(progress.ReallyStart);
        var isCovered = MainUpdate.Instance.IsShowLoading();
        LoadingScreenManager.Instance.HideLoadingScreen();
        if (isCovered) FightWarmUp.Draw();
        CustomDebug.LogFormat("[副本切换-5] 收到服务器回应，副本切换成功. （单步耗时:{0}s）", Now - dupLoadTime);
        return true;
    }

    /// <summary>
    /// Gives up a map that cannot be played. The player returns to the login at the next update, because failures are noticed
    /// inside message handlers and load callbacks, whose owners the reset destroys.
    /// </summary>
    /// <param name="reason">Logged for the first failure only, since later ones follow from it. Null if already logged.</param>
    /// <param name="message">The first failure's is shown to the player. Null for the general message.</param>
    public void Abandon(string? reason, string? message = null)
    {
        if (status == Status.Abandoned) return;
        if (reason != null) CustomDebug.LogError(reason);
        status = Status.Abandoned;
        failureMessage = message;
    }

    public void ReturnToLogin()
    {
        BeginLoading();
        MainUpdate.Instance.ReturnToLogin();
        MsgBoxManager.Instance.ShowMsgBox(new ShowMsgBoxReq
        {
            buttonCount = 1,
            title = TextTable.GetTextByID(FailureTitleText),
            content = failureMessage ?? TextTable.GetTextByID(FailureText),
            okBtnText = TextTable.GetTextByID(FailureButtonText),
        });
    }

    void FinishLoading(AbstractDupProgress progress, bool needsServer)
    {
        status = Status.WaitingServer;
        ShowProgress(1);
        // A listener that throws must not keep the player on the loading screen.
        App.Current.Guard(progress.DoWhenResLoadFinish);
        if (!needsServer)
        {
            status = Status.DupRunning;
            progress.ReallyStart();
            return;
        }
        CustomDebug.LogFormat("[副本切换-4] 副本资源加载完毕，等待服务器回应.（单步耗时:{0}s）", Now - dupLoadTime);
        ReportReady();
    }

    void ShowProgress(float fraction)
    {
        Fraction = fraction;
        MainUpdate.Instance.SetLoadingProgress(fraction);
    }

    void ReportReady()
    {
        NetworkManager.Instance.SendMessageToServer(new PackageForSend(EProtocol.WaitForStartReq));
        dupLoadTime = Now;
    }
}
