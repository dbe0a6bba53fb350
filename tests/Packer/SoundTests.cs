/*
 * Checks the audio clips that the packer makes from .sounds files, and its messages for broken
 * ones. The tests write a source into a temporary workspace; Pack then requires a run without
 * problems and returns the first channel of each clip by clip name, so that pitch, level and edges
 * can be measured on plain samples. The tests for mistakes call the workspace directly instead,
 * because they expect exactly one problem.
 */
using Vorn.Engine;
using Vorn.Engine.Tests;

namespace Vorn.Packing.Tests;

public sealed class SoundTests : IDisposable
{
    /// <summary>
    /// One bar of four beats at 60 beats a minute, so a beat lasts a second. The expected positions
    /// below count lines and columns in this text, so any edit here shifts them.
    /// </summary>
    const string Tune = """
        music tune
          tempo 60 | key A | room .2 .3
          phrase a
            1 5,0 ^3' -
          section
            flute a
        """;

    readonly PackWorkspace workspace = new();

    public void Dispose() => workspace.Dispose();

    Dictionary<string, float[]> Pack()
    {
        Assert.Empty(workspace.Pack().Problems);
        using var loader = new BundleLoader(workspace.Output);
        // ToDictionary runs the lazy query to its end before the loader is disposed, and throws if
        // two clips share a name.
        return workspace.Files().Keys.Where(static file => file.EndsWith(".bndl"))
            .Select(file => (AudioClip)loader.Open(file).LoadAll()[0])
            .ToDictionary(static clip => clip.Name, static clip => Waves.Channel(clip, 0));
    }

    /// <summary>
    /// Takes the mean square, so a signal with an RMS of 0.05 gives about -26 dB and pure silence
    /// gives negative infinity.
    /// </summary>
    static double Decibels(float[] signal) => 10 * Math.Log10(signal.Average(static sample => sample * sample));

    [Theory]
    [InlineData("flute")]
    [InlineData("zither")]
    [InlineData("bell")]
    public void Notes_sound_at_their_pitch_and_time(string instrument)
    {
        workspace.Write("tune.sounds", Tune.Replace("flute", instrument));
        var tune = Pack()["tune"];
        Assert.Equal(4 * Signal.Rate, tune.Length);
        // In A, 1 is 440 Hz, the low 5 is the E below it, and the high 3 is C sharp two octaves up
        // the scale, at 1108.73 Hz. The second window ends at 1.4 s, before the rest that fills
        // the other half of its beat.
        foreach (var (time, pitch) in new[] { (0.1f, 440f), (1.1f, 329.63f), (2.3f, 1108.73f) })
        {
            var window = tune[Signal.Samples(time)..Signal.Samples(time + 0.3f)];
            // Tries offsets from -200 to 200 cents in steps of 5; the loudest must lie within 10
            // cents of the written pitch, where 100 cents are a semitone.
            var cents = Enumerable.Range(-40, 81).Select(static i => i * 5);
            var loudest = cents.MaxBy(offset => Waves.Level(window, pitch * MathF.Pow(2, offset / 1200f), Signal.Rate));
            Assert.InRange(loudest, -10, 10);
        }
    }

    [Fact]
    public void Sample_sounds_have_headroom_and_no_offset_and_music_loops_without_a_click()
    {
        foreach (var file in Directory.GetFiles(Path.Combine(SampleTests.Content(), "audio"), "*.sounds"))
        {
            workspace.Write(Path.GetFileName(file), File.ReadAllBytes(file));
        }
        var clips = Pack();
        Assert.All(clips.Values, static clip =>
        {
            Assert.InRange(clip.Max(Math.Abs), 0.1f, 0.8f);
            Assert.InRange(clip.Average(), -0.0005f, 0.0005f);
        });
        var music = clips.Where(static clip => clip.Key.StartsWith("audio_bgm")).Select(static clip => clip.Value).ToList();
        Assert.Equal(3, music.Count);
        Assert.All(music, static loop =>
        {
            // The seam is no steeper than the 10 ms before it, and the last notes ring on across it.
            Assert.InRange(Math.Abs(loop[0] - loop[^1]), 0, Waves.LargestStep(loop[^240..]));
            // Compares 5 ms on both sides of the seam: the start may be at most 6 dB quieter than
            // the end, so a loop that fades in from silence fails.
            Assert.InRange(Decibels(loop[..120]) - Decibels(loop[^120..]), -6, 100);
            Assert.InRange(Decibels(loop), -27, -23);
        });
        // Except compares arrays by reference, which works because the music list holds the same
        // instances as the dictionary. These sounds play once, so they must start and end close to
        // zero.
        Assert.All(clips.Values.Except(music),
            static sound => Assert.InRange(Math.Abs(sound[0]) + Math.Abs(sound[^1]), 0, 0.002f));
    }

    [Theory]
    [InlineData("5,0", "4", "4:7: Expected the notes 1 2 3 5 6")]
    [InlineData(" -", "", "4:5: This bar has 3 beats, not 4.")]
    [InlineData("key A", "key H", "2:18: Expected a key")]
    [InlineData("tempo 60", "tempo 0", "2:9: Expected 20 to 240")]
    [InlineData("flute a", "flute b", "6:11: There is no earlier phrase 'b'")]
    [InlineData("flute a", "tuba a", "6:5: There is no instrument 'tuba'.")]
    [InlineData("flute a", "flute a | bell a a", "6:15: This part has 8 beats")]
    [InlineData("flute a", "", "1:1: This is silent")]
    [InlineData("flute a", "flute a\nsound tune\n  tone 440", "7:7: There is a sound 'tune' already.")]
    [InlineData("flute a", "flute a\nsound hiss\n  noise 900 bright .5", "8:13: Unexpected 'bright'.")]
    public void Mistakes_are_reported_with_their_position(string text, string mistake, string expected)
    {
        // The expected text is only the start of the message, but Assert.Single demands that one
        // mistake causes no follow-up problems.
        workspace.Write("tune.sounds", Tune.Replace(text, mistake));
        Assert.StartsWith($"tune.sounds:{expected}", Assert.Single(workspace.Pack().Problems).ToString());
    }

    [Fact]
    public void Broken_sound_file_is_refused()
    {
        workspace.Write("audio/noise.wav", "not a sound");
        Assert.Contains("neither a WAV nor an Ogg file", Assert.Single(workspace.Pack().Problems).ToString());
    }
}
