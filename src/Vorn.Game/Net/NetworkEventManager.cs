using CusProtobuf;
using Vorn.Core;
using Vorn.Script;

namespace Vorn.Net;

/// <summary>
/// Dispatches messages to handlers by id. C# handlers run first and decode the body themselves; Lua handlers receive it in a
/// shared buffer. The body is valid only until the handler returns. Main thread only.
/// </summary>
public sealed class NetworkEventManager
{
    readonly HandlerTable<int, BaseDelegate<int, byte[]>> csEventDict = new();
    readonly HandlerTable<int, BaseDelegate<int, ByteArray>> luaEventDict = new();
    readonly ByteArray luaByteArray = new();

    [ForScripts]
    public static NetworkEventManager Instance => Shared.Of<NetworkEventManager>();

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

    /// <summary>Sends a message encoded by a script. A null body sends an empty message.</summary>
    [ForScripts]
    public void PostNetworkEvent(int id, ByteArray? body) =>
        NetworkManager.Instance.SendMessageToServer(new PackageForSend(id, body?.Data));

    public void Reset()
    {
        csEventDict.Clear();
        luaEventDict.Clear();
    }

    /// <summary>Removes all Lua handlers, for example when the scripts restart.</summary>
    public void ResetLuaEvent() => luaEventDict.Clear();

    public void Destory() // sic
    {
        Reset();
        Shared.Forget<NetworkEventManager>();
    }
}
