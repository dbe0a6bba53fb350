using System.Collections.Concurrent;
using System.Net;
using System.Text;
using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Update.Tests;

/// <summary>Caches server responses, so that repeated updates don't wait for the network.</summary>
sealed class CachingHandler : DelegatingHandler
{
    readonly ConcurrentDictionary<string, (HttpStatusCode Status, byte[] Body)> cache = [];

    public CachingHandler() => InnerHandler = Web.CreateNetworkHandler();

    /// <summary>The files requested since the queue was last cleared.</summary>
    public ConcurrentQueue<string> Requested { get; } = [];

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        var requestBody = request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellation);
        // The game never waits for its step reports, so they would pile up on a server that gets little processor time.
        if (requestBody.Contains("UserLog.reportStep")) return new HttpResponseMessage();
        var key = $"{request.RequestUri} {requestBody}";
        Requested.Enqueue(request.RequestUri!.AbsolutePath.Split("/res/")[^1]);
        if (!cache.TryGetValue(key, out var cached))
        {
            using var response = await base.SendAsync(request, cancellation);
            cache[key] = cached = (response.StatusCode, await response.Content.ReadAsByteArrayAsync(cancellation));
        }
        return new HttpResponseMessage(cached.Status) { Content = new ByteArrayContent(cached.Body) };
    }

    // The game disposes its handler on every run, but this one is shared between runs.
    protected override void Dispose(bool disposing) { }
}

/// <summary>A man in the middle that can rewrite any response.</summary>
/// <param name="change">Receives the URL path and response body; returns a replacement, or null to keep the body.</param>
sealed class TamperingHandler(Func<string, byte[], HttpContent?> change) : DelegatingHandler(Web.CreateNetworkHandler())
{
    public static byte[] EditJson(byte[] body, Action<JsonNode> change)
    {
        var response = JsonNode.Parse(body)!;
        change(response);
        return Encoding.UTF8.GetBytes(response.ToJsonString());
    }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        using var response = await base.SendAsync(request, cancellation);
        var body = await response.Content.ReadAsByteArrayAsync(cancellation);
        var changed = change(request.RequestUri!.AbsolutePath, body);
        return changed == null
            ? new HttpResponseMessage(response.StatusCode) { Content = new ByteArrayContent(body) }
            : new HttpResponseMessage { Content = changed };
    }
}
