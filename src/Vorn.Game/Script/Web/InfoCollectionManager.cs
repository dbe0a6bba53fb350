using System.Globalization;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// The framework's own requests to the web back end: how far each start gets, what the loading views show, and what players
/// write to the service. Answers go over the bus as they come; a request that fails is logged, and nothing follows.
/// </summary>
public sealed class InfoCollectionManager
{
    const int PhotoTag = 2;

    /// <summary>Where <see cref="SendSceneInfo"/> reports to: a program on the developer's own machine.</summary>
    const string SceneReports = "http://127.0.0.1:8080";

    readonly List<byte[]> byteList = [];
    byte[]? photoBytes;

    /// <summary>Game time in seconds.</summary>
    float lastSendPointTime;

    public static InfoCollectionManager Instance => Shared.Of<InfoCollectionManager>();

    /// <summary>What the community's page shows; null until the back end has told.</summary>
    public string? communityData { get; private set; }

    static string ReportPath => PathManager.ReportToPHPPath;

    public void Init()
    {
        var bus = NotificationManager.Instance;
        bus.AddMessage(ENotificationInfo.UploadQuestion, Send);
        bus.AddMessage(ENotificationInfo.UpGuildReport, SendGuild);
        bus.AddMessage(ENotificationInfo.OPEN_GALLERY_CALLBACK, getPhoto);
        bus.AddMessage(ENotificationInfo.SendPhoneCode, SendPhone);
        bus.AddMessage(ENotificationInfo.ValidatePhoneCode, ValidatePhone);
    }

    /// <param name="pointType">A step of the start-up: "1" to "7", or something that went wrong on the way.</param>
    public void SendPointInfo(string pointType)
    {
        CustomDebug.Log($"StartSendPointInfo:{pointType}");
        BackEnd.Ask(() => MakePoint(pointType).Post(ReportPath), static request =>
        {
            if (request.Error == "") CustomDebug.Log($"sendPointInfo result:{request.Text}");
            else CustomDebug.LogError($"sendPointInfo error:{request.Error}");
        });
    }

    /// <param name="screenId">"1": the progress of loading, "2": the community, "3": texts while loading.</param>
    public void GetServerScreen(string screenId)
    {
        CustomDebug.Log($"SendGetServerScreen:{screenId}");
        BackEnd.Ask(
            () => new SignedForm
            {
                { "screening_id", screenId },
                { "game_package", NativeInterfaceHelp.GetPackageName() },
                { "method", "Server.getBringPackage" },
                { "partner_id", NativeInterfaceHelp.GetChannel() },
                { "version", NativeInterfaceHelp.GetVersionName() },
            }.Post(PathManager.VornPHPPort),
            request =>
            {
                if (request.Error == "") TakeServerScreen(screenId, request.Text);
                else CustomDebug.LogError($"SendGetServerScreen error:{request.Error}");
            });
    }

    public void Send(int id, object? info)
    {
        if (ServiceInfo.Read(info) is { } read) SendQuestion(read);
    }

    public void SendGuild(int id, object? info)
    {
        if (ServiceInfo.Read(info) is { } read) SendGuildReport(read);
    }

    public void SendPhone(int id, object? info)
    {
        if (ServiceInfo.Read(info) is { } read) SendPhoneData(read);
    }

    public void ValidatePhone(int id, object? info)
    {
        if (ServiceInfo.Read(info) is { } read) ValidatePhoneData(read);
    }

    /// <param name="path">Of the picture that the player has picked.</param>
    public void getPhoto(int id, object? path) => StaticModuleFunc.GetPhonePhoto($"{path}", PhotoTag, getPhotoCallback);

    /// <summary>A guild report takes all pictures that are picked, a question the last one.</summary>
    public void getPhotoCallback(int sign, ByteArray? photo)
    {
        if (photo?.Data is not { Length: > 0 } bytes)
        {
            CustomDebug.Log("图片为空");
            return;
        }
        CustomDebug.Log("图片不为空");
        if (UICompInstanceManager.Instance.GetUsingUIPanel("guild_report_tab_view") != null)
        {
            byteList.Add(bytes);
            return;
        }
        byteList.Clear();
        photoBytes = bytes;
    }

    public void SendSceneInfo(InfoCollectSceneVO scene)
    {
        var form = new WebForm
        {
            { "resname", scene.resname },
            { "restype", scene.restype },
            { "resbelong", scene.resbelong },
            { "resscene", scene.resscene },
            { "resdup", scene.resdup },
            { "resversion", scene.resversion },
        };
        BackEnd.Run(() => App.Current.Web.Post(SceneReports, form), static request => CustomDebug.Log(request.Text));
    }

    SignedForm MakePoint(string pointType)
    {
        var now = App.Current.Clock.Time;
        var stayTime = now - lastSendPointTime;
        lastSendPointTime = now;
        var logTime = new DateTimeOffset(App.Current.Clock.UtcNow).ToUnixTimeMilliseconds();
        return new SignedForm
        {
            { "method", "UserLog.reportStep" },
            { "type", pointType },
            { "uuid", Consult.GetDeviceIDInfo() },
            { "logTime", logTime.ToString(CultureInfo.InvariantCulture) },
            { "gamePkg", NativeInterfaceHelp.GetGamePkg() },
            { "stayTime", stayTime.ToString("F2", CultureInfo.InvariantCulture) },
            { "partnerId", NativeInterfaceHelp.GetChannel() },
        };
    }

    void TakeServerScreen(string screenId, string answer)
    {
        CustomDebug.Log($"SendGetServerScreen:{screenId}SendGetServerScreen result:{answer}");
        if (screenId == "2") communityData = answer;
        if (screenId == "1") NotificationManager.Instance.PostMessage(ENotificationInfo.GetServerScreen, answer);
        if (screenId == "3") NotificationManager.Instance.PostMessage(ENotificationInfo.GetLoadingTextScreen, answer);
    }

    void SendQuestion(ServiceInfo info)
    {
        var picture = photoBytes;
        Upload(() => info.MakeQuestion(picture), "UploadQuestion", ENotificationInfo.UploadQuestionFeedback, () =>
        {
            // It may be private, and the next question is another one.
            if (photoBytes == picture) photoBytes = null;
        });
    }

    void SendGuildReport(ServiceInfo info)
    {
        var pictures = byteList.ToArray();
        Upload(() => info.MakeGuildReport(pictures), "UploadGuild", ENotificationInfo.UpGuildReportUpdate,
            () => byteList.RemoveAll(pictures.Contains));
    }

    static void SendPhoneData(ServiceInfo info) =>
        Upload(info.MakePhoneCodeRequest, "UploadSendPhone", ENotificationInfo.SendPhoneCodeUpdate);

    static void ValidatePhoneData(ServiceInfo info) =>
        Upload(info.MakePhoneValidation, "UploadValidatePhone", ENotificationInfo.ValidatePhoneCodeUpdate);

    /// <param name="name">Of the upload, for the log.</param>
    /// <param name="answer">Takes the answer to the scripts.</param>
    static void Upload(Func<SignedForm> make, string name, ENotificationInfo answer, Action? onSuccess = null) => BackEnd.Ask(
        () => make().Post(ReportPath),
        request =>
        {
            if (request.Error != "")
            {
                CustomDebug.LogError($"{name} error:{request.Error}");
                return;
            }
            onSuccess?.Invoke();
            NotificationManager.Instance.PostMessage(answer, request.Text);
        });
}
