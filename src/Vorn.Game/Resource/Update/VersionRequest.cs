using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A version that the back end offers, and the servers that have it.</summary>
/// <param name="Change">The back end's unsigned list of changes.</param>
sealed record VersionOffer(string Version, string CodeLine, VersionChange Change, string ContentUrl, string OptionalListUrl);

/// <summary>Requests the target version from the back end and validates the offer. A rejected offer changes no state.</summary>
/// <param name="orgVersion">The client's version.</param>
/// <param name="orgCodeLine">The client's code line, which applies unless the response has another.</param>
sealed class VersionRequest(MainUpdate main, Publisher publisher, string orgVersion, string orgCodeLine)
{
    /// <summary>The number of automatic requests. The count is never reset, so each later run sends a single request.</summary>
    const int MaxAutomaticRequests = 6;

    int phpReqCount;
    string requestUrl = "";

    /// <summary>A coroutine that ends by calling one of the two callbacks.</summary>
    public IEnumerator<Wait?> Run(Action<VersionOffer> onAccepted, Action onFailed)
    {
        var lostConnection = false;
        do
        {
            main.ShowConnecting(GameTips.ResVersionReqTip, 1);
            if (lostConnection) yield return Wait.Seconds(LoadHelper.PauseAfterLostConnection);
            using var request = Send();
            yield return request;
            lostConnection = request.LostConnection;
            InfoCollectionManager.Instance.SendPointInfo("2");
            main.HideReconnectTipView();
            if (ReadOffer(request) is not { } offer) continue;

            var isSecure = Deployment.IsSecureUrl(offer.ContentUrl) && Deployment.IsSecureUrl(offer.OptionalListUrl);
            var rejection = isSecure ? null : "its URLs are not secure";
            if (isSecure && publisher.IsSigningEnabled)
            {
                using var list = RequestSignedList(offer);
                yield return list;
                lostConnection = list.LostConnection;
                rejection = list.Error != "" ? list.Error : publisher.ValidateVersion(list.Bytes, offer.Version, offer.CodeLine);
            }
            if (rejection == null)
            {
                onAccepted(offer);
                yield break;
            }
            CustomDebug.LogError($"#hotRes Version {offer.Version} is refused: {rejection}");
        }
        while (phpReqCount < MaxAutomaticRequests);
        onFailed();
    }

    static WebRequest RequestSignedList(VersionOffer offer) =>
        App.Current.Web.Get($"{offer.ContentUrl}/{offer.Version}/{Config.hot}/res/{SignedList.FileName}", BackEnd.StartUpTimeout);

    WebRequest Send()
    {
        phpReqCount++;
        var form = new SignedForm { { "version", orgVersion }, { "method", "source.get_source_list" } };
        requestUrl = $"{PathManager.VornPHPPort}/?{form.ToQuery()}";
        CustomDebug.Log($"RequestVersion phpReqAddres:{requestUrl}");
        return form.Post(PathManager.VornPHPPort, BackEnd.StartUpTimeout);
    }

    /// <summary>Logs the cause and returns null if the request has failed or its response offers no version.</summary>
    VersionOffer? ReadOffer(WebRequest request)
    {
        if (request.Error == "") return DealOnPhpReturn(request.Text);
        CustomDebug.LogError(
            $"#hotRes  error phpReqAddres: {requestUrl},error:{request.Error},wReq.timeout:{BackEnd.StartUpTimeout}");
        return null;
    }

    VersionOffer? DealOnPhpReturn(string content)
    {
        CustomDebug.Log($"#hotRes  php 数据返回:{content.Length},content:{content}");
        var response = Records.Read<HttpRspInfo>(content);
        switch (response?.state)
        {
            case "success":
                NotificationManager.Instance.PostCommand(NoticeCommand.HOT_RES_DATA_BACK);
                var change = VersionChange.Read(response.data);
                var (version, codeLine) = (change.Version ?? orgVersion, change.CodeLine ?? orgCodeLine);
                return new VersionOffer(version, codeLine, change, response.url, response.opurl);
            case "failed":
                InfoCollectionManager.Instance.SendPointInfo("202");
                CustomDebug.LogError($"#hotRes  请求热更版本返回数据失败  phpReqAddres: {requestUrl}");
                return null;
            default:
                CustomDebug.LogError($"#hotRes  请求热更版本返回数据错误 php.error{content},phpReqAddres:{requestUrl}");
                return null;
        }
    }
}
