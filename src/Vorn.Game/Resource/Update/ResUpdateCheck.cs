using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>The back end's answer to whether the program itself is too old.</summary>
public sealed class HttpForceRspInfo
{
    /// <summary>"success" when a newer one must be installed, "failed" when not.</summary>
    public string state = "";
    public string info = "";
    public ForceUpdateData data = new();
}

public sealed class ForceUpdateData
{
    public string version = "";
    public string type = "";

    /// <summary>Where the newer one is to be had.</summary>
    public string url = "";
}

/// <summary>The first and the last check of an update: is the program itself new enough, and are all files there.</summary>
public sealed class ResUpdateCheck
{
    BaseDelegate<LoadingView.ELoadTipType, string>? callback;

    public static ResUpdateCheck Instance => Shared.Of<ResUpdateCheck>();

    /// <summary>What the last <see cref="Check"/> found missing.</summary>
    public Queue<FileInfoData> failFileList { get; private set; } = [];

    /// <param name="callback">Gets the tip to show and the store's address. A later request takes its place.</param>
    public IEnumerator<Wait?> RequestForceUpdateResInfo(BaseDelegate<LoadingView.ELoadTipType, string> callback)
    {
        MainUpdate.Instance.ShowConnecting(GameTips.ResVersionReqTip, 1);
        this.callback = callback;
        var version = NativeInterfaceHelp.GetVersionCode();
        var question = new SignedForm
        {
            { "version", version },
            { "partner_id", NativeInterfaceHelp.GetChannel() },
            { "platform", NativeInterfaceHelp.GetPlatform() },
            { "method", "Source.getStrongSource" },
        };
        using var request = question.Post(PathManager.VornPHPPort, BackEnd.Patience);
        CustomDebug.Log($"RequestForceVersion PhpReq:{PathManager.VornPHPPort}/?{question.ToQuery()}");
        yield return request;
        MainUpdate.Instance.HideReconnectTipView();
        if (request.Error.Length > 0)
        {
            if (this.callback == callback) this.callback = null;
            InfoCollectionManager.Instance.SendPointInfo("201");
            CustomDebug.LogError($"#hotRes  Force wReq.error: {request.Error},wReq.timeout:{BackEnd.Patience}");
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
        if (callback is not { } waiting) return;
        callback = null;
        var answer = Records.Read<HttpForceRspInfo>(content);
        if (answer?.state == "failed") InfoCollectionManager.Instance.SendPointInfo("204");
        if (answer?.state == "success") waiting(LoadingView.ELoadTipType.ForceReaTip, answer.data.url);
        else waiting(LoadingView.ELoadTipType.DealRes, "");
    }

    /// <summary>True when all required files are there, installed or downloaded.</summary>
    /// <param name="hotinfofromsev">The server's list of them; without it, nothing can be said.</param>
    public bool Check(FileInfoDic? hotinfofromsev)
    {
        if (hotinfofromsev == null) return false;
        failFileList = LoadResPolicy.CheckPersistentRes();
        if (failFileList.Count > 0) return false;
        foreach (var file in hotinfofromsev.All)
        {
            var place = LoadResPolicy.GetNeedDownPathType(file);
            if (place is not (ENeedDownResPathType.None or ENeedDownResPathType.InTempPersistentHot)) continue;
            failFileList.Enqueue(file);
            CustomDebug.LogError(
                $"#hotRes server的hotinfo文件丢失 本地和包里info都找不到该文件:{file.RelatePath},md5:{file.MD5},pathType:{place}");
        }
        return failFileList.Count == 0;
    }
}
