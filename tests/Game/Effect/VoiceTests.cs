/*
 * Checks voice messages from raw samples to playback. Record stores a generated tone as raw PCM
 * and has SoundMsgManager turn it into a WAV file; GetFileData encodes such a file into speech
 * frames, and Decode sends frames the other way and returns the WAV file they become. The tests
 * compare these bytes with hand-built files, with ffmpeg and with each other, and then play voices
 * through SoundHelp. Voices and Source look up the current instances on each use, because each
 * test has its own stage.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Platform.Media;

namespace Vorn.Game.Tests;

public sealed class VoiceTests : IDisposable
{
    /// <summary>
    /// Bytes before the samples in a WAV file: 4 + 4 + 8 + 20 + 4 + 4, as spelled out in the header
    /// test.
    /// </summary>
    const int Header = 44;

    readonly GameStage stage = new();

    static SoundMsgManager Voices => SoundMsgManager.Instance;

    static AudioSource Source => SoundHelp.Instance.Object.Get<AudioSource>()!;

    Files Files => stage.App.Files;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// A sine with a peak of 8000, well inside the 16-bit range.
    /// </summary>
    static short[] Tone(int length) => [.. Enumerable.Range(0, length).Select(static i => (short)(8000 * Math.Sin(i * 0.3)))];

    void Record(string name, int samples)
    {
        Files.Write(PathManager.SoundPath(name), WavAmrnbTool.Shorts2Bytes(Tone(samples)));
        Voices.PcmToWavFile(name);
    }

    byte[] Decode(byte[] frames)
    {
        Voices.SaveFileData("received", new ByteArray(frames));
        return Files.Read(PathManager.SoundPath("received"))!;
    }

    [Theory]
    [InlineData(16_000, 1)]
    [InlineData(31_999, 1)]
    [InlineData(32_000, 2)]
    public void A_raw_recording_gets_a_header_in_place(int length, int seconds)
    {
        Files.Write(PathManager.SoundPath("a"), new byte[length]);
        // Neither save carries data. Together they must leave the raw bytes in place with exactly
        // one header in front, not emptied and not wrapped twice.
        Voices.SaveFileData("a", null);
        Voices.SaveFileData("a", new ByteArray());
        Voices.PcmToWavFile("missing");
        // The first length counts what follows it, so it is the data length plus 36; the second
        // counts the samples alone.
        byte[] expected =
        [
            .. "RIFF"u8, .. BitConverter.GetBytes(length + 36), .. "WAVEfmt "u8,
            .. Convert.FromHexString("1000000001000100401F0000803E000002001000"),
            .. "data"u8, .. BitConverter.GetBytes(length), .. new byte[length],
        ];
        Assert.Equal(expected, Files.Read(PathManager.SoundPath("a")));
        // Whole seconds at 16,000 bytes each, rounded down: 31,999 bytes still give 1.
        Assert.Equal(seconds, Voices.GetFileDura("a"));
        Assert.False(Voices.IsFileExist("missing"));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(160, 1)]
    [InlineData(161, 2)]
    public void Samples_are_encoded_in_whole_frames(int samples, int count)
    {
        Record("a", samples);
        var frames = Voices.GetFileData("a")!.Data;
        // A frame holds 160 samples in 14 bytes, and a started frame is filled up: 161 samples
        // take 2 frames, or 28 bytes.
        Assert.Equal(14 * count, frames.Length);
        Assert.All(frames.Chunk(14), static frame => Assert.Equal((0x0C, 0), (frame[0], frame[13] & 1)));
    }

    [Fact]
    public void Ffmpeg_decodes_our_frames_to_the_same_length_and_sound()
    {
        Record("a", 8100);
        var frames = Voices.GetFileData("a")!.Data;
        using var ffmpeg = Ffmpeg.Convert(["-f", "amr", "-i", "-", "-f", "s16le", "-"]);
        // The stored frames lack the AMR file signature, which ffmpeg needs to recognise the
        // stream.
        ffmpeg.Input.Write([.. "#!AMR\n"u8, .. frames]);
        var (theirs, ours) = (ffmpeg.Finish(), Decode(frames)[Header..]);

        // 8100 samples fill 50.6 frames, so 51 are decoded, each to 160 samples of 2 bytes.
        Assert.Equal(51 * 160 * 2, ours.Length);
        Assert.Equal(ours.Length, theirs.Length);
        var (a, b) = (Samples(ours), Samples(theirs));
        // Correlation ignores loudness, so that is checked apart: a sine with a peak of 8000 has
        // an RMS of about 5657.
        Assert.InRange(Math.Sqrt(Dot(a, a) / a.Length), 3000, 7000);
        Assert.InRange(Dot(a, b) / Math.Sqrt(Dot(a, a) * Dot(b, b)), 0.9, 1);

        static double[] Samples(byte[] bytes) => [.. bytes.Chunk(2).Select(static pair => (double)BitConverter.ToInt16(pair))];
        static double Dot(double[] x, double[] y) => x.Zip(y, static (p, q) => p * q).Sum();
    }

    [Fact]
    public void Any_bytes_decode_as_padded_speech_frames_whatever_their_first_byte_says()
    {
        // The fixed seed makes a failure repeatable.
        var random = new Random(1);
        foreach (var length in new[] { 1, 13, 14, 15, 28, 14 * 256 })
        {
            var bytes = new byte[length];
            random.NextBytes(bytes);
            // Rounds up to whole frames with zeros at the end: 15 bytes become 28.
            var regular = new byte[(length + 13) / 14 * 14];
            bytes.CopyTo(regular, 0);
            for (var i = 0; i < length; i += 14)
            {
                // The longest input has 256 frames, so its first bytes run through all values from
                // 255 down to 0. Equal output below shows that they are ignored.
                bytes[i] = (byte)(255 - (i / 14));
                regular[i] = 0x0C;
            }
            var file = Decode(bytes);
            Assert.Equal(Header + (regular.Length / 14 * 320), file.Length);
            Assert.Equal(Decode(regular), file);
        }
    }

    [Theory]
    [InlineData("../hotInfo")]
    [InlineData("..\\hotInfo")]
    [InlineData("/hotInfo")]
    [InlineData("a/b")]
    [InlineData("")]
    public void A_name_that_is_no_plain_file_name_is_refused_with_a_log_line(string name)
    {
        Files.Write($"{PathManager.PersistentDataPath}hotInfo.wav", [1, 2]);
        Voices.SaveFileData(name, new ByteArray(new byte[14]));
        Voices.PcmToWavFile(name);
        Assert.Equal((false, 0, null), (Voices.IsFileExist(name), Voices.GetFileDura(name), Voices.GetFileData(name)));

        // The file that the dotted names lead to keeps its bytes, and no other file appears.
        Assert.Equal([1, 2], Files.Read(Assert.Single(Files.List(Files.PersistentPath))));
        // One line for each of the five calls above, the three queries included.
        Assert.Equal(5, stage.Errors.Count(static line => line.Contains("is refused")));
    }

    [Fact]
    public void A_voice_that_no_client_could_have_sent_is_refused()
    {
        // One byte more than 2,340 whole frames, and still accepted.
        Voices.SaveFileData("short", new ByteArray(new byte[32_761]));
        Voices.SaveFileData("long", new ByteArray(new byte[1 << 20]));
        Assert.Equal((true, false), (Voices.IsFileExist("short"), Voices.IsFileExist("long")));
        Assert.Single(stage.Errors);
    }

    [Fact]
    public void Missing_and_truncated_files_throw()
    {
        Assert.Throws<FileNotFoundException>(static () => Voices.GetFileData("a"));
        Record("a", 8000);
        var (path, file) = (PathManager.SoundPath("a"), Files.Read(PathManager.SoundPath("a"))!);
        // The header still announces 16,000 bytes of samples, but one is gone: encoding needs them
        // all, while the duration can still be told.
        Files.Write(path, file.AsSpan(..^1));
        Assert.Throws<EndOfStreamException>(static () => Voices.GetFileData("a"));
        Assert.Equal(1, Voices.GetFileDura("a"));
        // Cuts the header just before its "data" chunk, so the duration cannot be told either.
        Files.Write(path, file.AsSpan(..36));
        Assert.Throws<EndOfStreamException>(static () => Voices.GetFileDura("a"));
    }

    [Fact]
    public void The_compresser_continues_a_stream_until_it_is_restarted()
    {
        var samples = Array.ConvertAll(Tone(320), static sample => sample / 32768f);
        var whole = AudioCompresser.Compress(samples, 320, 1, gain: 1)!;
        var first = AudioCompresser.Compress(samples, 160, 1, gain: 5)!;
        // Compress starts the encoder afresh and CompressData carries its state on, so two halves
        // equal the whole. The gains of 5 and 1 must not alter the frames.
        Assert.Equal(whole, first.Concat(AudioCompresser.CompressData(samples[160..], 160, 1, gain: 1)!));
        // 0.25 doubled is 0.5, or 16383.5 cut to 16383; -1.8 is clamped to -1. One sample on two
        // channels takes two values, so the third is left out.
        Assert.Equal([16383, -32767], AudioConverter.ToShorts([0.25f, -0.9f, 1], length: 1, channels: 2, gain: 2));
    }

    [Fact]
    public void Start_up_deletes_old_voices_and_the_last_requested_voice_plays()
    {
        Record("old", 160);
        stage.BootToLogin();
        Assert.False(Voices.IsFileExist("old"));

        var player = SoundHelp.Instance;
        player.PlaySound("b");
        stage.Step(frames: 3);
        Assert.EndsWith("(b)", Assert.Single(stage.Errors));

        Record("a", 8000);
        Record("b", 16_000);
        player.ChangeBGMVolume(0.5f);
        player.PlaySound("b");
        stage.Step(frames: 30);
        // 30 frames last 0.5 s; the looser bound leaves time for loading.
        Assert.Equal((2, 0.5f, true), (Source.Clip!.Length, Source.Volume, Source.Time > 0.4f));
        player.PlaySound("b");
        // No step lies between, so a repeated request restarts the voice within the call.
        Assert.Equal((true, 0), (Source.IsPlaying, Source.Time));

        // The load of "a" completes after another voice was requested.
        player.StopSound();
        player.PlaySound("a");
        player.PlaySound("missing");
        stage.Step(frames: 3);
        Assert.False(Source.IsPlaying);
    }
}
