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

    readonly TestDesktop desktop = new();

    public void Dispose() => desktop.Dispose();

    [Fact]
    public void First_start_downloads_new_content_and_second_start_downloads_nothing()
    {
        var network = new FaultyNetwork { Delay = TimeSpan.FromMilliseconds(20) };
        using (var game = Start(network))
        {
            game.StepUntil(() => network.Requested.Count(IsFile) > 10);
            game.SaveScreenshot("update");
            game.StepUntil(() => MainUpdate.Instance.IsLoginViewLoaded);
            // Optional files download in the background while the game runs.
            game.StepUntil(() => network.Requested.Any(static url => IsFile(url) && url.Contains("/optional/")));
            game.StepUntil(() => OpResLoadManager.Instance.IsFinish);
        }
        network = new FaultyNetwork();
        using (var game = Start(network))
        {
            game.StepUntil(() => MainUpdate.Instance.IsLoginViewLoaded);
            Assert.DoesNotContain(network.Requested, IsFile);
        }
    }

    /// <summary>Makes each request fail once, in startup order.</summary>
    [Fact]
    public void Every_update_dialog_has_a_button_that_resumes_the_update()
    {
        var network = new FaultyNetwork();
        using var game = Start(network);
        (string Request, string Tip)[] failures =
        [
            ("getStrongSource", GameTips.PhpFile), ("get_source_list", GameTips.PhpFile), ("/signed.txt", GameTips.PhpFile),
            ("/opinfo.txt", GameTips.ResOpInfoFail), ("/info.txt", GameTips.LoadInfoFailTip), (".bndl", GameTips.ResHotFail),
        ];
        network.FailOn = failures[0].Request;
        foreach (var (i, (request, tip)) in failures.Index())
        {
            game.StepUntil(() => Dialog != null);
            Assert.Equal((request, tip), (network.FailOn, Dialog));
            game.SaveScreenshot($"tip-{i + 1}");
            network.FailOn = failures.ElementAtOrDefault(i + 1).Request;
            game.Input.Click(ButtonX, ButtonY);
            game.StepUntil(() => Dialog == null);
        }
        game.StepUntil(() => MainUpdate.Instance.IsLoginViewLoaded);
    }

    /// <summary>The text of the loading screen's dialog; null if no dialog is open.</summary>
    static string? Dialog => MainUpdate.Instance.Object.Get<LoadingView>()?.Dialog.tipContent;

    /// <summary>True for a content file, false for a file list.</summary>
    static bool IsFile(string url) =>
        url.Contains("/res/") && !url.EndsWith("info.txt") && !url.EndsWith("signed.txt");

    GameWindow Start(FaultyNetwork network) => desktop.Start(setup => setup with { Network = () => network });

    /// <summary>An HTTP handler that can delay or fail requests.</summary>
    sealed class FaultyNetwork() : DelegatingHandler(Web.CreateNetworkHandler())
    {
        public ConcurrentQueue<string> Requested { get; } = [];

        public TimeSpan Delay { get; init; }

        /// <summary>Requests whose URL or body contains this text fail.</summary>
        public volatile string? FailOn;

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            var body = request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellation);
            Requested.Enqueue($"{request.RequestUri}");
            await Task.Delay(Delay, cancellation);
            var isBroken = FailOn is { } part && $"{request.RequestUri} {body}".Contains(part);
            return isBroken ? new HttpResponseMessage(HttpStatusCode.BadGateway) : await base.SendAsync(request, cancellation);
        }
    }
}
