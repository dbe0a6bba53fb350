using CusProtobuf;

namespace Vorn.Server;

/// <summary>What players say to all others of their realm. Whoever comes later gets the last lines.</summary>
sealed class Chat
{
    const int Longest = 200;
    const int Kept = 50;

    readonly Dictionary<(int Realm, int Channel), Queue<PChatMsg>> lines = [];
    readonly Sessions sessions;
    readonly TimeProvider time;

    public Chat(Routes routes, Entrance entrance, Sessions sessions, TimeProvider time)
    {
        this.sessions = sessions;
        this.time = time;
        entrance.Entered += ShowLast;
        routes.On<ChannelChatReq>(Say);
    }

    void Say(Player player, ChannelChatReq message)
    {
        var text = message.content?.text?.Trim() ?? "";
        if (text == "" || text.Length > Longest) return;
        var role = player.Role;
        var line = new PChatMsg
        {
            sender = new PPlayerInfo { playerId = role.Id, nick = role.Name, roleType = role.Career, lvl = role.Level },
            sendTime = (int)time.GetUtcNow().ToUnixTimeSeconds(),
            // Nobody has checked what else the client may have put into it.
            content = new PChatContent { text = text },
        };
        var channel = (player.Session.Realm, message.channelType);
        if (!lines.TryGetValue(channel, out var last)) lines[channel] = last = [];
        last.Enqueue(line);
        if (last.Count > Kept) last.Dequeue();
        var news = new ChannelChatMsgRsp { channelType = message.channelType };
        news.msgList.Add(line);
        foreach (var other in sessions.Players.Where(other => other.Session.Realm == player.Session.Realm)) other.Send(news);
    }

    void ShowLast(Player player)
    {
        foreach (var ((realm, channel), last) in lines)
        {
            if (realm != player.Session.Realm) continue;
            var answer = new ChannelChatMsgRsp { channelType = channel };
            answer.msgList.AddRange(last);
            player.Send(answer);
        }
    }
}
