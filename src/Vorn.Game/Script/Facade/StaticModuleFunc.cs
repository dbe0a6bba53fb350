using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// The static facade through which Lua calls the game's managers. This file covers data files and player preferences; the
/// other partial files cover one subject each.
/// </summary>
public static partial class StaticModuleFunc
{
    static FacadeState State => Shared.Of<FacadeState>();

    public static void Init() { }

    /// <summary>Drops the scripts' pending file requests.</summary>
    public static void Reset() => State.BytesRequestQueue.Clear();

    /// <summary>Loads a message descriptor file. The buffer is valid only during the callback.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void GetProtoPBBytes(string fileName, BaseDelegate<string, ByteArray>? callback)
    {
        var path = PathManager.GetPBFile(fileName, withExtName: false);
        State.BytesRequestQueue.Enqueue(new LuaBytesRequest(fileName, path, callback));
        LoadController.Instance.LoadTextFileAsset(path, BytesLoaded, ResExtType.Proto, bDecrypt: false);
    }

    /// <summary>Loads a table file. The buffer is valid only during the callback.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void GetExlContentBytes(string fileName, BaseDelegate<string, ByteArray>? callback)
    {
        var path = PathManager.ExcelPath(fileName, withExtName: false);
        State.BytesRequestQueue.Enqueue(new LuaBytesRequest(fileName, path, callback));
        ExlDataManger.Instance.RequestExlData(new ExlDataRequest(path, BytesLoaded));
    }

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static TableDataReq CreateTableDataReq() => TableManager.Instance.GetTableDataReq();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetTableFieldNum(uint mapId, int fieldNum) => TableManager.Instance.SetTableFieldNum(mapId, fieldNum);

    /// <param name="valueType">1 integer, 2 float, 3 string; any other value stores nothing.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetLocalInfo(int valueType, string key, object? value)
    {
        var preferences = App.Current.Preferences;
        switch (valueType)
        {
            case 1: preferences.SetInt(key, (int)ToNumber(value)); break;
            case 2: preferences.SetFloat(key, (float)ToNumber(value)); break;
            case 3: preferences.SetString(key, $"{value}"); break;
        }
    }

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetLocalInfo2(int valueType, string key, float value) => SetLocalInfo(valueType, key, value);

    /// <returns>Null if nothing is stored under the key.</returns>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static object? GetLocalInfo(int valueType, string key)
    {
        var preferences = App.Current.Preferences;
        if (!preferences.Has(key)) return null;
        return valueType switch
        {
            1 => preferences.GetInt(key),
            2 => preferences.GetFloat(key),
            3 => preferences.GetString(key),
            _ => null,
        };
    }

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string GetPlayerPrefs(string key) => App.Current.Preferences.GetString(key);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetPlayerPrefs(string key, string value) => App.Current.Preferences.SetString(key, value);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void DoLuaString(string text) => LuaManager.Instance.DoString(text);

    /// <summary>Sets the single callback that receives each log entry: its kind, and its text with the stack trace.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void AddDebugLogCallback(BaseDelegate<int, string>? callback) => CustomDebug.LogCallBack = callback;

    /// <summary>Invokes the callbacks waiting for this file, in request order.</summary>
    static void BytesLoaded(string path, object? content)
    {
        var (requests, buffer) = (State.BytesRequestQueue, State.ByteArray);
        // Requests added by a callback are left in the queue until their own load completes.
        for (var left = requests.Count; left > 0 && requests.TryDequeue(out var request); left--)
        {
            if (request.RelatePath != path)
            {
                requests.Enqueue(request);
                continue;
            }
            // Refilled every time: the previous callback may have read from the buffer, or received another file in it.
            buffer.SetData(content as byte[]);
            request.Callback?.Invoke(request.FileName, buffer);
        }
    }

    static double ToNumber(object? value) =>
        value is IConvertible number ? Convert.ToDouble(number, System.Globalization.CultureInfo.InvariantCulture) : 0;

    readonly record struct LuaBytesRequest(string FileName, string RelatePath, BaseDelegate<string, ByteArray>? Callback);

    sealed class FacadeState
    {
        public readonly Queue<LuaBytesRequest> BytesRequestQueue = [];
        public readonly ByteArray ByteArray = new();
        public readonly FontCharacters Characters = new();
    }
}
