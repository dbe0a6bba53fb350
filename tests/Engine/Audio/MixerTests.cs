/*
 * Plays clips through the mixer and judges the recorded output by its level, its pitch and the
 * largest jump between neighbouring samples. RecordingAudio takes the place of the sound device,
 * Play starts a source, and the stage's steps move time on so that sound is mixed. Tests then read
 * the raw samples from output, or one channel through Recorded. The output is created before the
 * stage that writes to it and disposed after it.
 */
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class MixerTests : IDisposable
{
    const int Rate = AudioMixer.SampleRate;

    readonly RecordingAudio output = new();
    readonly Stage stage;

    public MixerTests() => stage = new Stage(change: setup => setup with { Audio = output });

    public void Dispose()
    {
        stage.Dispose();
        output.Dispose();
    }

    /// <summary>
    /// Creates a new source each time, so repeated calls sound together instead of replacing each
    /// other.
    /// </summary>
    AudioSource Play(AudioClip clip, bool loop = true)
    {
        var source = stage.World.Create("source").Add<AudioSource>();
        source.Clip = clip;
        source.Loop = loop;
        source.Play();
        return source;
    }

    /// <summary>Writes the mix so far to a WAV file and reads one channel back.</summary>
    float[] Recorded(int channel = 0) => Waves.Channel(AudioClip.Load(stage.App, output.ToWav(), "mix"), channel);

    [Theory]
    [InlineData(8000)]
    [InlineData(24_000)]
    [InlineData(44_100)]
    public void Looping_clip_keeps_its_pitch_and_level_at_any_sample_rate(int frequency)
    {
        // 0.1 seconds at 400 Hz are exactly 40 cycles, so the loop joins without a jump.
        Play(new AudioClip(Waves.Tone(400, frequency, 0.1f), 1, frequency)).Volume = 0.5f;
        stage.Step(1.1);
        // Takes only the last of the 1.1 seconds, which leaves out the start of the sound. A mono
        // clip must reach the right channel too.
        var second = Recorded(channel: 1)[^Rate..];
        Assert.Equal(0.25, Waves.Level(second, 400, Rate), 0.002);
        // A sine of level 0.25 rises by at most level times 2 pi times frequency over rate from
        // one sample to the next. With 5 percent to spare, a click at the loop's seam would exceed
        // that.
        Assert.True(Waves.LargestStep(second) < 0.25 * Math.Tau * 400 / Rate * 1.05);
    }

    [Fact]
    public void Stereo_channels_stay_apart()
    {
        // Interleaves the tone on the left with silence on the right.
        Play(new AudioClip([.. Waves.Tone(400, Rate, 0.1f).SelectMany(static left => new short[] { left, 0 })], 2, Rate));
        stage.Step(0.2);
        Assert.Equal((0.5f, 0f), (Recorded(0).Max(), Recorded(1).Max()));
    }

    [Fact]
    public void Start_stop_restart_volume_change_and_clip_end_do_not_click()
    {
        // A constant signal shows every change of gain in full.
        var clip = new AudioClip([.. Enumerable.Repeat(Pcm.FromFloat(0.4f), Rate * 35 / 100)], 1, Rate);
        var source = Play(clip, loop: false);
        (Action Change, float Level)[] steps =
        [
            (() => { }, 0.4f), (() => source.Volume = 0.25f, 0.1f), (() => source.Volume = 7, 0.4f), (source.Stop, 0),
            (source.Play, 0.4f), (source.Play, 0.4f), (() => source.Clip = null, 0), (() => source = Play(clip), 0.4f),
            (() => source.Volume = float.NaN, 0), (() => source.Volume = 1, 0.4f), (() => source.Object.Destroy(), 0),
            (() => Play(clip, loop: false), 0.4f), (() => { }, 0.4f), (() => { }, 0.4f), (() => { }, 0),
        ];
        foreach (var (change, level) in steps)
        {
            change();
            stage.Step(0.05, frames: 2);
            Assert.Equal(level, output.Samples[^1], 0.001f);
        }
        // A change by 0.4 must therefore be spread over at least 80 samples.
        Assert.InRange(Waves.LargestStep(Recorded()), 0, 0.005f);
    }

    [Fact]
    public void Ten_loud_sources_neither_clip_nor_distort_and_the_level_recovers()
    {
        // Ten of these in phase would add up to 9, ten times a single source, so the limiter has
        // to act.
        var clip = new AudioClip(Waves.Tone(400, Rate, 0.1f, level: 0.9f), 1, Rate);
        var sources = Enumerable.Range(0, 10).Select(_ => Play(clip)).ToList();
        stage.Step(1.1);
        Assert.InRange(output.Samples.Max(Math.Abs), 0.9f, Limiter.Ceiling + 1e-5f);
        // A clipped sine has a strong third harmonic.
        Assert.InRange(Waves.Level(Recorded()[^Rate..], 1200, Rate), 0, 0.001);
        sources[1..].ForEach(static source => source.Stop());
        // Gives the limiter time to raise its gain again; only the last second is measured.
        stage.Step(3);
        Assert.Equal(0.9, Waves.Level(Recorded()[^Rate..], 400, Rate), 0.005);
    }

    [Fact]
    public void Playing_and_mixing_allocate_nothing()
    {
        var source = Play(new AudioClip(Waves.Tone(400, 24_000, 0.1f), 1, 24_000));
        // Allocated outside the measured action, so that it does not count.
        var block = new float[AudioMixer.BlockLength];
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (var i = 0; i < 20; i++)
            {
                source.Play();
                stage.App.Audio.Render(block);
            }
        }));
    }
}
