/*
 * Plays clips through the audio manager and checks the mixed output, covering volume, channel
 * limits, pooling, delays, pausing and release. The constructor installs the clips, a volume row
 * for one of them and full volume settings. Tests then request sounds, advance time in steps of
 * 0.05 seconds and compare the last recorded sample with an expected sum of volumes. Because
 * loading and playback move on only with those steps, the time run before a check is part of what
 * is checked.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

/// <summary>Every clip is a constant signal, so the recorded level is the sum of the channels' volumes.</summary>
public sealed class AudioManagerTests : IDisposable
{
    const int Rate = 1000;
    /// <summary>
    /// Nine channels at full volume add up to 0.9, which stays below full scale, so the sums can be
    /// read without clipping.
    /// </summary>
    const float ClipLevel = 0.1f;

    readonly RecordingAudio output = new();
    readonly ContentStage content;

    public AudioManagerTests()
    {
        content = new ContentStage(audio: output);
        foreach (var (name, seconds) in new[] { ("short", 1), ("capped", 1), ("long", 15), ("audio_bgm_login", 2) })
        {
            var samples = Enumerable.Repeat(Pcm.FromFloat(ClipLevel), seconds * Rate).ToArray();
            content.Install(PathManager.AudioPath(name), (name, "audio", WavFormat.Write(samples, 1, Rate)));
        }
        content.InstallText(PathManager.AudioPath("text"));
        Shared.Of<ScriptTables>().RowWhere = static (_, _, values) => values[0] == "capped" ? [new() { floatValue = 0.3f }] : [];
        // These settings are static and several tests change them, so each test starts by putting
        // them back to 1.
        GameSetting.BGMVolume = 1;
        GameSetting.SFXVolume = 1;
        Run(0.05);
    }

    /// <summary>
    /// Reads the instance on each use, because a destroyed manager is replaced by a new object.
    /// </summary>
    static AudioManager Audio => AudioManager.Instance;

    static List<AudioSource> Sources => [.. Audio.Object.GetAll<AudioSource>()];

    public void Dispose()
    {
        // The stage goes first because it plays into the output.
        content.Dispose();
        output.Dispose();
    }

    /// <summary>
    /// The default position is zero, which plays at full volume even without a camera; Vector3.One
    /// is refused in that case.
    /// </summary>
    static AudioInstance? Play(string name, float delay = 0, bool loop = false) => Audio.PlaySound(name, delay, default, loop);

    /// <summary>
    /// Rounding matters because 0.3 / 0.05 comes out just below 6 in floating point, and a plain
    /// cast would run 5 steps.
    /// </summary>
    void Run(double seconds) => content.Stage.Step(0.05, (int)Math.Round(seconds / 0.05));

    void AssertVolume(float volume, double after = 0.2)
    {
        Run(after);
        Assert.Equal(volume, output.Samples[^1] / ClipLevel, 0.005f);
    }

    /// <summary>
    /// Volume is full up to distance 10 and gone at 30, with half left at 20, and the setting
    /// multiplies it: 0.5 * 0.4 = 0.2. The table value is an upper limit, not a factor, so 0.3 with
    /// a setting of 0.2 gives 0.2. A sound that would be silent is refused with null.
    /// </summary>
    [Theory]
    [InlineData("short", 10, 1, 1)]
    [InlineData("short", 20, 1, 0.5f)]
    [InlineData("short", 20, 0.4f, 0.2f)]
    [InlineData("short", 30, 1, 0)]
    [InlineData("short", 5, 0, 0)]
    [InlineData("capped", 5, 1, 0.3f)]
    [InlineData("capped", 5, 0.2f, 0.2f)]
    public void Volume_follows_distance_setting_and_table(string name, float distance, float setting, float expected)
    {
        Assert.Null(Audio.PlaySound(name, 0, Vector3.One, false));
        var camera = content.Stage.App.World.Create("camera").Add<Camera>();
        camera.Tag = Camera.MainTag;
        camera.Transform.Position = new Vector3(0, 3, 0);
        GameSetting.SFXVolume = setting;
        Assert.Equal(expected > 0, Audio.PlaySound(name, 0, new Vector3(distance, 3, 0), false) != null);
        AssertVolume(expected);
    }

    /// <summary>
    /// After 0.5 seconds the track's sound still plays and must be stopped, or the level would be
    /// 2. After 1.5 seconds the one-second clip has ended and the new request may reuse its pooled
    /// object, which the track must leave alone.
    /// </summary>
    [Theory]
    [InlineData(0.5)]
    [InlineData(1.5)]
    public void Sound_track_stops_only_its_own_use_of_a_pooled_sound(double secondsPlayed)
    {
        var track = new BaseSoundEffect([new() { soundName = "short", lastTime = 2 }]);
        track.OnProcess(0, null);
        Run(secondsPlayed);
        Play("short");

        track.OnProcess(3, null);

        AssertVolume(1);
    }

    [Fact]
    public void Seven_effects_play_beside_music_and_speech_and_the_eighth_is_dropped()
    {
        var effects = Enumerable.Range(0, 7).Select(_ => Play("short")!).ToList();
        Assert.Null(Play("short"));
        var music = Audio.PlayBGSound("long")!;
        Assert.NotEqual(-1, Audio.PlaySpeechSound("short"));
        AssertVolume(9);
        // The first source belongs to music and the next seven to effects, in the order they were
        // requested.
        Assert.Equal(Sources[..8], effects.Prepend(music).Select(static sound => sound.AudioSourceIns!.audioSource));

        // The speech channel keeps its volume.
        GameSetting.BGMVolume = 0.5f;
        GameSetting.SFXVolume = 0.1f;
        AssertVolume(0.5f + 0.7f + 1);
        // By now 1.4 seconds have passed, so the one-second clips are over and only the music is
        // left. The ended effect is back in the pool, and the next request gets the same object.
        AssertVolume(0.5f, after: 1);
        Assert.Same(effects[0], Play("short"));
    }

    /// <summary>
    /// The checks fall at 2.9, 3.2, 9.9 and 10.2 seconds. The 15-second clip starts at 3 and is cut
    /// at 10, so the limit counts from the request and includes the delay.
    /// </summary>
    [Fact]
    public void One_shot_waits_for_its_delay_and_is_cut_ten_seconds_after_the_request_but_a_loop_is_not()
    {
        Play("long", delay: 3);
        var loop = Audio.PlayUISound("capped", 0, true);
        AssertVolume(0.3f, after: 2.9);
        AssertVolume(1.3f, after: 0.3);
        AssertVolume(1.3f, after: 6.7);
        AssertVolume(0.3f, after: 0.3);
        Audio.StopUISound(loop);
        AssertVolume(0);
    }

    [Theory]
    [InlineData("missing", true, false)]
    [InlineData("text", true, false)]
    [InlineData("short", false, true)]
    public void Sound_that_never_starts_frees_its_channel(string name, bool loop, bool stop)
    {
        var sounds = Enumerable.Range(0, 7).Select(_ => Play(name, delay: 5, loop)).ToList();
        if (stop) sounds.ForEach(Audio.StopSound);
        // Only 0.2 of the 5 seconds of delay have passed, so a free channel here cannot come from
        // the delay running out.
        AssertVolume(0);
        Assert.All(sounds, static _ => Assert.NotNull(Play("short")));
    }

    [Fact]
    public void Stopped_sound_does_not_free_the_channel_of_its_successor()
    {
        var first = Audio.PlayUISound("long", 0, false);
        Run(0.2);
        Audio.StopUISound(first);
        // The waiting sound is still silent when the next one is requested, so its channel must
        // count as taken from the moment of the request.
        var waiting = Play("short", delay: 1)!;
        Run(0.2);
        Assert.NotSame(waiting.AudioSourceIns, Play("short")!.AudioSourceIns);
    }

    [Fact]
    public void Newest_music_keeps_the_channel_and_login_music_is_not_restarted()
    {
        var login = Audio.PlayBGSound("audio_bgm_login");
        Run(0.2);
        Assert.Null(Audio.PlayBGSound("audio_bgm_login"));
        Audio.PlayBGSound("capped");
        Audio.StopSound(login);
        // The clip lasts one second, so a level of 0.3 after three shows that music loops.
        AssertVolume(0.3f, after: 3);

        // An older request that reaches the channel late.
        var late = Audio.PlayBGSound("long")!;
        // The late request's delay of 1 ends within the next 2 seconds, yet it must not take the
        // channel back from the newer music.
        late.Activate(late.AudioSourceIns!, delay: 1, volume: 1, loop: true);
        var newest = Audio.PlayBGSound("capped");
        AssertVolume(0.3f, after: 2);
        Audio.StopSound(late);
        AssertVolume(0.3f);
        Audio.StopSound(newest);
        AssertVolume(0);
        Assert.True(Audio.isBGPlaying("capped"));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Login_music_that_was_stopped_plays_again(double secondsOfSilence)
    {
        Audio.StopSound(Audio.PlayBGSound("audio_bgm_login"));
        Run(secondsOfSilence);
        Audio.PlayBGSound("audio_bgm_login");
        AssertVolume(1);
    }

    [Fact]
    public void Pause_mutes_and_refuses_and_resume_restores_the_first_volumes()
    {
        GameSetting.BGMVolume = 0.5f;
        GameSetting.SFXVolume = 0.25f;
        Play("long");
        Run(0.2);
        StaticModuleFunc.PauseAllSound();
        // The second pause must not store the muted volumes as the ones to restore. After
        // resuming, the level is 0.5 for music plus 0.25 for the effect.
        StaticModuleFunc.PauseAllSound();
        Assert.Equal((-1, -1), (StaticModuleFunc.PlayUISound("short", 0, false), StaticModuleFunc.PlaySpeechSound("short")));
        AssertVolume(0);
        // This music is still loading when the pause ends.
        StaticModuleFunc.PlayBGSound("short");
        StaticModuleFunc.ResumeAllSound();
        AssertVolume(0.75f);
    }

    [Fact]
    public void Forbidding_stops_affects_only_StopSound()
    {
        var sound = Play("long")!;
        Audio.SetForbidStopSound(true);
        Audio.StopSound(sound);
        AssertVolume(1);
        sound.StopPlay();
        AssertVolume(0);
    }

    [Fact]
    public void Music_whose_stop_was_forbidden_is_pooled_once_it_is_replaced()
    {
        var music = Audio.PlayBGSound("long");
        Audio.SetForbidStopSound(true);
        Audio.StopSound(music);
        AssertVolume(1);
        Audio.PlayBGSound("capped");
        AssertVolume(0.3f, after: 1);
        // Getting the same object back shows that the replaced music returned to the pool although
        // its stop had been ignored.
        Assert.Same(music, Audio.PlayBGSound("long"));
    }

    [Fact]
    public void Destroy_silences_everything_and_releases_playing_pooled_and_loading_clips()
    {
        Play("short");
        Audio.PlayBGSound("long");
        // After 1.5 seconds the short clip is finished and pooled while the music plays on. The
        // capped clip is requested right before the destroy, so it is still loading.
        Run(1.5);
        Play("capped");
        var old = Audio;
        old.Destroy();
        AssertVolume(0);
        Assert.Null(old.PlayBGSound("long"));
        Assert.All(["short", "long", "capped"], static name =>
            Assert.Equal(0, AudioClipLab.Instance.GetResLoader(PathManager.AudioPath(name))!.RefCount));
        Assert.NotSame(old, Audio);
    }
}
