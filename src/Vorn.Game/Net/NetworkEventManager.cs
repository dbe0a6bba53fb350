using CusProtobuf;
using Vorn.Core;
using Vorn.Script;

namespace Vorn.Net;

/// <summary>
/// Who wants which message. Framework handlers come first and decode the body themselves; script handlers find it in a
/// buffer. A body is theirs only until they return. Main thread only.
/// </summary>
public sealed class NetworkEventManager
{
    readonly HandlerTable<int, BaseDelegate<int, byte[]>> csEventDict = new();
    readonly HandlerTable<int, BaseDelegate<int, ByteArray>> luaEventDict = new();
    readonly ByteArray luaByteArray = new();

    [ForScripts]
    public static NetworkEventManager Instance => Shared.Of<NetworkEventManager>();

    /// <summary>The framework's own.</summary>
    internal IEnumerable<Delegate> Handlers => csEventDict.All;

    public void Init() { }

    public void RegisterEventHandler(EProtocol id, BaseDelegate<int, byte[]> handler) => csEventDict.Add((int)id, handler);

    public void RegisterEventHandler(int id, BaseDelegate<int, byte[]> handler) => csEventDict.Add(id, handler);

    [ForScripts]
    public void RegisterEventHandler(int id, BaseDelegate<int, ByteArray> handler) => luaEventDict.Add(id, handler);

    public void RemoveEventHandler(EProtocol id, BaseDelegate<int, byte[]> handler) => csEventDict.Remove((int)id, handler);

    public void RemoveEventHandler(int id, BaseDelegate<int, byte[]> handler) => csEventDict.Remove(id, handler);

    [ForScripts]
    public void RemoveEventHandler(int id, BaseDelegate<int, ByteArray> handler) => luaEventDict.Remove(id, handler);

    public void InvokeCallBack(int id, byte[] body)
    {
        foreach (var handler in csEventDict[id]) handler(id, body);
        foreach (var handler in luaEventDict[id])
        {
            luaByteArray.SetData(body);
            handler(id, luaByteArray);
        }
    }

    /// <summary>Sends what a script has encoded; no buffer stands for no body.</summary>
    [ForScripts]
    public void PostNetworkEvent(int id, ByteArray? body) =>
        NetworkManager.Instance.SendMessageToServer(new PackageForSend(id, body?.Data));

    public void Reset()
    {
        csEventDict.Clear();
        luaEventDict.Clear();
    }

    /// <summary>As when the scripts start anew.</summary>
    public void ResetLuaEvent() => luaEventDict.Clear();

    public void Destory() // sic
    {
        Reset();
        Shared.Forget<NetworkEventManager>();
    }
}
