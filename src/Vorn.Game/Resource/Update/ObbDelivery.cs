using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Handles the OBB expansion file: a store may deliver most of a game's data separately from the package, and the host
/// application unpacks it into the download folder. No current build uses one.
/// </summary>
sealed class ObbDelivery
{
    /// <summary>The value of <see cref="CodeLine.Order"/> for a package with an expansion file.</summary>
    const string Mark = "02";

    readonly BaseDelegate next;
    readonly BusHandlers busHandlers;
    bool loadingObb;
    int loadingObbProgress;

    /// <param name="next">Called once the file is unpacked.</param>
    public ObbDelivery(BaseDelegate next)
    {
        this.next = next;
        busHandlers = new BusHandlers { Messages = [(ENotificationInfo.CallFromNative, OnCallFromNative)] };
    }

    public bool IsNeeded { get; init; }

    static NotificationManager Bus => NotificationManager.Instance;

    public void Subscribe() => busHandlers.Register();

    public void Unsubscribe() => busHandlers.Remove();

    /// <summary>Requests the expansion file from the host if it is still needed. Returns true if it was requested.</summary>
    public bool RequestIfNeeded(string codeLine)
    {
        if (!IsNeeded || CodeLine.Order(codeLine) != Mark) return false;
        var persistent = new InfoContainer(EInfoContainerType.Base).Version;
        if (!string.IsNullOrEmpty(persistent) && persistent != Config.packageVersion) return false;
        if (!DiskSpaceChecker.IsBlockSizeEnough()) return false;
        loadingObb = true;
        NativeInterfaceHelp.OnLoadObbFile();
        return true;
    }

    /// <inheritdoc cref="PhpReqResDealer.CopyFilesFromTempRes"/>
    public static void AdoptUnpackedFiles(string codeLine)
    {
        var unpacked = new List<string>();
        ResFileManager.GetFiles(PathManager.TempInfoPath, unpacked);
        if (unpacked.Count == 0) return;
        // Delete the originals last, so that after a crash the copy is simply repeated.
        ResFileManager.CopyFiles(unpacked);
        if (CodeLine.VersionKey(codeLine) != null && CodeLine.Order(codeLine) == Mark)
        {
            var files = App.Current.Files;
            var used = files.List(PathManager.BaseInfoPath);
            foreach (var old in used.Except(unpacked.Select(ResFileManager.ToDownloadPath))) files.Delete(old);
            SoundMsgManager.Instance.Init();
        }
        LoadResPolicy.OnDestroyTempPersistInfo();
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
    /// Saves the file lists so that the next launch finds the unpacked files. Does nothing without an expansion file, because
    /// the list of an unfinished update must be preserved.
    /// </summary>
    public void WriteReport()
    {
        if (!IsNeeded) return;
        var persistent = new InfoContainer(EInfoContainerType.Base);
        if (loadingObb) WriteWhileUnpacking(persistent);
        else WriteWhenUnpacked(persistent, new InfoContainer(EInfoContainerType.Temp));
    }

    static void WriteWhenUnpacked(InfoContainer persistent, InfoContainer unpacked)
    {
        if (!string.IsNullOrEmpty(unpacked.Version) && unpacked.Version != unpacked.PackageVerion)
        {
            Config.versionSecondLine = unpacked.SecondLine ?? "";
            WritePersistentList(persistent, unpacked.Version);
        }
        LoadResPolicy.OnDestroyTempPersistInfo();
    }

    static void WriteWhileUnpacking(InfoContainer persistent)
    {
        if (!string.IsNullOrEmpty(persistent.Version))
        {
            if (persistent.Version == persistent.PackageVerion) return;
            Config.versionSecondLine = persistent.SecondLine ?? "";
            LoadResPolicy.UpdateTempPersistenVersion(persistent.Version);
        }
        LoadResPolicy.WriteTempPersistenToLocal();
        if (!string.IsNullOrEmpty(persistent.Version)) WritePersistentList(persistent, persistent.PackageVerion ?? "");
    }

    static void WritePersistentList(InfoContainer persistent, string version)
    {
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, persistent.Content ?? "");
        LoadResPolicy.UpdatePersistenVersion(version);
        LoadResPolicy.WritePersistenToLocal();
    }
}
