/*
 * Checks the life of a voice message: the server accepts it by size, announces it without its
 * data, and hands the data out on request. Chat lines go in through Line, and the local function
 * Ask fetches the voice by the id that the server gave it.
 */
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class VoiceTests
{
    /// <summary>
    /// The number of bytes in one second of voice, from which the server works out the duration.
    /// </summary>
    const int Second = 700;

    static ChannelChatReq Line(PChatContent content) => new() { channelType = 2, content = content };

    [Fact]
    public async Task A_voice_of_a_valid_size_is_served_to_its_realm_while_it_is_in_the_history()
    {
        using var stage = new MapStage();
        var mira = await stage.Join("Mira");
        var stranger = await stage.Join("Ann", realm: 2);
        // Only the last size passes: 686 bytes are less than a second, 701 are one byte too many,
        // and 31 seconds are too long.
        foreach (var size in new[] { Second - 14, Second + 1, 31 * Second, 30 * Second })
        {
            mira.Request(Line(new PChatContent { voiceGuid = "../evil", voiceDura = 5, voiceData = new byte[size] }));
        }
        var voice = Assert.Single(Assert.Single(mira.All<ChannelChatMsgRsp>()).msgList).content!;
        // The claimed duration of 5 gives way to 21000 / 700 = 30, and the claimed id to one of 32
        // hexadecimal digits.
        Assert.Equal((30, 0), (voice.voiceDura, voice.voiceData?.Length ?? 0));
        Assert.Matches("^[0-9a-f]{32}$", voice.voiceGuid);

        Assert.Equal(30 * Second, Ask(mira).voiceData!.Length);
        Assert.Equal(1, Ask(stranger).errCode);
        // Fifty further lines push the voice out of the history, and its data goes with it.
        for (var i = 0; i < 50; i++)
        {
            stage.Wait(1);
            mira.Request(Line(new PChatContent { text = "hi" }));
        }
        Assert.Equal(1, Ask(mira).errCode);

        GetVoiceDataRsp Ask(RecordingClient client)
        {
            client.Request(new GetVoiceDataReq { voiceGuid = voice.voiceGuid });
            return client.Last<GetVoiceDataRsp>();
        }
    }
}
