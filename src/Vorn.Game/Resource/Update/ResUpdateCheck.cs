using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>The back end's response to the check for a mandatory app update.</summary>
public sealed class HttpForceRspInfo
{
    /// <summary>"success" if a newer app must be installed, "failed" if not.</summary>
    public string state = "";
    public string info = "";
    public ForceUpdateData data = new();
}

public sealed class ForceUpdateData
{
    public string version = "";
    public string type = "";

    /// <summary>The store page of the newer app.</summary>
    public string url = "";
}

/// <summary>An update's first and last checks: that the app is recent enough, and that all files are present.</summary>
public sealed class ResUpdateCheck
{
    BaseDelegate<LoadingView.ELoadTipType, string>? callback;

    public static ResUpdateCheck Instance => Shared.Of<ResUpdateCheck>();

    /// <summary>The files that the last <see cref="Check"/> found missing.</summary>
    public Queue<FileInfoData> failFileList { get; private set; } = [];

    /// <param name="callback">Receives the tip to show and the store URL. A later request replaces this callback.</param>
    public IEnumerator<Wait?> RequestForceUpdateResInfo(BaseDelegate<LoadingView.ELoadTipType, string> callback)
    {
        MainUpdate.Instance.ShowConnecting(GameTips.ResVersionReqTip, 1);
        this.callback = callback;
        var version = NativeInterfaceHelp.GetVersionCode();
        var form = new SignedForm
        {
            { "version", version },
            { "partner_id", NativeInterfaceHelp.GetChannel() },
            { "platform", NativeInterfaceHelp.GetPlatform() },
            { "method", "Source.getStrongSource" },
        };
        using var request = form.Post(PathManager.VornPHPPort, BackEnd.StartUpTimeout);
        CustomDebug.Log($"RequestForceVersion PhpReq:{PathManager.VornPHPPort}/?{form.ToQuery()}");
        yield return request;
        MainUpdate.Instance.HideReconnectTipView();
        if (request.Error.Length > 0)
        {
            if (this.callback == callback) this.callback = null;
            InfoCollectionManager.Instance.SendPointInfo("201");
            CustomDebug.LogError($"#hotRes  Force wReq.error: {request.Error},wReq.timeout:{BackEnd.StartUpTimeout}");
            callback(LoadingView.ELoadTipType.ForcePhpFile, "");
        }
        else
        {
            CustomDebug.Log($"#hotRes  Force 向php请求强更版本，本地orgVersion:{version},content:{request.Text}");
            OnDealForcePhpReturn(request.Text);
        }
    }

    public void OnDealForcePhpReturn(string content)
    {
        if (callback is not { } pending) return;
        callback = null;
        var response = Records.Read<HttpForceRspInfo>(content);
        if (response?.state == "failed") InfoCollectionManager.Instance.SendPointInfo("204");
        if (response?.state == "success") pending(LoadingView.ELoadTipType.ForceReaTip, response.data.url);
        else pending(LoadingView.ELoadTipType.DealRes, "");
    }

    /// <summary>True if every required file is installed or downloaded.</summary>
    /// <param name="serverFiles">The server's list of required files. If null, the check fails.</param>
    public bool Check(FileInfoDic? serverFiles)
    {
        if (serverFiles == null) return false;
        failFileList = LoadResPolicy.CheckPersistentRes();
        if (failFileList.Count > 0) return false;
        foreach (var file in serverFiles.All)
        {
            var location = LoadResPolicy.GetNeedDownPathType(file);
            if (location is not (ENeedDownResPathType.None or ENeedDownResPathType.InTempPersistentHot)) continue;
            failFileList.Enqueue(file);
            CustomDebug.LogError(
                $"#hotRes server的hotinfo文件丢失 本地和包里info都找不到该文件:{file.RelatePath},md5:{file.MD5},pathType:{location}");
        }
        return failFileList.Count == 0;
    }
}
