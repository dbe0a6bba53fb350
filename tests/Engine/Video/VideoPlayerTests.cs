/*
 * Plays short generated films through the whole video player and checks picture, sound, position
 * and events. Encode makes a film with ffmpeg, Open stores it in the stage's persistent folder and
 * starts it, and StepUntil runs frames until a condition holds. The tests then read the player's
 * texture, the collected events and the recorded samples. Decoding does not finish in step with
 * the frames, which is why colours are waited for rather than checked at once.
 */
using Vorn.Engine.Headless;
using Vorn.Engine.Platform.Media;

namespace Vorn.Engine.Tests;

/// <summary>Runs the real ffmpeg on a video with a tone, whose top half is red for a second and then blue.</summary>
public sealed class VideoPlayerTests : IDisposable
{
    /// <summary>
    /// Encoded on first use and shared by the tests, so nobody may change the array; slicing it
    /// makes a copy.
    /// </summary>
    static readonly Lazy<byte[]> sample = new(static () => Encode("sine=440:d=2"));

    readonly RecordingAudio output = new();
    readonly List<VideoEvent> events = [];
    readonly Stage stage;
    readonly VideoPlayer player;

    public VideoPlayerTests()
    {
        stage = new Stage(change: setup => setup with { VideoDecoder = new FfmpegDecoder(), Audio = output });
        player = stage.World.Create("video").Add<VideoPlayer>();
        player.Events += events.Add;
    }

    /// <summary>
    /// Rows run from the bottom up, so the last four bytes are the top right pixel. Red and blue
    /// are tested with wide margins because compression shifts colours; anything else gives no
    /// name.
    /// </summary>
    string TopColor =>
        player.Texture!.Pixels[^4..] switch { [> 200, _, < 50, _] => "red", [< 50, _, > 200, _] => "blue", _ => "" };

    public void Dispose()
    {
        stage.Dispose();
        output.Dispose();
    }

    static byte[] Encode(string sound)
    {
        // Padding places the picture at the top and fills the lower eight rows with black.
        var sources = $"color=red:32x8:d=1[a];color=blue:32x8:d=1[b];[a][b]concat,pad=32:16;{sound}";
        var folder = Directory.CreateTempSubdirectory("vorn-video-");
        var path = Path.Combine(folder.FullName, "a.mp4");
        // The faststart flag puts the index before the media data. The broken-file test relies on
        // it, since it cuts or blanks only what follows the mdat marker.
        using var ffmpeg = Ffmpeg.Convert(["-filter_complex", sources, "-movflags", "faststart", path]);
        ffmpeg.Finish();
        var file = File.ReadAllBytes(path);
        folder.Delete(recursive: true);
        return file;
    }

    void Open(byte[] file)
    {
        stage.App.Files.Write($"{stage.App.Files.PersistentPath}/a.mp4", file);
        Assert.True(player.Open("a.mp4", VideoLocation.PersistentData, autoPlay: true));
    }

    [Fact]
    public void Frames_and_sound_follow_the_position_through_pause_seek_and_loop()
    {
        Open(sample.Value);
        stage.StepUntil(() => events.Count == 2);
        Assert.Equal([VideoEvent.MetadataReady, VideoEvent.Started], events);
        Assert.Equal((2000, 32, 16, "red"), (player.DurationMs, player.Texture!.Width, player.Texture.Height, TopColor));

        // Twelve frames of 0.1 s end at 1200 ms, inside the blue second. The picture may arrive
        // later, but the paused position must not move while waiting for it.
        stage.Step(0.1, frames: 12);
        player.Pause();
        // Samples of the two channels alternate, so the even ones are the left channel.
        var left = output.Samples.Where(static (_, i) => i % 2 == 0).ToArray();
        Assert.InRange(Waves.Level(left, 440, AudioMixer.SampleRate), 0.03, 0.2);
        stage.StepUntil(() => TopColor == "blue", frameLength: 0.1);
        Assert.Equal(1200, player.PositionMs, tolerance: 20);

        player.Seek(500);
        stage.StepUntil(() => TopColor == "red");
        // A target beyond the 2000 ms of the film shows its last, blue picture. With Loop set,
        // playing on from there has to come back to red.
        player.Seek(5000);
        stage.StepUntil(() => TopColor == "blue");
        player.Loop = true;
        player.Play();
        stage.StepUntil(() => TopColor == "red");
        // Pausing, seeking and looping raise no further events.
        Assert.Equal(2, events.Count);
    }

