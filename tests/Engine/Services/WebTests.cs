/*
 * Checks the app's web client against real loopback servers and against in-memory files that stand
 * for its local folders. Each test builds its own stage whose network handler is the real one,
 * starts a request through the app, and steps frames until the request reports that it is done.
 * Requests complete during a step, so a test that never steps sees no result. The stage clock is
 * manual, which lets time-outs be tested without waiting for them.
 */
using System.Text.RegularExpressions;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class WebTests : IDisposable
{
    readonly MemoryFiles persistent = new("/persistent");
    readonly MemoryFiles package = new("/app.zip");
    readonly Stage stage;

    /// <summary>
    /// Field initialisers run before this body, so both file stores exist when the lambda hands
    /// them to the setup. They stay reachable as fields, so tests can add files after the app has
    /// started.
    /// </summary>
    public WebTests() => stage = new Stage(
        change: setup => setup with { Network = Web.CreateNetworkHandler, Persistent = persistent, Package = package });

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Gives the download coroutine an owner that a test can destroy.
    /// </summary>
    sealed class Host : Component;

    /// <summary>Steps frames without advancing game time until the request completes.</summary>
    WebRequest End(WebRequest request)
    {
        // A request may not finish inside the call that starts it, not even one that fails at
        // once, so callers can rely on waiting for it.
        Assert.False(request.Done);
        // StepUntil adds zero seconds per frame here, so the app clock cannot time a request out
        // while the socket works in real time.
        stage.StepUntil(() => request.Done);
        return request;
    }

    [Fact]
    public void Response_is_received_in_full()
    {
        // The server answers 好 only if the path arrives percent-encoded as UTF-8 with its query
        // intact, so the assertion on the text also checks the request line.
        using var server = new LoopbackServer((request, back) =>
            LoopbackServer.Respond(back, request.StartsWith("GET /%E7%81%AF?a=1 ") ? "好" : "what?"));
        var request = End(stage.App.Web.Get(server.Url + "/灯?a=1"));
        // One character but three bytes: 好 takes three bytes in UTF-8, so Bytes holds the raw body
        // and Text the decoded one.
        Assert.Equal(("", "好", 3), (request.Error, request.Text, request.Bytes.Length));

        using var empty = new LoopbackServer((_, back) => LoopbackServer.Respond(back, ""));
        request = End(stage.App.Web.Get(empty.Url));
        Assert.Equal(("", 0), (request.Error, request.Bytes.Length));
    }

    [Fact]
    public void Post_sends_its_fields_in_order()
    {
        // The server echoes the whole request as its body, so the assertions below read the
        // headers and form exactly as sent.
        using var server = new LoopbackServer((request, back) => LoopbackServer.Respond(back, request));
        var fields = new WebForm { { "version", "1" }, { "method", "a b&c" }, { "内容", "好" } };
        var text = End(stage.App.Web.Post(server.Url, fields)).Text;
        Assert.Contains("Content-Type: application/x-www-form-urlencoded", text);
        Assert.EndsWith("\r\n\r\nversion=1&method=a+b%26c&%E5%86%85%E5%AE%B9=%E5%A5%BD", text);

        // A byte array among the fields switches the form from URL encoding to multipart. The
        // quote and line break in the first name must come out as %22 and %0D%0A, or they would
        // end the quoted name and start a new header.
        var parts = new WebForm { { "标\"题\r\nX: y", "好" }, { "img_url", "PNG"u8.ToArray() } };
        text = End(stage.App.Web.Post(server.Url, parts)).Text;
        var boundary = Regex.Match(text, "Content-Type: multipart/form-data; boundary=(\\w+)").Groups[1].Value;
        Assert.EndsWith(
            $"""
            --{boundary}
            Content-Disposition: form-data; name="标%22题%0D%0AX: y"

            好
            --{boundary}
            Content-Disposition: form-data; name="img_url"; filename="img_url"
            Content-Type: application/octet-stream

            PNG
            --{boundary}--

            """.ReplaceLineEndings("\r\n"), text);
    }

    /// <summary>
    /// Each path selects one server reply in the switch below. The expected text is looked for in
    /// the error if there is one, otherwise in the body; "found" marks the cases that succeed.
    /// </summary>
    [Theory]
    [InlineData("/here", "found")]
    [InlineData("/away", "found")]
    [InlineData("/file", "")]
    [InlineData("/loop", "302")]
    [InlineData("/missing", "404")]
    [InlineData("/broken", "500")]
    [InlineData("/short", "ended")]
    [InlineData("/endless", "longer than 16777216 bytes")]
    public void Server_faults_are_reported_as_errors(string path, string expected)
    {
        using var server = new LoopbackServer(async (request, back) => await (request.Split(' ')[1] switch
        {
            "/here" => LoopbackServer.Respond(back, "found"),
            "/away" => LoopbackServer.Respond(back, "moved", "302 Found\nLocation: /here"),
            "/file" => LoopbackServer.Respond(back, "moved", "302 Found\nLocation: file:///persistent/secret"),
            "/loop" => LoopbackServer.Respond(back, "moved", "302 Found\nLocation: /loop"),
            "/broken" => LoopbackServer.Respond(back, "sorry", "500 Broken"),
            "/short" => LoopbackServer.Write(back, "HTTP/1.1 200 OK\nContent-Length: 100\n\nhalf"),
            "/endless" => Flood(back),
            _ => LoopbackServer.Respond(back, "what?", "404 Not Found"),
        }));
        // The file that the /file redirect points to does exist, so that request has to fail
        // because of the redirect and not because the file is missing.
        persistent.Put("secret", [1]);
        var request = End(stage.App.Web.Get(server.Url + path));
        Assert.Contains(expected, request.Error.Length > 0 ? request.Error : request.Text);
        Assert.True(request.Error.Length == 0 || request.Bytes.Length == 0);
        // Only /short counts as a lost connection: it promises 100 bytes and sends 4. An error
        // status, a refused redirect or an overlong body is a failure with the connection intact.
        Assert.Equal(path == "/short", request.LostConnection);

        // Lowers the limit from 16 MiB to 1 MiB, so the second endless reply is cut off sooner.
        stage.App.Web.MaxLength = 1 << 20;
        request = End(stage.App.Web.GetFile(server.Url + path, "/persistent/res/new"));
        // A failed download may leave nothing at the target path, even when part of the body has
        // arrived.
        Assert.Equal(expected == "found", stage.App.Files.Exists("/persistent/res/new"));
        Assert.Equal(expected == "found", request.Error == "");
    }

    static async Task Flood(Stream back)
    {
        // Without a Content-Length the body lasts until the connection closes, so the client has
        // to stop by counting bytes. The loop below ends when a write fails after the client has
        // gone.
        await LoopbackServer.Write(back, "HTTP/1.1 200 OK\n\n");
        while (true) await back.WriteAsync(new byte[1 << 16]);
    }

    [Theory]
    [InlineData("http://localhost:1/")]
    [InlineData("ftp://localhost/x")]
    [InlineData("javascript:alert(1)")]
    [InlineData("/etc/passwd")]
    [InlineData("file:///etc/passwd")]
    [InlineData("jar:file:///app.zip!/assets/res/missing")]
    [InlineData("")]
    public void Unreachable_URL_is_reported_as_an_error(string address)
    {
        var request = End(stage.App.Web.Get(address));
        Assert.NotEmpty(request.Error);
        // Of these addresses only the http one gets as far as trying to connect; the others fail
        // on their scheme, their form or a missing file.
        Assert.Equal(address.StartsWith("http:"), request.LostConnection);
        Assert.NotEmpty(End(stage.App.Web.Post(address, [])).Error);
    }

    [Fact]
    public void Untrusted_certificate_is_rejected()
    {
        using var server = new LoopbackServer((_, back) => LoopbackServer.Respond(back, "trust me"), secure: true);
        var request = End(stage.App.Web.Get(server.Url));
        Assert.Contains("certificate", request.Error);
        Assert.Empty(request.Bytes);
    }

    [Fact]
    public void Local_URLs_respond_like_a_server_on_the_next_frame()
    {
        package.Put("assets/res/a", "in the package"u8.ToArray());
        persistent.Put("res/b", []);
        // The part after the exclamation mark is the path inside the package, here assets/res/a.
        var first = stage.App.Web.Get("jar:file:///app.zip!/assets/res/a");
        var second = stage.App.Web.Get("file:///persistent/res/b");
        Assert.False(first.Done || second.Done);
        stage.Step();
        Assert.True(first.Done && second.Done);
        Assert.Equal(("in the package", "", 0), (first.Text, first.Error + second.Error, second.Bytes.Length));
    }

    [Fact]
    public void Unresponsive_server_times_out_by_the_app_clock()
    {
        // The handler never answers, so nothing but the clock can end these requests.
        using var server = new LoopbackServer((_, _) => Task.Delay(Timeout.Infinite));
        var hurried = stage.App.Web.Get(server.Url, timeOut: 25);
        var patient = stage.App.Web.Get(server.Url);
        stage.Step(24.9);
        Assert.False(hurried.Done || patient.Done);
        // The clock now stands at 25.1 seconds, just past the limit of 25. The step of 80 below
        // takes it to 105.1, by which time the default limit must have run out too.
        stage.Step(0.2);
        Assert.Equal((true, false), (hurried.Done, patient.Done));
        stage.Step(80);
        Assert.True(patient.Done);
        Assert.True(hurried.Error.Length > 0 && patient.Error.Length > 0);
    }

    [Fact]
    public void Download_is_cancelled_with_its_owner()
    {
        TaskCompletionSource started = new(), disconnected = new();
        using var server = new LoopbackServer(async (_, back) =>
        {
            await LoopbackServer.Write(back, "HTTP/1.1 200 OK\n\nthe first bytes");
            started.SetResult();
            // The client sends nothing more, so this read ends only with the connection.
            await Task.WhenAny(back.ReadAsync(new byte[1]).AsTask());
            // Awaiting WhenAny does not rethrow a failure of the read, so this line is reached
            // whether the client closes the connection or resets it.
            disconnected.SetResult();
        });
        WebRequest? request = null;
        IEnumerator<Wait?> Download()
        {
            using (request = stage.App.Web.GetFile(server.Url, "/persistent/res/new")) yield return request;
        }
        var host = stage.World.Create("host").Add<Host>();
        host.Start(Download());
        stage.StepUntil(() => started.Task.IsCompleted);
        Assert.False(request!.Done);
        // The coroutine is suspended inside its using block, so ending it with its owner disposes
        // the request, which must then drop the connection and discard the bytes received.
        host.DestroyComponent();
        stage.Step(0);
        stage.Step(0);
        Assert.True(request.Done);
        stage.StepUntil(() => disconnected.Task.IsCompleted);
        Assert.Empty(stage.App.Files.List("/persistent"));
    }
}
