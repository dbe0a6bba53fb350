using System.Net;
using System.Text;

namespace Vorn.Engine.Headless;

/// <summary>A network on which only those addresses answer that a test has given an answer for.</summary>
public sealed class FakeWeb : HttpMessageHandler
{
    readonly Dictionary<string, (HttpStatusCode Status, byte[] Body)?> answers = [];

    /// <summary>What was asked so far: addresses, and the bodies of posts.</summary>
    public List<(string Address, string Body)> Asked { get; } = [];

    public void Answer(string address, string text, HttpStatusCode status = HttpStatusCode.OK) =>
        Answer(address, Encoding.UTF8.GetBytes(text), status);

    public void Answer(string address, byte[] body, HttpStatusCode status = HttpStatusCode.OK) =>
        answers[address] = (status, body);

    /// <summary>Takes requests to an address and never answers them.</summary>
    public void KeepSilent(string address) => answers[address] = null;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        var address = request.RequestUri!.OriginalString;
        Asked.Add((address, request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellation)));
        if (!answers.TryGetValue(address, out var answer)) throw new HttpRequestException($"Nobody answers at {address}");
        if (answer == null) await Task.Delay(Timeout.Infinite, cancellation);
        return new HttpResponseMessage(answer!.Value.Status) { Content = new ByteArrayContent(answer.Value.Body) };
    }
}