    [Fact]
    public void Film_of_an_upright_phone_stands_upright_and_its_late_sound_waits()
    {
        // The tone is delayed by one second, so the sound track starts later than the picture.
        var film = Encode("sine=440:d=1,asetpts=PTS+1/TB");
        // The first track's header has a matrix of 16.16 fixed-point numbers. This one turns by 90 degrees clockwise.
        const int MatrixOffset = 44;
        var matrix = Convert.FromHexString("00000000" + "00010000" + "00000000" + "FFFF0000" + "00000000");
        // Overwriting bytes in place keeps the file's length and its inner offsets valid. This
        // film is a separate array, so the shared sample stays intact.
        matrix.CopyTo(film, film.AsSpan().IndexOf("tkhd"u8) + MatrixOffset);

        Open(film);
        stage.StepUntil(() => TopColor == "red");
        Assert.Equal((16, 32), (player.Texture!.Width, player.Texture.Height));
        // The black lower half has become the left one.
        Assert.InRange(player.Texture.Pixels[16 * 31 * 4], 0, 10);
        stage.Step(0.1, frames: 18);
        var left = output.Samples.Where(static (_, i) => i % 2 == 0).ToArray();
        // Silence is expected up to 0.9 s and the tone from 1.1 s on; the gap leaves room for
        // small timing differences at the start of the sound.
        Assert.InRange(Waves.Level(left[..(AudioMixer.SampleRate * 9 / 10)], 440, AudioMixer.SampleRate), 0, 0.001);
        Assert.InRange(Waves.Level(left[(AudioMixer.SampleRate * 11 / 10)..], 440, AudioMixer.SampleRate), 0.03, 0.2);
    }

    // As printed by ffprobe 5 and 7.
    [Theory]
    [InlineData("side_data|rotation=-90")]
    [InlineData("side_datum/display_matrix:rotation=-90")]
    public void Rotation_is_read_from_any_ffprobe(string rotation)
    {
        // A quarter turn swaps the sides, so 32 x 16 is reported as 16 x 32.
        var (info, _, _) = FfmpegDecoder.ParseStreams(
            $"stream|codec_type=video|width=32|height=16|r_frame_rate=25/1|duration=1.000000|{rotation}\n");
        Assert.Equal((16, 32), (info.Width, info.Height));
    }

    [Theory]
    [InlineData("empty")]
    [InlineData("truncated")]
    [InlineData("overwritten")]
    [InlineData("playlist")]
    public void A_broken_file_is_refused_with_a_log_line(string fault)
    {
        // Points just past the marker, so the index before it survives in the truncated and
        // overwritten files. The playlist is valid input for ffmpeg and names the file it is
        // stored as, but must be refused as well.
        var data = sample.Value.AsSpan().IndexOf("mdat"u8) + 4;
        Open(fault switch
        {
            "truncated" => sample.Value[..(data + 100)],
            "overwritten" => [.. sample.Value[..data], .. new byte[sample.Value.Length - data]],
            "playlist" => "ffconcat version 1.0\nfile a.mp4\n"u8.ToArray(),
            _ => [],
        });
        // Open has already returned true for these files; the refusal comes later, as an event.
        stage.StepUntil(() => events.Contains(VideoEvent.Failed), frameLength: 0.01);
        Assert.Contains("is broken", Assert.Single(stage.Lines).Text);
        Assert.Null(player.Texture);
    }
}
