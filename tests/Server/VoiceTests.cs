using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class VoiceTests
{
    const int Second = 700;

    static ChannelChatReq Line(PChatContent content) => new() { channelType = 2, content = content };

    [Fact]
    public async Task A_voice_of_a_valid_size_is_served_to_its_realm_while_it_is_in_the_history()
    {
        await using var server = await TestServer.Start();
        var (mira, stranger) = (await server.Play("Mira", "云清歌"), await server.Play("Ann", "白若兰", realm: 2));
        foreach (var size in new[] { Second - 14, Second + 1, 31 * Second, 30 * Second })
        {
            mira.Send(Line(new PChatContent { voiceGuid = "../evil", voiceDura = 5, voiceData = new byte[size] }));
        }
        var voice = (await mira.Receive<ChannelChatMsgRsp>()).msgList[0].content!;
        Assert.Equal((30, 0), (voice.voiceDura, voice.voiceData?.Length ?? 0));
        Assert.Matches("^[0-9a-f]{32}$", voice.voiceGuid);

        var request = new GetVoiceDataReq { voiceGuid = voice.voiceGuid };
        Assert.Equal(30 * Second, (await mira.Request<GetVoiceDataRsp>(request)).voiceData!.Length);
        Assert.Equal(1, (await stranger.Request<GetVoiceDataRsp>(request)).errCode);
        for (var i = 0; i < 50; i++) await mira.Request<ChannelChatMsgRsp>(Line(new PChatContent { text = "hi" }));
        Assert.Equal(1, (await mira.Request<GetVoiceDataRsp>(request)).errCode);
    }
}
