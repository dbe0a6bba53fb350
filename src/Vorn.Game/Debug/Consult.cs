using System.Globalization;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>
/// Error reporting: buffers recent errors and sends them to the web back end with device and game state. No device
/// identifiers are read or sent until the host's account SDK is ready.
/// </summary>
public sealed class Consult
{
    /// <summary>The length in characters at which an error block counts as full.</summary>
    public const int maxLength = 2000;

    public const int maxBlock = 4;

    /// <summary>Seconds that shutdown may wait for the last report.</summary>
    const float ShutdownTimeout = 2;

    /// <summary>An error was captured since the last report.</summary>
    public static bool GotError
    {
        get => Current.GotError;
        set => Current.GotError = value;
    }

    static State Current => Shared.Of<State>();

    static Device Device => App.Current.Device;

    /// <param name="logType">A <see cref="LogKind"/>; only errors, assertions and exceptions are kept.</param>
    public static void AddNetString(string logString, string stackTrace, int logType)
    {
        var kind = (LogKind)logType;
        if (kind is not (LogKind.Error or LogKind.Assert or LogKind.Exception)) return;
        Current.Errors.Add($"--------------------type:{kind}  time:{GetDateTime()}\n{logString}\n{stackTrace}\n");
        GotError = true;
    }

    public static void SendToServer()
    {
        Current.Unsent += GetLogForNet();
        GotError = false;
        if (!NativeInterfaceHelp.IsReview && Current.Unsent != "") PostInfo();
    }

    /// <summary>Blocks until the report in flight is sent or times out. Called on shutdown.</summary>
    internal static void FinishSending() => Current.Request?.WaitForResponse(ShutdownTimeout);

    public static void SetSDKInitState(bool state) => Current.isSDKInited = state;

    public static string GetDeviceIDInfo() => Current.isSDKInited ? Device.Id : GetTempDeviceID();

    /// <summary>A random id, valid for this run only.</summary>
    public static string GetTempDeviceID() => Current.TempUUID;

    public static string GetDeviceModelInfo() => Current.isSDKInited ? Device.Model : "";

    public static string GetDeviceSystemInfo() => Current.isSDKInited ? Device.SystemName : "";

    /// <summary>The device's total memory in MB.</summary>
    public static int GetDeviceMemeryInfo() => Current.isSDKInited ? Device.MemorySize : 0; // sic

    /// <summary>MB.</summary>
    public static string GetTotalAllocatedMemeryInfo() => Text(ProcessMemory.Used); // sic

    public static string GetReservedMemeryInfo() => GetTotalAllocatedMemeryInfo(); // sic

    /// <summary>Minutes.</summary>
    public static string GetRunningTime() => Text((App.Current.Clock.Time - Current.startTime) / 60, "F2");

    public static string GetLevelID() => Text(LevelManager.Instance.CurrentDupID);

    /// <summary>The player's position; empty if there is no player actor.</summary>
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

    /// <summary>Returns the captured errors, oldest first, and clears the buffer.</summary>
    public static string GetLogForNet() => Current.Errors.Take();

    public static void RemoveLogFile() => Current.Errors.Clear();

    // No-ops left from the earlier file-based reporting.

#pragma warning disable IDE0060
    public static void AddLocalString(string s) { }
#pragma warning restore IDE0060

    public static void PrintToLocal() { }

    public static void EndContent() { }

    public static void TrySendToServer() { }

    public static void WriteToFile() { }

    public static void InitContent() { }

    public static string GetFileContentForNet() => "";

    /// <summary>Called at game start: resets the run timer and the error flag.</summary>
    internal static void Begin()
    {
        Current.startTime = App.Current.Clock.Time;
        GotError = false;
    }

    static void PostInfo()
    {
        var content = Current.Unsent;
        Current.Unsent = "";
        BackEnd.RunSigned(() => Current.Request = MakeReport(content).Post(PathManager.ReportToPHPPath), request =>
        {
            if (request.Error == "") return;
            // Keep the text for the next report, truncated to the error buffer's capacity.
            var unsent = content + Current.Unsent;
            Current.Unsent = unsent[Math.Max(0, unsent.Length - (maxLength * maxBlock))..];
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

        /// <summary>The content of the next report.</summary>
        public string Unsent = "";
        public WebRequest? Request;
        public bool GotError, isSDKInited;

        /// <summary>Seconds of game time.</summary>
        public float startTime;

        public string TempUUID => field ??= MakeId();

        static string MakeId()
        {
            var id = App.Current.Random.GetItems<char>("ABCDEF0123456789", 36);
            foreach (var index in (ReadOnlySpan<int>)[8, 13, 18, 23]) id[index] = '-';
            return new string(id);
        }
    }
}
