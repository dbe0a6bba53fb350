using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Net;

public enum ENetworkStateCheckType
{
    /// <summary>No connection is wanted, or a connect is in progress.</summary>
    None,
    IsNetWorkAvailable,

    /// <summary>Connected; watching for connection loss.</summary>
    IsOffLine,
}

/// <summary>
/// Resumes a lost session: reconnects to the same server, then requests the old session. If that fails, a message box
/// sends the player back to the login screen.
/// </summary>
public sealed class NetworkStateManager
{
    // Text ids.
    const int NoNetworkTitle = 310016, NoNetworkText = 310017, ReconnectingText = 7198;
    const int DisconnectedTitle = 310013, PleaseSignInSuffix = 310012, ServerUnreachableText = 310021;
    const int ConfirmText = 5012, CancelText = 5013;
    const int SignInTitle = 310023, SessionExpiredText = 310024, SignedInElsewhereText = 5000053, SignInButtonText = 310025;

    // Results of CheckIfOffLine.
    const int NoNetwork = 1, Disconnected = 2;

    readonly App app = App.Current;
    readonly SessionResume resume = new();
    readonly MessageHandlers handlers;
    ENetworkStateCheckType currentNetworkCheckState;

    /// <summary>
    /// The account has logged in elsewhere. Two auto-reconnecting clients would kick each other out forever, so this client
    /// waits for the player instead.
    /// </summary>
    bool bRepeatLogin;

    public NetworkStateManager() => handlers = new MessageHandlers(
        (EProtocol.ReconnectRsp, OnReceiveReconnectRsp),
        (EProtocol.RepeatLoginRsp, OnReceiveRepeatLoginRsp));

    public static NetworkStateManager Instance => Shared.Of<NetworkStateManager>();

    /// <summary>Heartbeat round-trip time in milliseconds.</summary>
    public int pingValue { get; set; }

    float Now => app.Clock.Time;

    public void Init()
    {
        currentNetworkCheckState = ENetworkStateCheckType.None;
        handlers.Register();
    }

    public void Destroy()
    {
        handlers.Remove();
        Shared.Forget<NetworkStateManager>();
    }

    public void StartCheckIsNetWorkOffline() => currentNetworkCheckState = ENetworkStateCheckType.IsOffLine;

    public void StopCheckIsNetWorkOffline()
    {
        currentNetworkCheckState = ENetworkStateCheckType.None;
        if (resume.IsAwaitingResponse) NetworkManager.Instance.HideReconnectTip();
        // Otherwise a pending resume request would time out the next connection, which may be a fresh login.
        resume.Reset();
    }

    /// <summary>Called on an explicit connect, which reclaims the account for this client.</summary>
    internal void ClearRepeatLogin() => bRepeatLogin = false;

    public bool IsNetworkAvailable() => app.Device.Network != NetworkKind.None;

    public bool IsNetworkWifi() => app.Device.Network == NetworkKind.Local;

    /// <returns>1 if connected but the device has no network; 2 if it has a network but is not connected; otherwise 0.</returns>
    public int CheckIfOffLine() => (NetworkManager.Instance.IsConnect, IsNetworkAvailable()) switch
    {
        (true, false) => NoNetwork,
        (false, true) => Disconnected,
        _ => 0,
    };

    public void TryReconnect()
    {
        if (bRepeatLogin || resume.IsAwaitingResponse) return;
        currentNetworkCheckState = ENetworkStateCheckType.IsNetWorkAvailable;
        if (IsNetworkAvailable()) NetworkManager.Instance.Reconnect(OnGetReconnectResult);
        else ShowBox(1, NoNetworkTitle, Text(NoNetworkText), null, null, _ => TryReconnect());
    }

    /// <summary>Called every frame.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        if (currentNetworkCheckState == ENetworkStateCheckType.None || bRepeatLogin) return;
        if (currentNetworkCheckState == ENetworkStateCheckType.IsOffLine)
        {
            if (CheckIfOffLine() == Disconnected)
            {
                NotificationManager.Instance.PostCommand(NoticeCommand.BEFORE_TRY_RECONNECT);
                TryReconnect();
            }
            if (resume.IsRetryDue(Now)) Reconnect();
        }
        // Repeats every frame until the player dismisses the message box.
        if (resume.HasTimedOut(Now)) ReconnectFail();
    }

    public void OnNetworkGotError(Exception error) => ShowErrorBox(error.Message + Text(PleaseSignInSuffix));

    void OnGetReconnectResult(bool connected)
    {
        app.Log.Info($"#Rec OnGetReconnectResult 网络状态:{connected},time:{Now}");
        if (connected) Reconnect();
        else ShowErrorBox(Text(ServerUnreachableText));
    }

    void Reconnect()
    {
        resume.OnRequestSent(Now);
        var request = new ReconnectReq { session = UserDataManager.Instance.Session };
        NetworkManager.Instance.Send(EProtocol.ReconnectReq, request);
        NetworkManager.Instance.ShowReconnectTip(Text(ReconnectingText));
        app.Log.Info($"#Rec ReconnectReq 开始请求重连:,time:{Now},reconnectCount:{resume.ReconnectCount}");
    }

    [MethodImpl(CodePatch.Replaceable)]
    void OnReceiveReconnectRsp(int id, byte[] body)
    {
        // A malformed response throws here, so it is treated as no response.
        var response = ProtobufTool.PDeserialize<ReconnectRsp>(body);
        NetworkManager.Instance.HideReconnectTip();
        app.Log.Info($"#Rec OnReceiveReconnectRsp 重连返回 errCodeSpecified:{response.errCodeSpecified},errCode:{response.errCode}," +
            $"time:{Now},reconnectCount:{resume.ReconnectCount}");
        switch (resume.OnResponse(response, Now))
        {
            case SessionResume.Verdict.Resumed: OnResumed(response.playerId); break;
            case SessionResume.Verdict.SignInAgain: ShowLoginBox(SessionExpiredText); break;
        }
    }

    /// <summary>The server is about to resend the world state around the player.</summary>
    static void OnResumed(long playerId)
    {
        MsgBoxManager.Instance.Destroy();
        UserDataManager.Instance.DBID = playerId;
        ActorManager.Instance.HandleNetworkReconnection();
        NotificationManager.Instance.PostCommand(NoticeCommand.RECONNECT_SUCCEED);
    }

    [MethodImpl(CodePatch.Replaceable)]
    void OnReceiveRepeatLoginRsp(int id, byte[] body)
    {
        bRepeatLogin = true;
        ShowLoginBox(SignedInElsewhereText);
    }

    void ReconnectFail()
    {
        NetworkManager.Instance.HideReconnectTip();
        ShowLoginBox(SessionExpiredText);
    }

    void OnUserCheckNetError(int button)
    {
        MainUpdate.Instance.ReturnToLogin();
        resume.Reset();
    }

    void ShowErrorBox(string content) =>
        ShowBox(1, DisconnectedTitle, content, Text(ConfirmText), Text(CancelText), OnUserCheckNetError);

    void ShowLoginBox(int content) =>
        ShowBox(0, SignInTitle, Text(content), Text(SignInButtonText), Text(SignInButtonText), OnUserCheckNetError);

    static void ShowBox(int buttons, int title, string content, string? confirm, string? cancel, BaseDelegate<int> onClick) =>
        MsgBoxManager.Instance.ShowMsgBox(new ShowMsgBoxReq
        {
            buttonCount = buttons,
            title = Text(title),
            content = content,
            okBtnText = confirm,
            cancelBtnText = cancel,
            clickCallback = onClick,
        });

    static string Text(int id) => TextTable.GetTextByID(id) ?? "";
}
