using Vorn.Core;
using static Vorn.UI.LoadingView;

namespace Vorn.UI;

/// <summary>Chooses the status line of the start-up update, from the progress and the last tip type.</summary>
sealed class UpdateStatus
{
    ELoadTipType loadTipType;
    float progress;

    /// <summary>The host application is unpacking the OBB expansion file.</summary>
    public bool loadObb { get; set; }

    /// <summary>Files are being downloaded or have been, so there is a bar to show.</summary>
    public bool bResUpdate { get; private set; }

    public string Text => (progress, loadTipType) switch
    {
        _ when loadObb => GameTips.DealRes,
        (0, _) => GameTips.Loading_Req,
        ( > 0 and < 1, _) => GameTips.Loading_Update,
        _ when !bResUpdate => GameTips.New_Version_Tip,
        (_, ELoadTipType.RepairRes or ELoadTipType.LoadHotRepairFail) => GameTips.RepairRes,
        (_, ELoadTipType.ReadyEnter) => GameTips.Loading_Finish,
        (_, ELoadTipType.VerifyRes) => GameTips.VerifyRes,
        _ => GameTips.DealRes,
    };

    public void SetProgress(float value)
    {
        progress = value;
        bResUpdate = value > 0 && loadTipType != ELoadTipType.NewVersion;
    }

    public void SetTipType(ELoadTipType tipType)
    {
        loadTipType = tipType;
        if (tipType == ELoadTipType.NewVersion) bResUpdate = false;
    }
}
