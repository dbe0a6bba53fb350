using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Vorn.Engine.Headless;

/// <summary>An HTTP handler that serves the responses a test has registered; any other URL fails.</summary>
public sealed class FakeWeb : HttpMessageHandler
{
    readonly Dictionary<string, (HttpStatusCode Status, byte[] Body)?> responses = [];

    /// <summary>The requests so far: each URL and, for a POST, the body.</summary>
    public List<(string Address, string Body)> Requests { get; } = [];

    /// <summary>True makes every request fail as it does without a network.</summary>
    public bool IsOffline { get; set; }

    public void Respond(string url, string text, HttpStatusCode status = HttpStatusCode.OK) =>
        Respond(url, Encoding.UTF8.GetBytes(text), status);

    public void Respond(string url, byte[] body, HttpStatusCode status = HttpStatusCode.OK) =>
        responses[url] = (status, body);

    /// <summary>Makes requests to the URL hang until they are cancelled.</summary>
    public void NeverRespond(string url) => responses[url] = null;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        var url = request.RequestUri!.OriginalString;
        Requests.Add((url, request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellation)));
        if (IsOffline) throw new HttpRequestException("The network is down.", new SocketException());
        if (!responses.TryGetValue(url, out var response)) throw new HttpRequestException($"No response is set for {url}");
        if (response == null) await Task.Delay(Timeout.Infinite, cancellation);
        return new HttpResponseMessage(response!.Value.Status) { Content = new ByteArrayContent(response.Value.Body) };
    }
}
