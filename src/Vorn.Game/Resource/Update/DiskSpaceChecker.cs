using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

public static class DiskSpaceChecker
{
    const long NeededSpace = 512L << 20;

    /// <summary>If there is too little space for downloads, shows a dialog that the player can't dismiss.</summary>
    public static bool IsBlockSizeEnough()
    {
        var free = App.Current.Files.FreeSpace;
        CustomDebug.Log($"#hotRes  总空间blocks:{free},剩余空间freeSize:{free >> 20},maximumAvailableDiskSpace:{free}");
        if (free >= NeededSpace) return true;
        ShowTip();
        return false;
    }

    static void ShowTip() => MainUpdate.Instance.ShowLoadingTip(LoadingView.ELoadTipType.Memery, ShowTip);
}
