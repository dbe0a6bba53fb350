using System.Collections.Concurrent;
using System.Net;
using Vorn.Engine;

namespace Vorn.Update.Tests;

/// <summary>The way to the servers, which remembers what they answered, so that many runs take no longer than one.</summary>
sealed class Memory : DelegatingHandler
{
    readonly ConcurrentDictionary<string, (HttpStatusCode Status, byte[] Body)> answers = [];

    public Memory() => InnerHandler = Web.OverNetwork();

    /// <summary>What files were asked for since it was last cleared.</summary>
    public ConcurrentQueue<string> Asked { get; } = [];

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        var question = request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellation);
        var key = $"{request.RequestUri} {question}";
        Asked.Enqueue(request.RequestUri!.AbsolutePath.Split("/res/")[^1]);
        if (!answers.TryGetValue(key, out var known))
        {
            using var answer = await base.SendAsync(request, cancellation);
            answers[key] = known = (answer.StatusCode, await answer.Content.ReadAsByteArrayAsync(cancellation));
        }
        return new HttpResponseMessage(known.Status) { Content = new ByteArrayContent(known.Body) };
    }

    // Each start of the game disposes its network.
    protected override void Dispose(bool disposing) { }
}

/// <summary>Somebody between the player and the servers, who changes answers as he likes.</summary>
/// <param name="change">Gets the address and the answer.</param>
sealed class Meddler(Func<string, byte[], HttpContent?> change) : DelegatingHandler(Web.OverNetwork())
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        using var answer = await base.SendAsync(request, cancellation);
        var body = await answer.Content.ReadAsByteArrayAsync(cancellation);
        var changed = change(request.RequestUri!.AbsolutePath, body);
        return changed == null
            ? new HttpResponseMessage(answer.StatusCode) { Content = new ByteArrayContent(body) }
            : new HttpResponseMessage { Content = changed };
    }
}
