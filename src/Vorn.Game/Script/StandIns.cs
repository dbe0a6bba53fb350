using System.Text.Json;
using Vorn.Engine;
using Vorn.Net;

// What of scripts, host and web back end the core and the session call, until they are built: no script runs.
namespace Vorn.Core;

public sealed class LuaManager
{
    public static LuaManager Instance => Shared.Of<LuaManager>();

    public void Init(BaseDelegate loadFinish) => MainUpdate.Instance.Delay(0, () => loadFinish());

    public void Start() => NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.LuaStart);

    /// <summary>The scripts would show their login view now.</summary>
    public void StartMain() => NotificationManager.Instance.PostCommand(NoticeCommand.LOGIN_VIEW_LOAD_COMPLETE);

    /// <summary>The scripts begin anew.</summary>
    public void Reset()
    {
        NetworkEventManager.Instance.ResetLuaEvent();
        StartMain();
    }

    public void Destroy() => Shared.Forget<LuaManager>();

    public void GC() { }

    public LuaTable? GetLua(string name) => null;
}

/// <summary>A global table of the scripts.</summary>
public sealed class LuaTable
{
    public void Call(string function) { }
}

public sealed class TimeManager
{
    public static TimeManager Instance => Shared.Of<TimeManager>();

    /// <summary>The server's zone, in seconds east of Greenwich. It outlives the manager.</summary>
    public static long TimeZone
    {
        get => Shared.Of<ServerZone>().Seconds;
        set => Shared.Of<ServerZone>().Seconds = value;
    }

    /// <summary>Milliseconds.</summary>
    public long NowTime => Help.GetCurrentTimeStamp();

    public void Init() { }

    public void Destroy() => Shared.Forget<TimeManager>();

    sealed class ServerZone
    {
        public long Seconds;
    }
}

public sealed class FuncManager
{
    public static FuncManager Instance => Shared.Of<FuncManager>();

    public void Init() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<FuncManager>();
}

public sealed class WorshipManager
{
    public static WorshipManager Instance => Shared.Of<WorshipManager>();

    public void Init() { }

    public void Destroy() => Shared.Forget<WorshipManager>();
}

public sealed class UserDataManager
{
    public static UserDataManager Instance => Shared.Of<UserDataManager>();

    /// <summary>The role that is signed in.</summary>
    public long DBID { get; set; }

    /// <summary>Proves to the server that a new connection goes on with an old one. Never logged.</summary>
    public string? Session { get; set; }
}

public enum LogLevel : byte
{
    None,
    Info,
    Warning,
    Exception,
    Error,
}

public static class CustomDebug
{
    public static BaseDelegate<object> Log => static text => App.Current.Log.Info($"{text}");

    public static BaseDelegate<object> LogWarning => static text => App.Current.Log.Warning($"{text}");

    public static BaseDelegate<object> LogError => static text => App.Current.Log.Error($"{text}");

    public static void Init() { }

    public static void Log2File(string msg, LogLevel log_type) => (log_type == LogLevel.Error ? LogError : Log)(msg);
}

public static class Consult
{
    public static bool GotError => false;

    public static void SendToServer() { }

    /// <summary>MB.</summary>
    public static int GetDeviceMemeryInfo() => App.Current.Device.MemorySize; // sic
}

public sealed class InfoCollectionManager
{
    public static InfoCollectionManager Instance => Shared.Of<InfoCollectionManager>();

    /// <summary>The steps of the start-up that were reported.</summary>
    internal List<string> Points { get; } = [];

    public void SendPointInfo(string pointType) => Points.Add(pointType);

    public void GetServerScreen(string screenId) { }
}

/// <summary>Megabytes.</summary>
public sealed class MemoryData
{
    public float maxMemory { get; set; }
    public float totalMemory { get; set; }
    public float freeMemory { get; set; }
}

public static class NativeInterfaceHelp
{
    public static void CallNative(string method, string arg) => App.Current.Shell.Call(method, arg);

    /// <summary>The host gives no figures on the publisher's own platform.</summary>
    public static MemoryData? GetMemory() => null;

    public static string? GetLBVersionCode() =>
        App.Current.Shell.Call<string>("GetApplicationData", "PLAY_WHILE_DOWNLOADING_VERCODE");

    public static void OpenLBDownload() => CallNative("openDownload", "");

    public static void openApplicationMarket(string url) => CallNative("openApplicationMarket", url);
}

/// <summary>Takes the host's events.</summary>
public sealed class ReceiveNativeMessage : Component
{
    public void CallFromNative(string content)
    {
        using var message = JsonDocument.Parse(content);
        var name = message.RootElement.GetProperty("msgName").GetString();
        if (name == "SCREEN_ADAPATION") // sic
        {
            var height = message.RootElement.GetProperty("data").GetProperty("height").GetInt32();
            if (Config.bannerHeight < 1) MainUpdate.Instance.RefreshScreenSetting(height);
            return;
        }
        NotificationManager.Instance.PostMessage(ENotificationInfo.CallFromNative, content);
        if (name is "INIT_CALLBACK" or "SDK_INIT_SUCCESS_CALLBACK") StartResServerUpdate();
        if (name == "INIT_FAILURE") GiveUp();
    }

    protected override void OnCreated() => App.Shell.Receiver = CallFromNative;

    protected override void OnDestroyed() => App.Shell.Receiver = null;

    static void StartResServerUpdate()
    {
        var main = MainUpdate.Instance;
        if (main.IsGameInited()) main.StartResServerUpdate();
        else main.SetDelayStartResServerUpdate();
    }

    static void GiveUp()
    {
        CustomDebug.LogError("SDK初始化失败,关闭游戏");
        MainUpdate.Instance.Destroy();
        App.Current.Quit();
    }
}

public static class StaticModuleFunc
{
    public static void Reset() { }
}
