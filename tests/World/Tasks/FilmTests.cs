/*
 * Plays the film through its Lua module with decoders that work, are unavailable, fail or are
 * slow, and checks what the player sees and when the game goes on. The decoder is handed over when
 * the client joins, so it must be chosen before. The end of the film is recognised by a line that
 * the Lua callback prints to the client's log.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;

namespace Vorn.World.Tests;

public sealed class FilmTests
{
    /// <summary>
    /// Each case gives the least time until the callback and the number of logged errors. A film of
    /// 3 s that is watched must end between 2.9 and 3.2 s, while one that can't be played goes on
    /// at once.
    /// </summary>
    [Theory]
    [InlineData("watched", 2.9, 0)]
    [InlineData("skipped", 1, 0)]
    [InlineData("no decoder", 0, 1)]
    [InlineData("broken", 0, 2)]
    public void The_game_goes_on_once_after_the_film(string how, double seconds, int errors)
    {
        using var stage = new WorldStage();
        IVideoDecoder decoder = how == "broken"
            ? new FailingDecoder()
            : new FakeVideoDecoder(duration: 3) { IsAvailable = how != "no decoder" };
        var client = stage.Join("Mira", platform: () => new AppSetup { VideoDecoder = decoder });
        LuaManager.Instance.DoString("require('tasks/film').play(function() print('film done') end)");
        // The clock starts only when the manager exists, so that its creation doesn't count as
        // playing time.
        stage.StepUntil(static () => VideoManager.Instance != null);
        var start = stage.Time;
        if (how == "skipped")
        {
            stage.Wait(1);
            client.Tap("film_view", "skip");
        }
        stage.StepUntil(() => client.Lines.Exists(IsDone));
        Assert.InRange(stage.Time - start, seconds, seconds + 0.3);

        // Waits for as long as the film lasts, so that a second callback, such as one at the
        // regular end after a skip, would be caught.
        stage.Wait(3);
        Assert.Single(client.Lines, IsDone);
        Assert.False(Panels.Shows("film_view", "skip"));
        Assert.Equal(errors, client.Errors.Count());

        static bool IsDone(LogEntry line) => line.Text.Contains("film done");
    }

    [Fact]
    public void The_world_stays_in_view_until_the_first_frame_is_decoded()
    {
        var video = new SlowVideo();
        using var stage = new WorldStage();
        stage.Join("Mira", platform: () => new AppSetup { VideoDecoder = video });
        LuaManager.Instance.DoString("require('tasks/film').play()");
        stage.Wait(1);
        Assert.Equal((true, false), (Panels.Shows("film_view", "skip"), Panels.Shows("film_view", "paper")));
        video.HasFrame = true;
        stage.StepUntil(static () => Panels.Shows("film_view", "paper"));
    }

    /// <summary>
    /// Decoder and video are one object: Open returns the instance itself, so the test can let the
    /// first frame arrive while the film is already open.
    /// </summary>
    sealed class SlowVideo : IVideoDecoder, IVideo
    {
        public bool HasFrame { get; set; }

        public bool IsAvailable => true;

        public VideoInfo Info => new(Width: 9, Height: 16, Duration: 3, Sound: null);

        public IVideo Open(Files files, string address) => this;

        public void Seek(float time) { }

        public bool CopyFrame(float time, Span<byte> pixels) => HasFrame;

        public void Dispose() { }
    }

    /// <summary>
    /// Claims to be available, so that the failure comes only when the film is opened.
    /// </summary>
    sealed class FailingDecoder : IVideoDecoder
    {
        public bool IsAvailable => true;

        public IVideo Open(Files files, string address) => throw new InvalidDataException("it is no video");
    }
}
