using Vorn.Engine;
using Vorn.UI;

// What of the resource update the others call, until it is built: the installed files count as complete.
namespace Vorn.Core;

public sealed class OpResLoadManager
{
    public static OpResLoadManager Instance => Shared.Of<OpResLoadManager>();

    public void Init() { }

    public void Update() { }

    public void AddResDownData(FileInfoData fileInfoData) { }

    public void SetOpResDownState(bool start) { }

    public void OnDestroy() { }
}

public sealed class ResUpdateCheck
{
    public static ResUpdateCheck Instance => Shared.Of<ResUpdateCheck>();

    /// <summary>Asks nobody: no update from the store is due.</summary>
    public IEnumerator<Wait?> RequestForceUpdateResInfo(BaseDelegate<LoadingView.ELoadTipType, string> callback)
    {
        yield return null;
        callback(LoadingView.ELoadTipType.DealRes, "");
    }
}

/// <summary>How long the stand-in for the hot update shows its progress, in seconds of game time.</summary>
sealed class StandInPace
{
    public float Seconds { get; set; } = 1;
}

public sealed class ResServerUpdate
{
    readonly float length = Shared.Of<StandInPace>().Seconds;
    float start;
    BaseDelegate? onEnd;

    public void StartCheck(BaseDelegate onEnd)
    {
        this.onEnd = onEnd;
        start = App.Current.Clock.Time;
        InfoCollectionManager.Instance.SendPointInfo("2");
        NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.StartCheckRes);
    }

    public void Update()
    {
        if (onEnd == null) return;
        var passed = App.Current.Clock.Time - start;
        var progress = length > 0 ? Math.Min(passed / length, 1) : 1;
        MainUpdate.Instance.SetLoadingProgress(progress);
        MainUpdate.Instance.SetHotLoadingProgress($"{progress:P0}");
        if (progress < 1) return;
        var end = onEnd;
        onEnd = null;
        InfoCollectionManager.Instance.SendPointInfo("3");
        end();
        NotificationManager.Instance.PostCommand(NoticeCommand.HOT_RES_END);
    }

    public void OnDestroy() => onEnd = null;

    public void WriteHotResServerReport() { }
}

public sealed class CodePatchLoadHelp
{
    public static CodePatchLoadHelp Instance => Shared.Of<CodePatchLoadHelp>();

    /// <summary>Loads nothing: code from outside runs only once a signed list covers it.</summary>
    public void TryLoadCodePatch() { }
}
