using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>
/// The other players that this client displays or could display, and those of them that it hides. The server is sent both lists,
/// but only when the number of players changes.
/// </summary>
sealed class ViewList
{
    readonly List<uint> onlinePlayerList = new(10), hiddenPlayerList = new(10);
    int lastOnlinePlayerCount;
    bool isStale;

    public int Count => onlinePlayerList.Count;

    public bool Contains(uint uid) => onlinePlayerList.Contains(uid);

    public void Add(uint uid)
    {
        if (Contains(uid)) return;
        onlinePlayerList.Add(uid);
        Report();
    }

    public void SetHidden(uint uid, bool hidden)
    {
        if (!Contains(uid)) return;
        if (!hidden) hiddenPlayerList.Remove(uid);
        else if (!hiddenPlayerList.Contains(uid)) hiddenPlayerList.Add(uid);
        Report();
    }

    /// <summary>Sends no report, so that several removals share one.</summary>
    public void Remove(uint uid)
    {
        onlinePlayerList.Remove(uid);
        hiddenPlayerList.Remove(uid);
    }

    public void Clear()
    {
        onlinePlayerList.Clear();
        hiddenPlayerList.Clear();
        lastOnlinePlayerCount = 0;
        isStale = false;
    }

    public void Report()
    {
        if (Count != lastOnlinePlayerCount) Send();
    }

    /// <summary>The connection was lost: listed players may have left unnoticed, and the server may have lost the list.</summary>
    public void MarkStale() => isStale = true;

    /// <summary>After a reconnection, frees the slots of players that the server did not announce again.</summary>
    public void RemoveStale(ActorCollection actors)
    {
        if (!isStale) return;
        isStale = false;
        foreach (var uid in onlinePlayerList.ToArray())
        {
            if (actors[uid]?.ActData is not OnLinePlayerData { IsPlayer: false }) Remove(uid);
        }
        Send();
    }

    void Send()
    {
        lastOnlinePlayerCount = Count;
        var request = new ClientViewListReq();
        request.playerUids.AddRange(onlinePlayerList);
        request.hideUids.AddRange(hiddenPlayerList);
        NetworkManager.Instance.Send(EProtocol.ClientViewListReq, request);
    }
}
