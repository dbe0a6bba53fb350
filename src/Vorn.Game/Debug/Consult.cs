using System.Globalization;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>
/// Keeps the newest errors and sends them to the web back end, with the state of device and game. Until the host's account
/// service is ready, nothing that tells one device from another is asked or sent.
/// </summary>
public sealed class Consult
{
    /// <summary>Characters after which a block of errors is full.</summary>
    public const int maxLength = 2000;

    public const int maxBlock = 4;

    /// <summary>Seconds that the end of the program may wait for the last report.</summary>
    const float LastWords = 2;

    /// <summary>Something was captured since the last report.</summary>
    public static bool GotError
    {
        get => Now.GotError;
        set => Now.GotError = value;
    }

    static State Now => Shared.Of<State>();

    static Device Device => App.Current.Device;

    /// <param name="logType">A <see cref="LogKind"/>; only failures are kept.</param>
    public static void AddNetString(string logString, string stackTrace, int logType)
    {
        var kind = (LogKind)logType;
        if (kind is not (LogKind.Error or LogKind.Assert or LogKind.Exception)) return;
        Now.Errors.Add($"--------------------type:{kind}  time:{GetDateTime()}\n{logString}\n{stackTrace}\n");
        GotError = true;
    }

    public static void SendToServer()
    {
        Now.Unsent += GetLogForNet();
        GotError = false;
        if (!NativeInterfaceHelp.IsReview && Now.Unsent != "") PostInfo();
    }

    /// <summary>Waits for a report that is on its way, since nothing will be sent once the program has ended.</summary>
    internal static void FinishSending() => Now.Request?.Finish(LastWords);

    public static void SetSDKInitState(bool state) => Now.isSDKInited = state;

    public static string GetDeviceIDInfo() => Now.isSDKInited ? Device.Id : GetTempDeviceID();

    /// <summary>Made up for this run.</summary>
    public static string GetTempDeviceID() => Now.TempUUID;

    public static string GetDeviceModelInfo() => Now.isSDKInited ? Device.Model : "";

    public static string GetDeviceSystemInfo() => Now.isSDKInited ? Device.SystemName : "";

    /// <summary>All memory of the device, in MB.</summary>
    public static int GetDeviceMemeryInfo() => Now.isSDKInited ? Device.MemorySize : 0; // sic

    /// <summary>MB.</summary>
    public static string GetTotalAllocatedMemeryInfo() => Text(ProcessMemory.Used); // sic

    public static string GetReservedMemeryInfo() => GetTotalAllocatedMemeryInfo(); // sic

    /// <summary>Minutes.</summary>
    public static string GetRunningTime() => Text((App.Current.Clock.Time - Now.startTime) / 60, "F2");

    public static string GetLevelID() => Text(LevelManager.Instance.CurrentDupID);

    /// <summary>Where the role stands; empty when it is nowhere.</summary>
    public static string GetPos() => ActorManager.Instance.Player is { } player
        ? string.Create(CultureInfo.InvariantCulture, $"({player.Pos.X:F1}, {player.Pos.Y:F1}, {player.Pos.Z:F1})")
        : "";

    public static string GetRoleID() => Text(UserDataManager.Instance.DBID);

    public static string GetNetState()
    {
        var network = NetworkStateManager.Instance;
        if (!network.IsNetworkAvailable()) return "无网络";
        return network.IsNetworkWifi() ? "wifi" : "移动网络";
    }

    public static string GetVersion() => string.IsNullOrEmpty(Config.version) ? "0" : Config.version;

    public static string GetIsConnectToServer() => NetworkManager.Instance.IsConnect ? "是" : "否";

    public static string GetDateTime() =>
        App.Current.Clock.LocalNow.ToString("yyyy-MM-dd hh:mm:ss", CultureInfo.InvariantCulture);

    /// <summary>Takes the captured errors out, oldest first.</summary>
    public static string GetLogForNet() => Now.Errors.Take();

    public static void RemoveLogFile() => Now.Errors.Clear();

    // Of an older way to report, by files on the device. They do nothing any more.

#pragma warning disable IDE0060
    public static void AddLocalString(string s) { }
#pragma warning restore IDE0060

    public static void PrintToLocal() { }

    public static void EndContent() { }

    public static void TrySendToServer() { }

    public static void WriteToFile() { }

    public static void InitContent() { }

    public static string GetFileContentForNet() => "";

    /// <summary>The game starts: what went wrong before doesn't count.</summary>
    internal static void Begin()
    {
        Now.startTime = App.Current.Clock.Time;
        GotError = false;
    }

    static void PostInfo()
    {
        var content = Now.Unsent;
        Now.Unsent = "";
        BackEnd.Ask(() => Now.Request = MakeReport(content).Post(PathManager.ReportToPHPPath), request =>
        {
            if (request.Error == "") return;
            // Kept for the next report, as far as the blocks would have kept it.
            var unsent = content + Now.Unsent;
            Now.Unsent = unsent[Math.Max(0, unsent.Length - (maxLength * maxBlock))..];
            CustomDebug.LogError(request.Error);
        });
    }

    static SignedForm MakeReport(string content)
    {
        var form = new SignedForm { { "allocated_Memery", GetTotalAllocatedMemeryInfo() } };
        form.AddUnsigned("content", content);
        form.Add("cur_time", GetDateTime());
        form.Add("deviceID", GetDeviceIDInfo());
        form.Add("deviceMemery", Text(GetDeviceMemeryInfo()));
        form.Add("deviceModel", GetDeviceModelInfo());
        form.Add("ig_content", "1");
        form.Add("isConnectToServer", GetIsConnectToServer());
        form.Add("lastMapID", GetLevelID());
        form.Add("method", "BugLog.index");
        form.Add("net_status", GetNetState());
        var origin = $"{NativeInterfaceHelp.GetGamePkg()}({NativeInterfaceHelp.GetChannel()})";
        form.Add("pkgVersionName", $"{origin}({Text(Config.pkgVersionCode)}.{Config.lbVersionCode})");
        form.Add("reservedMemery", GetReservedMemeryInfo());
        form.Add("role_dbID", GetRoleID());
        form.Add("role_pos", GetPos());
        form.Add("run_time", GetRunningTime());
        form.Add("system", GetDeviceSystemInfo());
        form.Add("version", GetVersion());
        return form;
    }

    static string Text(IFormattable number, string? format = null) => number.ToString(format, CultureInfo.InvariantCulture);

    sealed class State
    {
        public readonly ErrorBlocks Errors = new(maxLength, maxBlock);

        /// <summary>What the next report will say.</summary>
        public string Unsent = "";
        public WebRequest? Request;
        public bool GotError, isSDKInited;

        /// <summary>Seconds of game time.</summary>
        public float startTime;

        public string TempUUID => field ??= MakeId();

        static string MakeId()
        {
            var id = App.Current.Random.GetItems<char>("ABCDEF0123456789", 36);
            foreach (var place in (ReadOnlySpan<int>)[8, 13, 18, 23]) id[place] = '-';
            return new string(id);
        }
    }
}
