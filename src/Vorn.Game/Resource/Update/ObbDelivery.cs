using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// The expansion file: a store may deliver the largest part of a game beside the package, and the host unpacks it into the
/// downloads. No build of today has one.
/// </summary>
/// <param name="next">Called when it's there.</param>
sealed class ObbDelivery(BaseDelegate next)
{
    /// <summary>The code line's pair of a package that has one.</summary>
    public const string Mark = "02";

    bool loadingObb;
    int loadingObbProgress;

    public bool IsNeeded { get; init; }

    static NotificationManager Bus => NotificationManager.Instance;

    public void Listen() => Bus.AddMessage(ENotificationInfo.CallFromNative, OnCallFromNative);

    public void Ignore() => Bus.RemoveMessage(ENotificationInfo.CallFromNative, OnCallFromNative);

    /// <summary>Asks the host for it, if the package has one that isn't here yet.</summary>
    public bool Ask(string codeLine)
    {
        if (!IsNeeded || CodeLine.Order(codeLine) != Mark) return false;
        var held = new InfoContainer(EInfoContainerType.Base).Version;
        if (!string.IsNullOrEmpty(held) && held != Config.packageVersion) return false;
        if (!DiskSpaceChecker.IsBlockSizeEnough()) return false;
        loadingObb = true;
        NativeInterfaceHelp.OnLoadObbFile();
        return true;
    }

    void OnCallFromNative(int messageID, object? content)
    {
        var message = Records.Read<ObbMessage>(content as string ?? "");
        switch (message?.msgName)
        {
            case "CODE_OBB_START":
                Bus.PostMessage(ENotificationInfo.LoadingObbState, true);
                loadingObb = true;
                break;
            case "CODE_OBB_PROGRESS" when loadingObb && message.data > loadingObbProgress:
                loadingObbProgress = message.data;
                MainUpdate.Instance.SetLoadingProgress(message.data / 100f);
                break;
            case "CODE_OBB_FINISH" when loadingObb:
                Finish();
                break;
        }
    }

    void Finish()
    {
        loadingObb = false;
        MainUpdate.Instance.SetLoadingProgress(1);
        Bus.PostMessage(ENotificationInfo.LoadingObbState, false);
        WriteReport();
        if (LoadResPolicy.CheckPersistentRes().Count > 0) NativeInterfaceHelp.OnLoadObbFile();
        else next();
    }

    /// <summary>
    /// Keeps the lists so that the next start finds what was unpacked. Without an expansion file there is nothing to keep,
    /// and the list of an unfinished update must stay.
    /// </summary>
    public void WriteReport()
    {
        if (!IsNeeded) return;
        var held = new InfoContainer(EInfoContainerType.Base);
        if (loadingObb) WriteWhileUnpacking(held);
        else WriteWhenUnpacked(held, new InfoContainer(EInfoContainerType.Temp));
    }

    static void WriteWhenUnpacked(InfoContainer held, InfoContainer unpacked)
    {
        if (!string.IsNullOrEmpty(unpacked.Version) && unpacked.Version != unpacked.PackageVerion)
        {
            Config.versionSecondLine = unpacked.SecondLine ?? "";
            WriteHeld(held, unpacked.Version);
        }
        LoadResPolicy.OnDestroyTempPersistInfo();
    }

    static void WriteWhileUnpacking(InfoContainer held)
    {
        if (!string.IsNullOrEmpty(held.Version))
        {
            if (held.Version == held.PackageVerion) return;
            Config.versionSecondLine = held.SecondLine ?? "";
            LoadResPolicy.UpdateTempPersistenVersion(held.Version);
        }
        LoadResPolicy.WriteTempPersistenToLocal();
        if (!string.IsNullOrEmpty(held.Version)) WriteHeld(held, held.PackageVerion ?? "");
    }

    static void WriteHeld(InfoContainer held, string version)
    {
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, held.Content ?? "");
        LoadResPolicy.UpdatePersistenVersion(version);
        LoadResPolicy.WritePersistenToLocal();
    }
}
