using System.Collections.Concurrent;
using System.Net;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>The first start after installation, including recovery when servers don't respond.</summary>
public sealed class FirstStartTests : IDisposable
{
    /// <summary>Position of the loading dialog's button, in pixels from the upper left corner.</summary>
    const int ButtonX = 370, ButtonY = 744;

    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vorn-first-");
    readonly string world = GameWindow.Publish();
    readonly Person person = new();
    readonly GameServer server;

    public FirstStartTests() => server = new GameServer(Path.Combine(folder.FullName, "server"), world);

    public void Dispose()
    {
        server.Dispose();
        person.Dispose();
        folder.Delete(recursive: true);
    }

    [Fact]
    public void First_start_downloads_new_content_and_second_start_downloads_nothing()
    {
        var line = new Line { Delay = TimeSpan.FromMilliseconds(20) };
        using (var start = Start(line))
        {
            start.Until(() => line.Asked.Count(IsFile) > 10);
            start.Keep("update");
            start.Until(() => MainUpdate.Instance.IsLoginViewLoaded);
            // Optional files download in the background while the game runs.
            start.Until(() => line.Asked.Any(static address => IsFile(address) && address.Contains("/optional/")));
            start.Until(() => OpResLoadManager.Instance.IsFinish);
        }
        line = new Line();
        using (var start = Start(line))
        {
            start.Until(() => MainUpdate.Instance.IsLoginViewLoaded);
            Assert.DoesNotContain(line.Asked, IsFile);
        }
    }

    /// <summary>Makes each request fail once, in startup order.</summary>
    [Fact]
    public void Every_update_dialog_has_a_button_that_resumes_the_update()
    {
        var line = new Line();
        using var start = Start(line);
        (string Place, string Tip)[] failures =
        [
            ("getStrongSource", GameTips.PhpFile), ("get_source_list", GameTips.PhpFile), ("/signed.txt", GameTips.PhpFile),
            ("/opinfo.txt", GameTips.ResOpInfoFail), (".bndl", GameTips.ResHotFail), ("/info.txt", GameTips.LoadInfoFailTip),
        ];
        line.Broken = failures[0].Place;
        foreach (var (i, (place, tip)) in failures.Index())
        {
            start.Until(() => Dialog != null);
            Assert.Equal((place, tip), (line.Broken, Dialog));
            start.Keep($"tip-{i + 1}");
            line.Broken = failures.ElementAtOrDefault(i + 1).Place;
            person.Click(ButtonX, ButtonY);
            start.Until(() => Dialog == null);
        }
        start.Until(() => MainUpdate.Instance.IsLoginViewLoaded);
    }

    /// <summary>The text of the loading screen's dialog; null if no dialog is open.</summary>
    static string? Dialog => MainUpdate.Instance.Object.Get<LoadingView>()?.Dialog;

    /// <summary>True for a content file, false for a file list.</summary>
    static bool IsFile(string address) =>
        address.Contains("/res/") && !address.EndsWith("info.txt") && !address.EndsWith("signed.txt");

    /// <summary>Uses the real clock, because the network takes real time.</summary>
    GameWindow Start(Line line) => new(Path.Combine(folder.FullName, "home"), world, server, person, setup => setup with
    {
        Network = () => line, FrameLength = null,
    });

    /// <summary>An HTTP handler that can delay or fail requests.</summary>
    sealed class Line() : DelegatingHandler(Web.OverNetwork())
    {
        public ConcurrentQueue<string> Asked { get; } = [];

        public TimeSpan Delay { get; init; }

        /// <summary>Requests whose URL or body contains this text fail.</summary>
        public volatile string? Broken;

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            var question = request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellation);
            Asked.Enqueue($"{request.RequestUri}");
            await Task.Delay(Delay, cancellation);
            var isBroken = Broken is { } part && $"{request.RequestUri} {question}".Contains(part);
            return isBroken ? new HttpResponseMessage(HttpStatusCode.BadGateway) : await base.SendAsync(request, cancellation);
        }
    }
}
