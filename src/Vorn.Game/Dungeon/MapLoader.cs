using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;
using static Vorn.Core.LevelManager;

namespace Vorn.Core;

/// <summary>Takes an entered map through its stages: loading, waiting for the server's start signal, and running.</summary>
sealed class MapLoader(MapFailure failure)
{
    const float LoadedThreshold = 0.9999f;

    /// <summary>Game time in seconds at which the current stage began.</summary>
    float dupLoadTime;

    public Status status { get; private set; }

    /// <summary>From 0 to 1.</summary>
    public float Fraction { get; set; }

    static float Now => App.Current.Clock.Time;

    public void BeginLoading() => (status, dupLoadTime, Fraction) = (Status.LoadingRes, Now, 0);

    /// <param name="needsServer">False starts the map as soon as it has loaded.</param>
    public void UpdateLoading(AbstractDupProgress progress, bool needsServer)
    {
        if (LoadFactoryManager.Instance.Failure is { } reason) failure.Report(reason);
        else if (Fraction > LoadedThreshold) FinishLoading(progress, needsServer);
        else ShowProgress(LoadFactoryManager.Instance.OnProgress());
    }

    public void Reenter(AbstractDupProgress? progress)
    {
        if (status == Status.LoadingRes)
        {
            // The map cannot start yet. The server sends the actors again, and the end of the load reports readiness.
            LoadFactoryManager.Instance.OnReenter();
            return;
        }
        progress?.OnReenter();
        ReportReady();
    }

    /// <summary>Handles the server's start signal. Returns false if the signal is outdated.</summary>
    public bool TryStart(AbstractDupProgress? progress)
    {
        // The signal is for a map that a newer transfer has replaced; the map now loading gets its own.
        if (progress != null && status == Status.LoadingRes) return false;
        if (progress != null) App.Current.Guard(progress.ReallyStart);
        status = Status.DupRunning;
        var isCovered = MainUpdate.Instance.IsShowLoading();
        LoadingScreenManager.Instance.HideLoadingScreen();
        if (isCovered) FightWarmUp.Draw();
        CustomDebug.LogFormat("[副本切换-5] 收到服务器回应，副本切换成功. （单步耗时:{0}s）", Now - dupLoadTime);
        return true;
    }

    void FinishLoading(AbstractDupProgress progress, bool needsServer)
    {
        status = Status.WaitingServer;
        ShowProgress(1);
        // A listener that throws must not keep the player on the loading screen.
        App.Current.Guard(progress.DoWhenResLoadFinish);
        if (!needsServer)
        {
            progress.ReallyStart();
            status = Status.DupRunning;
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
