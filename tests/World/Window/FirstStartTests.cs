using System.Collections.Concurrent;
using System.Net;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>The first start after installation, including recovery when servers don't respond.</summary>
[Collection(nameof(GameWindow))]
public sealed class FirstStartTests : IDisposable
{
    /// <summary>Position of the loading dialog's button, in pixels from the upper left corner.</summary>
    const int ButtonX = 370, ButtonY = 744;

    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vorn-first-");
    readonly InputDriver person = new();
    readonly GameServer server;

    public FirstStartTests() => server = new GameServer(Path.Combine(folder.FullName, "server"));

    public void Dispose()
    {
        server.Dispose();
        person.Dispose();
        folder.Delete(recursive: true);
    }

    [Fact]
    public void First_start_downloads_new_content_and_second_start_downloads_nothing()
    {
        var line = new FaultyNetwork { Delay = TimeSpan.FromMilliseconds(20) };
        using (var start = Start(line))
        {
            start.StepUntil(() => line.Requested.Count(IsFile) > 10);
            start.SaveScreenshot("update");
            start.StepUntil(() => MainUpdate.Instance.IsLoginViewLoaded);
            // Optional files download in the background while the game runs.
            start.StepUntil(() => line.Requested.Any(static address => IsFile(address) && address.Contains("/optional/")));
            start.StepUntil(() => OpResLoadManager.Instance.IsFinish);
        }
        line = new FaultyNetwork();
        using (var start = Start(line))
        {
            start.StepUntil(() => MainUpdate.Instance.IsLoginViewLoaded);
            Assert.DoesNotContain(line.Requested, IsFile);
        }
    }

    /// <summary>Makes each request fail once, in startup order.</summary>
    [Fact]
    public void Every_update_dialog_has_a_button_that_resumes_the_update()
    {
        var line = new FaultyNetwork();
        using var start = Start(line);
        (string Place, string Tip)[] failures =
        [
            ("getStrongSource", GameTips.PhpFile), ("get_source_list", GameTips.PhpFile), ("/signed.txt", GameTips.PhpFile),
            ("/opinfo.txt", GameTips.ResOpInfoFail), ("/info.txt", GameTips.LoadInfoFailTip), (".bndl", GameTips.ResHotFail),
        ];
        line.FailOn = failures[0].Place;
        foreach (var (i, (place, tip)) in failures.Index())
        {
            start.StepUntil(() => Dialog != null);
            Assert.Equal((place, tip), (line.FailOn, Dialog));
            start.SaveScreenshot($"tip-{i + 1}");
            line.FailOn = failures.ElementAtOrDefault(i + 1).Place;
            person.Click(ButtonX, ButtonY);
            start.StepUntil(() => Dialog == null);
        }
        start.StepUntil(() => MainUpdate.Instance.IsLoginViewLoaded);
    }

    /// <summary>The text of the loading screen's dialog; null if no dialog is open.</summary>
    static string? Dialog => MainUpdate.Instance.Object.Get<LoadingView>()?.Dialog.tipContent;

    /// <summary>True for a content file, false for a file list.</summary>
    static bool IsFile(string address) =>
        address.Contains("/res/") && !address.EndsWith("info.txt") && !address.EndsWith("signed.txt");

    /// <summary>Uses the real clock, because the network takes real time.</summary>
    GameWindow Start(FaultyNetwork line) => new(Path.Combine(folder.FullName, "home"), server, person, setup => setup with
    {
        Network = () => line,
        FixedDelta = null,
    });

    /// <summary>An HTTP handler that can delay or fail requests.</summary>
    sealed class FaultyNetwork() : DelegatingHandler(Web.CreateNetworkHandler())
    {
        public ConcurrentQueue<string> Requested { get; } = [];

        public TimeSpan Delay { get; init; }

        /// <summary>Requests whose URL or body contains this text fail.</summary>
        public volatile string? FailOn;

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            var question = request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellation);
            Requested.Enqueue($"{request.RequestUri}");
            await Task.Delay(Delay, cancellation);
            var isBroken = FailOn is { } part && $"{request.RequestUri} {question}".Contains(part);
            return isBroken ? new HttpResponseMessage(HttpStatusCode.BadGateway) : await base.SendAsync(request, cancellation);
        }
    }
}
