using CusProtobuf;

namespace Vorn.Server;

/// <summary>Broadcasts chat to the sender's realm, and sends recent history to players who enter the game.</summary>
sealed class Chat
{
    /// <summary>The only channel. The history sent on entry must stay bounded, so clients can't create others.</summary>
    const int WorldChannel = 2;

    const int MaxTextLength = 200;
    const int HistoryLength = 50;

    /// <summary>More than anybody types. A flood of lines would delay every other message to the clients.</summary>
    const int LinesPerSecond = 1, Burst = 10;

    /// <summary>For a realm as a whole, so that a sender gains nothing from many accounts.</summary>
    const int RealmLinesPerSecond = 10, RealmBurst = 50;

    // By realm.
    readonly Dictionary<int, Queue<PChatMsg>> history = [];
    readonly Dictionary<int, RateLimiter> realmLimits = [];

    // By account: a player who selects a role again, or signs in again, gets no new burst.
    readonly Dictionary<long, RateLimiter> limits = [];
    readonly Dictionary<string, Action<Player>> commands = new(StringComparer.OrdinalIgnoreCase);
    readonly Voices voices;
    readonly Sessions sessions;
    readonly TimeProvider time;

    public Chat(Routes routes, Entrance entrance, Sessions sessions, TimeProvider time)
    {
        this.sessions = sessions;
        this.time = time;
        voices = new Voices(routes);
        entrance.Entered += SendHistory;
        routes.On<ChannelChatReq>(Receive);
    }

    /// <summary>A line that reads "/name" runs the command for its sender, and is not broadcast.</summary>
    public void OnCommand(string name, Action<Player> run) => commands.Add($"/{name}", run);

    void Receive(Player player, ChannelChatReq message)
    {
        var text = message.content?.text?.Trim() ?? "";
        if (message.channelType != WorldChannel || text.Length > MaxTextLength) return;
        if (!TryCount(limits, player.Session.Account, LinesPerSecond, Burst)) return;
        if (commands.TryGetValue(text, out var command)) command(player);
        else if (!TryCount(realmLimits, player.Session.Realm, RealmLinesPerSecond, RealmBurst)) return;
        // Only the text or the recording is taken: the other fields from the client aren't validated.
        else if (text != "") Broadcast(player, new PChatContent { text = text });
        else if (voices.Store(player.Session.Realm, message.content?.voiceData ?? []) is { } voice) Broadcast(player, voice);
    }

    bool TryCount<T>(Dictionary<T, RateLimiter> all, T key, int perSecond, int burst) where T : notnull
    {
        if (!all.TryGetValue(key, out var limit)) all[key] = limit = new RateLimiter(time, perSecond, burst);
        return limit.TryNext();
    }

    void Broadcast(Player player, PChatContent content)
    {
        var role = player.Role;
        var line = new PChatMsg
        {
            sender = new PPlayerInfo { playerId = role.Id, nick = role.Name, roleType = role.Career, lvl = role.Level },
            sendTime = (int)time.GetUtcNow().ToUnixTimeSeconds(),
            content = content,
        };
        var realm = player.Session.Realm;
        if (!history.TryGetValue(realm, out var recent)) history[realm] = recent = [];
        recent.Enqueue(line);
        if (recent.Count > HistoryLength) voices.Remove(recent.Dequeue().content);
        var broadcast = new ChannelChatMsgRsp { channelType = WorldChannel };
        broadcast.msgList.Add(line);
        foreach (var other in sessions.Players.Where(other => other.Session.Realm == realm)) other.Send(broadcast);
    }

    void SendHistory(Player player)
    {
        if (!history.TryGetValue(player.Session.Realm, out var recent)) return;
        var response = new ChannelChatMsgRsp { channelType = WorldChannel };
        response.msgList.AddRange(recent);
        player.Send(response);
    }
}
