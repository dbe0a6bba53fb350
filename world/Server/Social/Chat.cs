using CusProtobuf;

namespace Vorn.Server;

/// <summary>Broadcasts chat to the sender's realm, and sends recent history to players who enter the game.</summary>
sealed class Chat
{
    const int MaxTextLength = 200;
    const int HistoryLength = 50;

    readonly Dictionary<(int Realm, int Channel), Queue<PChatMsg>> history = [];
    readonly Sessions sessions;
    readonly TimeProvider time;

    public Chat(Routes routes, Entrance entrance, Sessions sessions, TimeProvider time)
    {
        this.sessions = sessions;
        this.time = time;
        entrance.Entered += SendHistory;
        routes.On<ChannelChatReq>(Broadcast);
    }

    void Broadcast(GameRun player, ChannelChatReq message)
    {
        var text = message.content?.text?.Trim() ?? "";
        if (text == "" || text.Length > MaxTextLength) return;
        var role = player.Role;
        var line = new PChatMsg
        {
            sender = new PPlayerInfo { playerId = role.Id, nick = role.Name, roleType = role.Career, lvl = role.Level },
            sendTime = (int)time.GetUtcNow().ToUnixTimeSeconds(),
            // Copy only the text: the other fields from the client aren't validated.
            content = new PChatContent { text = text },
        };
        var channel = (player.Session.Realm, message.channelType);
        if (!history.TryGetValue(channel, out var recent)) history[channel] = recent = [];
        recent.Enqueue(line);
        if (recent.Count > HistoryLength) recent.Dequeue();
        var broadcast = new ChannelChatMsgRsp { channelType = message.channelType };
        broadcast.msgList.Add(line);
        foreach (var other in sessions.Players.Where(other => other.Session.Realm == player.Session.Realm)) other.Send(broadcast);
    }

    void SendHistory(GameRun player)
    {
        foreach (var ((realm, channel), recent) in history)
        {
            if (realm != player.Session.Realm) continue;
            var response = new ChannelChatMsgRsp { channelType = channel };
            response.msgList.AddRange(recent);
            player.Send(response);
        }
    }
}
