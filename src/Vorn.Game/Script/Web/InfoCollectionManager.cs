/*
 * Sends telemetry, screen configuration requests and support messages to the web back end. Once
 * Init has registered the handlers, a bus message reaches one of them, is parsed into a
 * ServiceInfo and goes through Upload, which posts the response text as another message. Photos
 * come in earlier and separately: getPhoto starts the loading, and getPhotoCallback keeps the
 * bytes until a question or guild report takes them. Everything except SendSceneInfo runs through
 * BackEnd.RunSigned and is therefore skipped without a signing key.
 */
using System.Globalization;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Web back end requests made from C#: start-up telemetry, loading screen configuration and player support messages.
/// Responses are posted to the NotificationManager. Failed requests are logged and not retried.
/// </summary>
public sealed class InfoCollectionManager
{
    const int PhotoTag = 2;

    /// <summary>The URL that <see cref="SendSceneInfo"/> posts to: a tool on the developer's machine.</summary>
    const string SceneReportUrl = "http://127.0.0.1:8080";

    /// <summary>
    /// The photos for the next guild report, in the order they arrived.
    /// </summary>
    readonly List<byte[]> byteList = [];
    readonly BusHandlers busHandlers;
    /// <summary>
    /// The photo for the next support question, or null if there is none.
    /// </summary>
    byte[]? photoBytes;

    /// <summary>Game time in seconds.</summary>
    float lastSendPointTime;

    /// <summary>
    /// Only builds the table; no message arrives before Init registers it.
    /// </summary>
    public InfoCollectionManager() => busHandlers = new BusHandlers
    {
        Messages =
        [
            (ENotificationInfo.UploadQuestion, Send),
            (ENotificationInfo.UpGuildReport, SendGuild),
            (ENotificationInfo.OPEN_GALLERY_CALLBACK, getPhoto),
            (ENotificationInfo.SendPhoneCode, SendPhone),
            (ENotificationInfo.ValidatePhoneCode, ValidatePhone),
        ],
    };

    public static InfoCollectionManager Instance => Shared.Of<InfoCollectionManager>();

    /// <summary>The community page's data; null until the back end has responded.</summary>
    public string? communityData { get; private set; }

    static string ReportPath => PathManager.ReportToPHPPath;

    public void Init() => busHandlers.Register();

    /// <param name="pointType">A start-up step, "1" to "7", or the code of a start-up failure.</param>
    public void SendPointInfo(string pointType)
    {
        CustomDebug.Log($"StartSendPointInfo:{pointType}");
        // The report is made inside the lambda, so a request skipped for want of a key doesn't
        // move lastSendPointTime. The response is only logged.
        BackEnd.RunSigned(() => MakeStepReport(pointType).Post(ReportPath), static request =>
        {
            if (request.Error == "") CustomDebug.Log($"sendPointInfo result:{request.Text}");
            else CustomDebug.LogError($"sendPointInfo error:{request.Error}");
        });
    }

