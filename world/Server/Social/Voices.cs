using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// The recordings of voice messages, which clients fetch when a player wants to listen. A recording stays in memory for as long
/// as its line is in the chat's history.
/// </summary>
sealed class Voices
{
    /// <summary>AMR-NB at 5.15 kbit/s.</summary>
    const int FrameBytes = 14, BytesPerSecond = 50 * FrameBytes;

    const int MaxSeconds = 30, NotFound = 1;

    readonly Dictionary<string, (int Realm, byte[] Frames)> recordings = [];

    public Voices(Routes routes) => routes.On<GetVoiceDataReq>(Send);

    /// <summary>Returns the content of a chat line that refers to the recording; null if its size is out of range.</summary>
    public PChatContent? Store(int realm, byte[] frames)
    {
        var seconds = frames.Length / BytesPerSecond;
        if (seconds is < 1 or > MaxSeconds || frames.Length % FrameBytes != 0) return null;
        // The name becomes a file name on other clients, so it is never the sender's choice.
        var name = Guid.NewGuid().ToString("N");
        recordings[name] = (realm, frames);
        return new PChatContent { voiceGuid = name, voiceDura = seconds };
    }

    public void Remove(PChatContent? content) => recordings.Remove(content?.voiceGuid ?? "");

    void Send(Player player, GetVoiceDataReq message)
    {
        var isKnown = recordings.TryGetValue(message.voiceGuid ?? "", out var recording)
            && recording.Realm == player.Session.Realm;
        player.Send(isKnown
            ? new GetVoiceDataRsp { voiceGuid = message.voiceGuid, voiceData = recording.Frames }
            : new GetVoiceDataRsp { voiceGuid = message.voiceGuid, errCode = NotFound });
    }
}
