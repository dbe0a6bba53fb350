/*
 * Sends recorded speech from one client's voice chat to another's and compares what the receiver
 * plays with the source. OpenChat joins a client with fake audio devices, and Speak holds its
 * speak button with pointer events. Envelope and Correlation reduce both sounds to loudness
 * curves, since a speech codec doesn't keep exact samples. The second test covers an unavailable
 * codec and a received voice name that points outside its folder.
 */
using System.Runtime.InteropServices;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Engine.Platform.Media;

namespace Vorn.World.Tests;

public sealed class VoiceChatTests : IDisposable
{
    readonly WorldStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>speech.wav says "Meet me at the waterfall"; it was made with ffmpeg's source "flite".</summary>
    static short[] ReadSpeech()
    {
        var file = Path.Combine(SampleWorld.Root, "tests", "World", "speech.wav");
        // The output is bare 16-bit little-endian samples without a header, which is why the bytes
        // can be cast straight to short. No rate or channel count is given, so those of the file
        // pass through, and the test counts them as Speech.SampleRate samples per second.
        using var ffmpeg = Ffmpeg.Convert(["-i", file, "-f", "s16le", "-"]);
        return MemoryMarshal.Cast<byte, short>(ffmpeg.Finish()).ToArray();
    }

    /// <summary>The loudness of each 20 ms.</summary>
    static double[] Envelope(IEnumerable<float> samples, int perSecond) =>
        [.. samples.Chunk(perSecond / 50).Select(static block => Math.Sqrt(block.Average(static sample => sample * sample)))];

    /// <summary>
    /// Pearson correlation: 1 means the same shape, whatever the volume or offset. For {1, 2, 3}
    /// and {2, 4, 6} the sum is 2 + 0 + 2 = 4 and the root of 2 * 8 is 4, which gives 1. Both
    /// arrays must have the same length, because Zip stops at the shorter one while the divisor
    /// covers both in full.
    /// </summary>
    static double Correlation(double[] a, double[] b)
    {
        var (meanA, meanB) = (a.Average(), b.Average());
        return a.Zip(b, (x, y) => (x - meanA) * (y - meanB)).Sum()
            / Math.Sqrt(a.Sum(x => (x - meanA) * (x - meanA)) * b.Sum(y => (y - meanB) * (y - meanB)));
    }

    GameClient OpenChat(string name, Func<AppSetup> platform)
    {
        var client = stage.Join(name, platform: platform);
        client.Run(static () => LuaManager.Instance.DoString("require('pages/chat').open()"));
        client.WaitForPanel("chat_view");
        return client;
    }

    void Speak(GameClient client, double seconds, bool slidesAway = false)
    {
        var area = client.Get(static () => Panels.Bounds("chat_view", "speak"));
        var (x, y) = ((area.Min.X + area.Max.X) / 2, (area.Min.Y + area.Max.Y) / 2);
        client.Push(new WindowEvent(WindowEventKind.PointerPressed, x, y));
        stage.Wait(seconds);
        // The assignment changes y itself, so the release below also happens 200 pixels away from
        // the button's centre. The step in between lets the move be handled first.
        if (slidesAway) client.Push(new WindowEvent(WindowEventKind.PointerMoved, x, y += 200));
        stage.Step();
        client.Push(new WindowEvent(WindowEventKind.PointerReleased, x, y));
        stage.Wait(0.5);
    }

    [Fact]
    public void Speech_reaches_another_client_and_is_played_there()
    {
        var (speech, speaker) = (ReadSpeech(), new RecordingAudio());
        var mira = OpenChat("Mira", () => new AppSetup { Microphone = new FakeMicrophone(speech) });
        var bo = OpenChat("Bo", () => new AppSetup { Audio = speaker });
        List<PChatMsg> lines = [];
        bo.On<ChannelChatMsgRsp>(response => lines.AddRange(response.msgList));
        // Of these three recordings, the first is too short and the second slides away, so just
        // the last one may arrive; its 2.2 seconds are reported as 2.
        Speak(mira, 0.3);
        Speak(mira, 1.5, slidesAway: true);
        Speak(mira, 2.2);
        Assert.Equal(2, Assert.Single(lines).content!.voiceDura);

        bo.Tap("chat_cell_voice", "bubble");
        speaker.Samples.Clear();
        stage.Wait(2.5);
        var said = Envelope(speech.Select(static sample => sample / Pcm.FullScale), Speech.SampleRate);
        // The mixer's samples are interleaved, so the rate is multiplied by the channels to keep
        // each block at 20 ms, in step with the other curve.
        var heard = Envelope(speaker.Samples, AudioMixer.SampleRate * AudioMixer.Channels);
        // Playback starts a little late, so the best of 25 shifts counts, from 0 to 24 blocks or
        // 480 ms. The slice throws if fewer than said.Length + 24 blocks were heard.
        Assert.InRange(Enumerable.Range(0, 25).Max(delay => Correlation(said, heard[delay..(delay + said.Length)])), 0.9, 1);

        // Playing again follows the new volume of sounds.
        bo.Run(static () => GameSetting.SFXVolume = 0.2f);
        stage.Wait(1);
        bo.Tap("chat_cell_voice", "bubble");
        speaker.Samples.Clear();
        stage.Wait(2.5);
        var quieter = Envelope(speaker.Samples, AudioMixer.SampleRate * AudioMixer.Channels);
        Assert.Equal(0.2, quieter.Max() / heard.Max(), 0.02);
        Assert.Empty(mira.Errors.Concat(bo.Errors));

        // Bo has no microphone.
        Speak(bo, 1.5);
        Speak(bo, 1.5);
        // Still the one line from Mira: neither of Bo's attempts sent anything, and the two
        // together give a single notice.
        Assert.Single(lines);
        Assert.Single(bo.Lines, static line => line.Text.Contains("no microphone"));
    }

    [Fact]
    public void A_voice_name_that_leaves_its_folder_is_refused_and_a_missing_codec_is_reported_once()
    {
        var setup = new AppSetup { Microphone = new FakeMicrophone([]), SpeechCodec = new NoCodec() };
        var mira = OpenChat("Mira", () => setup);
        Speak(mira, 1.5);
        Speak(mira, 1.5);
        Assert.Single(mira.Lines, static line => line.Text.Contains("libopencore"));
        Assert.Empty(mira.Errors);

        var line = new PChatMsg { sender = new PPlayerInfo { nick = "Eve" }, content = new() { voiceGuid = "../evil" } };
        mira.Receive(new ChannelChatMsgRsp { channelType = 2, msgList = { line } });
        stage.Wait(0.5);
        mira.Tap("chat_cell_voice", "bubble");
        Assert.Contains("'../evil' is refused", Assert.Single(mira.Errors));
    }

    /// <summary>
    /// Reports itself unavailable and throws from both methods what .NET throws when a native
    /// library can't be found.
    /// </summary>
    sealed class NoCodec : ISpeechCodec
    {
        public bool IsAvailable => false;

        public ISpeechEncoder CreateEncoder() => throw new DllNotFoundException();

        public short[] Decode(ReadOnlySpan<byte> frames) => throw new DllNotFoundException();
    }
}
