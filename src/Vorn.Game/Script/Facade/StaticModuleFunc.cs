using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// What the scripts call that belongs to no object: one name for each wish, whoever fulfils it. This file has data and the
/// settings of the player; the others stand beside it by subject.
/// </summary>
public static partial class StaticModuleFunc
{
    static FacadeState State => Shared.Of<FacadeState>();

    public static void Init() { }

    /// <summary>What the scripts still wait for is forgotten.</summary>
    public static void Reset() => State.BytesRequestQueue.Clear();

    /// <summary>Hands over the descriptions of messages. The buffer is the callback's until it returns.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void GetProtoPBBytes(string fileName, BaseDelegate<string, ByteArray>? callback)
    {
        var path = PathManager.GetPBFile(fileName, withExtName: false);
        State.BytesRequestQueue.Enqueue(new LuaBytesRequest(fileName, path, callback));
        LoadController.Instance.LoadTextFileAsset(path, BytesLoaded, ResExtType.Proto, bDecrypt: false);
    }

    /// <summary>Hands over a table's file. The buffer is the callback's until it returns.</summary>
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

    /// <param name="valueType">1 an integer, 2 a float, 3 a text; others store nothing.</param>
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

    /// <returns>None when nothing was stored under the key.</returns>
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

    /// <summary>Gets every line of the log, as its kind and its text with the trace. There is one such callback.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void AddDebugLogCallback(BaseDelegate<int, string>? callback) => CustomDebug.LogCallBack = callback;

    /// <summary>Answers all that wait for the file, in the order in which they asked.</summary>
    static void BytesLoaded(string path, object? content)
    {
        var (requests, buffer) = (State.BytesRequestQueue, State.ByteArray);
        buffer.SetData(content as byte[]);
        // A callback may ask for more; that waits for its own file.
        for (var left = requests.Count; left > 0 && requests.TryDequeue(out var request); left--)
        {
            if (request.RelatePath == path) request.Callback?.Invoke(request.FileName, buffer);
            else requests.Enqueue(request);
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
