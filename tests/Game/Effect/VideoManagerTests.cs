/*
 * Checks video playback through VideoManager on a headless game, with a fake decoder whose videos
 * last 10 s. Play creates the manager on the panel, hooks up a finish counter and starts a video;
 * Run then moves the manual clock in steps of 0.05 s. Results are read from the manager, from
 * finishCount, from the log lines of opened videos and from whether the game still accepts sound
 * effects.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Engine.Platform;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

public sealed class VideoManagerTests : IDisposable
{
    readonly MemoryFiles package = new("/package");
    /// <summary>
    /// Replaces the window that GameStage makes for itself, so input must be pushed here;
    /// stage.Window is not the one the app reads.
    /// </summary>
    readonly HeadlessWindow window = new(720, 1280);
    readonly GameStage stage;
    readonly SceneObject panel;
    int finishCount;

    public VideoManagerTests()
    {
        var decoder = new FakeVideoDecoder(duration: 10);
        stage = new GameStage(setup => setup with { Package = package, Window = window, VideoDecoder = decoder });
        Md5.NeedMD5 = false;
        AES.NeedAES = false;
        package.Put("assets/res/video/intro.mp4", [1]);
        panel = stage.App.World.Create("panel");
    }

    static VideoManager Video => VideoManager.Instance!;

    /// <summary>
    /// Evaluated anew on each read, so it covers the log up to that moment.
    /// </summary>
    IEnumerable<string> Opened => stage.Lines.Select(static line => line.Text).Where(static line => line.Contains("call play"));

    /// <summary>Effects are refused while the game's sound is muted.</summary>
    static bool IsGameMuted => AudioManager.Instance.PlaySound("any", 99, default, isLooping: false) == null;

    public void Dispose()
    {
        // The app goes first, as it uses the window.
        stage.Dispose();
        window.Dispose();
    }

    void Play(string name)
    {
        // IsGameMuted takes a refused effect for muting, so the effect volume is full.
        GameSetting.SFXVolume = 1;
        // The callback must be set before PlayVideo, because a video that cannot be opened
        // finishes inside that call.
        VideoManager.CreateInstance(panel)!.SetFinishCallBack(() => finishCount++);
        Video.PlayVideo(name);
    }

    /// <summary>
    /// Rounds because 0.3 / 0.05 comes out just below 6 in floating point, and a plain cast would
    /// lose a step.
    /// </summary>
    void Run(double seconds) => stage.Step(0.05, (int)Math.Round(seconds / 0.05));

    [Theory]
    [InlineData("soon", 9.9)]
    [InlineData("500", 9.5)]
    [InlineData("0", 10)]
    public void A_video_mutes_the_game_and_ends_once_at_its_cut_time(string constant, double end)
    {
        // The constant is the time in milliseconds to cut from the end: 500 ends the 10 s video at
        // 9.5 s. Text that is no number cuts 100 ms, and 0 cuts nothing.
        var constants = new ConstECont_Assemble { constEContList = { new ConstECont { id = 93402, content = constant } } };
        ConstTable.BaseInfoLoaded("constecont", MessageCodec.Encode(constants));
        Play("intro");
        var readyCount = 0;
        Video.SetReadyToPlayAction(() => readyCount++);
        // Stops one step short of the end, where the video must still be alive and the game muted.
        Run(end - 0.05);
        Assert.Equal((1, 0, true, true), (readyCount, finishCount, Video.IsAlive(), IsGameMuted));
        Run(0.3);
        Assert.Equal((1, false, false), (finishCount, Video.IsAlive(), IsGameMuted));
        // Stopping a video that has already ended must not run the finish action again.
        Video.StopVideo();
        Assert.Equal(1, finishCount);
    }

    [Fact]
    public void A_paused_video_resumes_without_reopening_and_the_finish_action_can_start_another()
    {
        Play("intro");
        Run(2);
        Video.PauseVideo();
        var position = Video.GetCurrentTimeMs();
        // Twice the length of the video, so a pause that let time pass would show.
        Run(20);
        Video.PlayVideo("intro");
        Video.SetPlayRate(2);
        Run(1);
        // One second at double rate moves the position by 2000 ms, counted from where the pause
        // left it.
        Assert.Equal(position + 2000, Video.GetCurrentTimeMs(), tolerance: 1);
        Assert.Single(Opened);

        // Play installs the counting callback again while this one runs, so the stop itself leaves
        // finishCount at 0 and only the second video's end raises it to 1.
        Video.SetFinishCallBack(() => Play("intro"));
        Video.StopVideo();
        Run(1);
        Assert.Single(panel.GetAll<VideoDisplay>(includeInactive: true));
        // 9950 ms plus the 100 ms below passes the end at 10 s.
        Video.SetCurrentTimeMs(9950);
        Run(0.1);
        Assert.Equal((2, 1), (Opened.Count(), finishCount));
    }

    [Fact]
    public void Test_panel_plays_pauses_and_skips_with_its_buttons()
    {
        package.Put("assets/res/video/game.mp4", [1]);
        var canvas = stage.App.World.Create("Canvas").Transform;
        string[] buttons = ["btnPlay", "btnStop", "btnSkip"];
        foreach (var (index, name) in buttons.Index())
        {
            var button = stage.App.World.Create(name, canvas).Transform;
            button.MakeRect().SizeDelta = new Vector2(50);
            // Centres lie at x = 100, 200 and 300 with a width of 50, so a click at 150 hits none
            // of them.
            button.Position = new Vector3(100 * (index + 1), 100, 0);
        }
        panel.Add<TestVideo>();

        Assert.Equal((false, false), Click(x: 150));
        Assert.Equal((true, true), Click(x: 100));
        Assert.Equal((true, false), Click(x: 200));
        Assert.Equal((false, false), Click(x: 300));

        (bool IsOpen, bool Advances) Click(float x)
        {
            foreach (var kind in (WindowEventKind[])[WindowEventKind.PointerPressed, WindowEventKind.PointerReleased])
            {
                window.Push(new WindowEvent(kind, x, 100));
                // Press and release are handled in separate frames.
                Run(0.2);
            }
            var position = Video.GetCurrentTimeMs();
            Run(0.2);
            return (Video.GetDurationMs() > 0, Video.GetCurrentTimeMs() > position);
        }
    }

    [Theory]
    [InlineData(0, "file:///persistent/res/video/intro.mp4")]
    [InlineData(1, "jar:file:///package!/assets/res/video/intro.mp4")]
    public void The_first_source_that_has_the_video_is_used(int policy, string path)
    {
        stage.App.Files.Write($"{PathManager.PersistentDataPath}video/intro.mp4", [2]);
        LoadResPolicy.InitAllPairs();
        LoadResPolicy.SetPolicy(policy);
        // Both lists name the video and both places hold it, so the policy alone decides which is
        // opened.
        foreach (var list in new[] { EPairType.InPackage, EPairType.Persistent })
        {
            LoadResPolicy.FindPairByType(list)!.AddHot(new FileInfoData("video/intro.mp4", "", 1, EResType.None));
        }
        Play("intro");
        Assert.EndsWith($"path:{path} ", Assert.Single(Opened));
        Assert.True(Video.IsAlive());
    }

    [Theory]
    [InlineData("missing", 4)]
    [InlineData("unlisted", 6)]
    [InlineData("../../outside", 4)]
    [InlineData("", 4)]
    public void A_video_that_cannot_be_opened_is_logged_and_finishes_at_once(string name, int policy)
    {
        package.Put("assets/outside.mp4", [1]);
        // For "../../outside" a real file lies where the name leads from assets/res/video, so a
        // missing file cannot be the reason for the failure.
        LoadResPolicy.SetPolicy(policy);
        Play(name);
        Assert.NotEmpty(stage.Errors);
        // No step has run since Play: the finish action and the unmuting both happen within the
        // call.
        Assert.Equal((1, false, false), (finishCount, Video.IsAlive(), IsGameMuted));
    }
}
