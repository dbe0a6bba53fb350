using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Script;

namespace Vorn.Core;

// Delegates for reading tables that are stored in Lua. All but the last bind to the same Lua function.
[ForScripts] public delegate string? LuaGetExlString(uint table, int key);

[ForScripts] public delegate int LuaGetExlInt(uint table, int key);

[ForScripts] public delegate uint LuaGetExlUInt(uint table, int key);

[ForScripts] public delegate float LuaGetExlFloat(uint table, int key);

[ForScripts] public delegate TableDataReq[]? LuaGetExlData(uint table, int key);

[ForScripts] public delegate TableDataReq[]? LuaGetExlDataByField(uint table, string[] fields, string[] values);

/// <summary>
/// Starts the Lua scripts, which implement the game's screens and feature logic, and exposes the Lua functions that C# code
/// calls. Main thread only.
/// </summary>
#pragma warning disable CA1001 // Destroy ends the runtime.
public sealed class LuaManager
#pragma warning restore CA1001
{
    const string startFunc = "lua_enter";

    readonly App app = App.Current;
    readonly TimeSpan callTimeout = TimeSpan.FromSeconds(Deployment.Current.LongestScriptCall);
    readonly TimeSpan startTimeout = TimeSpan.FromSeconds(Deployment.Current.LongestScriptStart);
    ScriptRuntime? luaSvr;
    BaseDelegate? onLoadFinish;

    enum LuaOption
    {
        Init,
        Reset,
        Destory, // sic
    }

    public static LuaManager Instance => Shared.Of<LuaManager>();

    // Each function is looked up on every access until it is found, then cached.

    public ScriptFunction? LuaMain => field ??= luaSvr?.FindFunction("main");

    public ScriptFunction? LuaGetItemName => field ??= luaSvr?.FindFunction("GetExlItemName");

    public ScriptFunction? LuaGetItemModel => field ??= luaSvr?.FindFunction("GetExlItemModel");

    public ScriptFunction? LuaGetItemModel2 => field ??= luaSvr?.FindFunction("GetExlItemModel2");

    public ScriptFunction? LuaGetItemQua => field ??= luaSvr?.FindFunction("GetExlItemQua");

    public ScriptFunction? LuaGetItemType => field ??= luaSvr?.FindFunction("GetExlItemType");

    public ScriptFunction? LuaGetItemFx1 => field ??= luaSvr?.FindFunction("GetExlItemFx1");

    public LuaGetExlString? LuaGetCommonExlString => field ??= ScriptBinding.ToLuaGetExlString(CommonGetExlData);

    public LuaGetExlInt? LuaGetCommonExlInt => field ??= ScriptBinding.ToLuaGetExlInt(CommonGetExlData);

    public LuaGetExlUInt? LuaGetCommonExlUInt => field ??= ScriptBinding.ToLuaGetExlUInt(CommonGetExlData);

    public LuaGetExlFloat? LuaGetCommonExlFloat => field ??= ScriptBinding.ToLuaGetExlFloat(CommonGetExlData);

    public LuaGetExlData? LuaGetCommonExlData => field ??= ScriptBinding.ToLuaGetExlData(CommonGetExlData);

    public LuaGetExlDataByField? LuaGetCommonGetExlDataByField =>
        field ??= ScriptBinding.ToLuaGetExlDataByField(luaSvr?.FindFunction("CommonGetExlDataByField"));

    internal ScriptRuntime? Runtime => luaSvr;

    ScriptFunction? CommonGetExlData => luaSvr?.FindFunction("CommonGetExlData");

    /// <summary>Creates the runtime on the first call. <paramref name="loadFinish"/> is called in a later frame.</summary>
    public void Init(BaseDelegate loadFinish)
    {
        onLoadFinish = loadFinish;
        if (luaSvr != null) return;
        luaSvr = new ScriptRuntime(new ScriptOptions
        {
            Read = LoadLUAFile,
            Print = app.Log.Info,
            Report = app.Log.Error,
            CallTimeout = callTimeout,
        });
        ScriptBinding.AddTo(luaSvr);
        MainUpdate.Instance.Delay(0, luaSvrInitFinsh);
    }

    public void luaSvrInitFinsh() => onLoadFinish?.Invoke(); // sic

    public void Start()
    {
        NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.LuaStart);
        Guard(startTimeout, runtime => runtime.RunScript(startFunc));
    }

    public void StartMain() => CallMain(LuaOption.Init, startTimeout);

    /// <summary>Resets the scripts' state without reloading them.</summary>
    public void Reset()
    {
        NetworkEventManager.Instance.ResetLuaEvent();
        CallMain(LuaOption.Reset, startTimeout);
    }

    public void Destroy()
    {
        CallMain(LuaOption.Destory, callTimeout);
        // Defer disposal if this call came from a running script.
        if (luaSvr is { IsBusy: true }) app.Post(luaSvr.Dispose);
        else luaSvr?.Dispose();
        luaSvr = null;
        Shared.Forget<LuaManager>();
    }

    public void GC() => luaSvr?.Collect();

    public void DoString(string text) => Guard(callTimeout, runtime => runtime.Run(text, "text"));

    /// <summary>Returns a global Lua table, or null if there is none of that name.</summary>
    public ScriptTable? GetLua(string name) => luaSvr?.FindTable(name);

    public byte[]? LoadLUAFile(string name) =>
        LoadController.Instance.LoadLuaSyn(PathManager.GetLuaFile(name, withExtName: false));

    void CallMain(LuaOption option, TimeSpan timeout) => Guard(timeout, _ => LuaMain?.Call((int)option));

    /// <summary>Runs a call with a timeout. Script errors are logged rather than thrown.</summary>
    void Guard(TimeSpan timeout, Action<ScriptRuntime> call)
    {
        if (luaSvr is not { } runtime) return;
        runtime.CallTimeout = timeout;
        try
        {
            call(runtime);
        }
        catch (ScriptError e)
        {
            app.Log.Error(e.Message);
        }
        finally
        {
            runtime.CallTimeout = callTimeout;
        }
    }
}
