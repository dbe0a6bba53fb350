using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>
/// The other players that this client displays or could display, and those of them that it hides. The server is sent both lists,
/// but only when the number of players changes.
/// </summary>
sealed class ViewList
{
    readonly List<uint> onLineplayerList = new(10), onHideLineplayerList = new(10);
    int lastOnLineplayerCount;
    bool isStale;

    public int Count => onLineplayerList.Count;

    public bool Contains(uint uid) => onLineplayerList.Contains(uid);

    public void Add(uint uid)
    {
        if (Contains(uid)) return;
        onLineplayerList.Add(uid);
        Report();
    }

    public void SetHidden(uint uid, bool hidden)
    {
        if (!Contains(uid)) return;
        if (!hidden) onHideLineplayerList.Remove(uid);
        else if (!onHideLineplayerList.Contains(uid)) onHideLineplayerList.Add(uid);
        Report();
    }

    /// <summary>Sends no report, so that several removals share one.</summary>
    public void Remove(uint uid)
    {
        onLineplayerList.Remove(uid);
        onHideLineplayerList.Remove(uid);
    }

    public void Clear()
    {
        onLineplayerList.Clear();
        onHideLineplayerList.Clear();
        lastOnLineplayerCount = 0;
        isStale = false;
    }

    public void Report()
    {
        if (Count != lastOnLineplayerCount) Send();
    }

    /// <summary>The connection was lost: listed players may have left unnoticed, and the server may have lost the list.</summary>
    public void MarkStale() => isStale = true;

    /// <summary>After a reconnection, frees the slots of players that the server did not announce again.</summary>
    public void RemoveStale(ActorCollection actors)
    {
        if (!isStale) return;
        isStale = false;
        foreach (var uid in onLineplayerList.ToArray())
        {
            if (actors[uid]?.ActData is not OnLinePlayerData { IsPlayer: false }) Remove(uid);
        }
        Send();
    }

    void Send()
    {
        lastOnLineplayerCount = Count;
        var request = new ClientViewListReq();
        request.playerUids.AddRange(onLineplayerList);
        request.hideUids.AddRange(onHideLineplayerList);
        NetworkManager.Instance.Send(EProtocol.ClientViewListReq, request);
    }
}
