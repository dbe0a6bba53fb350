/*
 * Decodes Ogg and WAV files into clips, refuses broken ones and checks the play position of a
 * source when there is no audio device. Most tests take a valid file, either tone.ogg or the
 * output of WavFormat, change a few bytes at known header offsets and pass it to Load. A bad
 * header must throw, while bad samples in a valid file only become silence and a log line.
 */
namespace Vorn.Engine.Tests;

public sealed class AudioClipTests : IDisposable
{
    /// <summary>
    /// The offsets are those of a plain WAV header of 44 bytes, with multi-byte values in
    /// little-endian order.
    /// </summary>
    const int Rate = 8000, TagOffset = 20, ChannelsOffset = 22, RateOffset = 24, BitsOffset = 34, DataSizeOffset = 40;

    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    AudioClip Load(byte[] file) => AudioClip.Load(stage.App, file, "test");

    /// <summary>Made with: sox -n -r 8000 -c 2 -C 0 tone.ogg synth 0.5 sine 440 sine 660 vol 0.5</summary>
    static byte[] Ogg() => File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "Audio", "tone.ogg"));

    [Fact]
    public void Ogg_file_is_decoded()
    {
        var clip = Load(Ogg());
        // Samples counts per channel: 4000 at 8000 Hz make 0.5 seconds.
        Assert.Equal((2, Rate, 4000, 0.5f), (clip.Channels, clip.Frequency, clip.Samples, clip.Length));
        Assert.Equal(0.5, Waves.Level(Waves.Channel(clip, 0), 440, Rate), 0.05);
        Assert.Equal(0.5, Waves.Level(Waves.Channel(clip, 1), 660, Rate), 0.05);
    }

    [Theory]
    [InlineData(1, 8, "C040")]
    [InlineData(1, 16, "004000C0")]
    [InlineData(1, 24, "0000400000C0")]
    [InlineData(3, 32, "0000003F000000BF")]
    public void Wav_encodings_are_converted_even_if_the_data_size_was_never_filled_in(byte tag, byte bits, string data)
    {
        // Each case holds one sample at half level up and one down. In 8 bits, which are unsigned
        // around 128, 0xC0 is (192 - 128) / 128 = 0.5.
        byte[] file = [.. WavFormat.Write([], 1, Rate), .. Convert.FromHexString(data)];
        file[TagOffset] = tag;
        file[BitsOffset] = bits;
        // A size of 0xFFFFFFFF is far beyond the file, so the samples must be read up to its real
        // end.
        file.AsSpan(DataSizeOffset, 4).Fill(0xFF);
        Assert.Equal([0.5f, -0.5f], Waves.Channel(Load(file), 0));
    }

    [Fact]
    public void Compressed_wav_keeps_its_exact_length_in_a_quarter_of_the_size()
    {
        var tone = Waves.Tone(440, 24_000, 1.01f);
        var file = WavFormat.WriteCompressed(tone, 24_000);
        var decoded = Load(file).Data.ToArray();
        // Compared before the samples, because Zip stops at the shorter sequence and would hide a
        // missing end.
        Assert.Equal(tone.Length, decoded.Length);
        // Four bits instead of sixteen make a quarter; the remaining 0.02 leaves room for the
        // headers.
        Assert.InRange(file.Length, 0, tone.Length * sizeof(short) * 0.27);
        Assert.InRange(tone.Zip(decoded, static (a, b) => Math.Abs(a - b)).Max(), 0, 100);
    }

    [Fact]
    public void Broken_headers_are_refused_and_broken_samples_are_silent()
    {
        var wav = WavFormat.Write(new short[30], 1, Rate);
        // Every case must fail in the header or for lack of data. Setting the top byte of the rate
        // to 0x80 makes it negative as a signed number.
        byte[][] broken =
        [
            [], wav[..30], wav[..44], Ogg()[..100], With(wav, TagOffset, 85), With(wav, ChannelsOffset, 0),
            With(wav, ChannelsOffset, 3), With(wav, RateOffset + 3, 0x80), With(wav, BitsOffset, 0),
        ];
        Assert.All(broken, file => Assert.Throws<InvalidDataException>(() => Load(file)));

        var compressed = WavFormat.WriteCompressed(Waves.Tone(440, Rate, 0.01f), Rate);
        // Damages the start of the last block. The 0.01 seconds at 8000 Hz are 80 samples, which
        // all come back as silence instead of an exception.
        Assert.Equal(new short[80], Load(With(compressed, compressed.Length - Adpcm.BlockBytes, 9)).Data.ToArray());
        Assert.StartsWith("Sound 'test' is broken", Assert.Single(stage.Lines).Text);

        // Returns a changed copy, so the cases above do not affect each other.
        static byte[] With(byte[] file, int offset, byte value) => [.. file[..offset], value, .. file[(offset + 1)..]];
    }

    [Theory]
    [InlineData("OpusHead", "Opus")]
    [InlineData("\u007FFLAC", "FLAC")]
    public void Other_codec_in_an_ogg_file_is_named(string start, string codec)
    {
        // Keeps the Ogg page header, 27 bytes and one segment length, and replaces the packet
        // behind it with another codec's signature.
        byte[] file = [.. Ogg()[..28], .. System.Text.Encoding.ASCII.GetBytes(start), .. new byte[40]];
        Assert.Contains(codec, Assert.Throws<InvalidDataException>(() => Load(file)).Message);
    }

    [Fact]
    public void Without_a_device_the_play_position_follows_the_clock()
    {
        var source = stage.World.Create("source").Add<AudioSource>();
        // One second of silence, so the source's time equals the fraction of the clip played.
        source.Clip = new AudioClip(new short[Rate], 1, Rate);
        source.Loop = true;
        source.Play();
        // Five frames of 0.25 seconds make 1.25, which the loop wraps to 0.25. Without the loop,
        // 0.7 more reaches 0.95, still playing, and another 0.1 passes the end.
        stage.Step(0.25, frames: 5);
        Assert.Equal(0.25f, source.Time, 0.001f);
        source.Loop = false;
        stage.Step(0.7);
        Assert.True(source.IsPlaying);
        stage.Step(0.1);
        Assert.False(source.IsPlaying);
    }
}