    /// <param name="screenId">"1": loading bar, "2": community, "3": loading texts.</param>
    public void GetServerScreen(string screenId)
    {
        CustomDebug.Log($"SendGetServerScreen:{screenId}");
        BackEnd.RunSigned(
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
                // The id is captured with the request, so responses that arrive out of order still
                // go to the right screen.
                if (request.Error == "") OnServerScreenResponse(screenId, request.Text);
                else CustomDebug.LogError($"SendGetServerScreen error:{request.Error}");
            });
    }

    public void Send(int id, object? info)
    {
        // Info that can't be read as a ServiceInfo is dropped without a message to the sender. The
        // three handlers below do the same.
        if (ServiceInfo.Read(info) is { } parsed) SendQuestion(parsed);
    }

    public void SendGuild(int id, object? info)
    {
        if (ServiceInfo.Read(info) is { } parsed) SendGuildReport(parsed);
    }

    public void SendPhone(int id, object? info)
    {
        if (ServiceInfo.Read(info) is { } parsed) SendPhoneData(parsed);
    }

    public void ValidatePhone(int id, object? info)
    {
        if (ServiceInfo.Read(info) is { } parsed) ValidatePhoneData(parsed);
    }

    /// <param name="path">The path of the photo that the player picked.</param>
    public void getPhoto(int id, object? path) => StaticModuleFunc.GetPhonePhoto($"{path}", PhotoTag, getPhotoCallback);

    /// <summary>A guild report attaches every picked photo; a support question only the last.</summary>
    public void getPhotoCallback(int sign, ByteArray? photo)
    {
        // Covers a missing array, missing data and zero length alike; photos picked earlier stay
        // as they are.
        if (photo?.Data is not { Length: > 0 } bytes)
        {
            CustomDebug.Log("图片为空");
            return;
        }
        CustomDebug.Log("图片不为空");
        // What counts is the panel in use when the photo arrives, not when the player picked it.
        if (UICompInstanceManager.Instance.GetUsingUIPanel("guild_report_tab_view") != null)
        {
            byteList.Add(bytes);
            return;
        }
        // A photo for a question discards those still waiting for a guild report.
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
        // Uses Run with a plain form, so it works without a signing key. The response text is
        // logged without a look at the error.
        BackEnd.Run(() => App.Current.Web.Post(SceneReportUrl, form), static request => CustomDebug.Log(request.Text));
    }

    SignedForm MakeStepReport(string pointType)
    {
        var now = App.Current.Clock.Time;
        // The seconds since the previous report, or since time zero for the first. Reports at 3.5
        // and 8.25 send "3.50" and "4.75"; the invariant culture keeps the decimal point on every
        // system.
        var stayTime = now - lastSendPointTime;
        // Moved on when the report is made, not when it succeeds, so a failed report still ends
        // its interval.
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

    void OnServerScreenResponse(string screenId, string response)
    {
        CustomDebug.Log($"SendGetServerScreen:{screenId}SendGetServerScreen result:{response}");
        // Community data is only stored, and no message announces it. The other two known screens
        // are posted and not kept.
        if (screenId == "2") communityData = response;
        if (screenId == "1") NotificationManager.Instance.PostMessage(ENotificationInfo.GetServerScreen, response);
        if (screenId == "3") NotificationManager.Instance.PostMessage(ENotificationInfo.GetLoadingTextScreen, response);
    }

    void SendQuestion(ServiceInfo info)
    {
        // Remembers which photo this upload carries. If the player picks another while it runs,
        // photoBytes differs at the end and the new photo is kept. After a failure the photo stays
        // for the next try.
        var photo = photoBytes;
        Upload(() => info.MakeQuestion(photo), "UploadQuestion", ENotificationInfo.UploadQuestionFeedback, () =>
        {
            // The photo may be private, so do not attach it to the next question as well.
            if (photoBytes == photo) photoBytes = null;
        });
    }

    void SendGuildReport(ServiceInfo info)
    {
        // A copy, since byteList may grow during the upload. Arrays compare by reference, so
        // afterwards exactly the sent ones are removed, and a photo added meanwhile waits for the
        // next report.
        var photos = byteList.ToArray();
        Upload(() => info.MakeGuildReport(photos), "UploadGuild", ENotificationInfo.UpGuildReportUpdate,
            () => byteList.RemoveAll(photos.Contains));
    }

    /// <summary>
    /// Carries no photo, so unlike the two uploads above it has nothing to clean up on success.
    /// </summary>
    static void SendPhoneData(ServiceInfo info) =>
        Upload(info.MakePhoneCodeRequest, "UploadSendPhone", ENotificationInfo.SendPhoneCodeUpdate);

    static void ValidatePhoneData(ServiceInfo info) =>
        Upload(info.MakePhoneValidation, "UploadValidatePhone", ENotificationInfo.ValidatePhoneCodeUpdate);

    /// <param name="name">The upload's name, for the log.</param>
    /// <param name="response">The message that delivers the response to the scripts.</param>
    static void Upload(Func<SignedForm> make, string name, ENotificationInfo response, Action? onSuccess = null) =>
        BackEnd.RunSigned(
            () => make().Post(ReportPath),
            request =>
            {
                // On failure the scripts get no message, and the photos are kept because onSuccess
                // doesn't run. Success means only that the request had no error; a refusal written
                // in the response text is passed on like any other.
                if (request.Error != "")
                {
                    CustomDebug.LogError($"{name} error:{request.Error}");
                    return;
                }
                // Runs before the message is posted, so the sent photos are already gone when a
                // receiver reacts by sending again.
                onSuccess?.Invoke();
                NotificationManager.Instance.PostMessage(response, request.Text);
            });
}
