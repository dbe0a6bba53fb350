using System.Buffers;
using System.Net;
using System.Security.Cryptography;

namespace Vorn.Engine;

/// <summary>
/// Asks web servers, and reads the addresses of <see cref="Files"/> in the same way. Every request is answered, in a later
/// frame; what goes wrong is its error text.
/// </summary>
public sealed class Web : IDisposable
{
    readonly App app;
    readonly TaskFactory workers;
    // Made by the first request: it takes as long as a frame or two.
    readonly Lazy<HttpClient> client;

    internal Web(App app, Func<HttpMessageHandler> network, TaskScheduler workers)
    {
        this.app = app;
        this.workers = new TaskFactory(workers);
        client = new Lazy<HttpClient>(() => new HttpClient(network()) { Timeout = Timeout.InfiniteTimeSpan });
    }

    /// <summary>The longest answer in bytes; a longer one is an error.</summary>
    public long MaxLength { get; set; } = 512L << 20;

    /// <summary>What reaches real servers. Certificates are always checked.</summary>
    public static HttpMessageHandler OverNetwork() => new SocketsHttpHandler
    {
        UseCookies = false,
        Proxy = new OuterProxy(),
        MaxAutomaticRedirections = 5,
        ConnectTimeout = TimeSpan.FromSeconds(20),
        // Servers may move to another address while the game runs.
        PooledConnectionLifetime = TimeSpan.FromMinutes(10),
    };

    /// <summary>True for what may be asked or shown in a browser: nothing but http and https.</summary>
    public static bool IsAddress(string address, out Uri uri) =>
        Uri.TryCreate(address, UriKind.Absolute, out uri!) && uri.Scheme is "http" or "https";

    /// <param name="timeOut">Seconds for the whole answer; 0 lets it take as long as bytes arrive.</param>
    /// <param name="proof">What a server must send; anything else is an error. None takes whatever comes.</param>
    public WebRequest Get(string address, float timeOut = 0, FileProof? proof = null) =>
        Start(timeOut, request => GetBytes(request, address, proof));

    /// <summary>Gets an answer into a file, which appears when it is whole and stays when the power fails.</summary>
    /// <inheritdoc cref="Get"/>
    public WebRequest GetFile(string address, string file, float timeOut = 0, FileProof? proof = null) =>
        Start(timeOut, request => Save(request, address, file, proof));

    /// <inheritdoc cref="Get"/>
    public WebRequest Post(string address, WebForm form, float timeOut = 0)
    {
        var content = form.ToContent();
        return Start(timeOut, request => Send(request, HttpMethod.Post, address, content, null, null));
    }

    public void Dispose()
    {
        if (client.IsValueCreated) client.Value.Dispose();
    }

    WebRequest Start(float timeOut, Func<WebRequest, Task<byte[]>> work)
    {
        var request = new WebRequest(app.Clock, timeOut);
        request.Work = Answer(request, work);
        return request;
    }

    async Task Answer(WebRequest request, Func<WebRequest, Task<byte[]>> work)
    {
        byte[] bytes = [];
        var error = "";
        try
        {
            bytes = await workers.StartNew(() => work(request)).Unwrap().ConfigureAwait(false);
        }
        catch (Exception e)
        {
            // The innermost one tells what happened, those around it only where.
            error = e.GetBaseException().Message;
        }
        app.Post(() => request.End(error, bytes));
    }

    Task<byte[]> GetBytes(WebRequest request, string address, FileProof? proof) => IsAddress(address, out _)
        ? Send(request, HttpMethod.Get, address, null, null, proof)
        : Task.FromResult(app.Files.Read(address) ?? throw new FileNotFoundException($"There is no '{address}'."));

    async Task<byte[]> Save(WebRequest request, string address, string file, FileProof? proof)
    {
        using var draft = app.Files.Create(file);
        await Send(request, HttpMethod.Get, address, null, draft.Content, proof).ConfigureAwait(false);
        draft.Keep(lasting: true);
        return [];
    }

    /// <param name="into">Takes the answer; none returns it.</param>
    async Task<byte[]> Send(
        WebRequest request, HttpMethod method, string address, HttpContent? content, Stream? into, FileProof? proof)
    {
        if (!IsAddress(address, out var uri)) throw new NotSupportedException($"'{address}' is no web address.");
        using var message = new HttpRequestMessage(method, uri) { Content = content };
        var sending = client.Value.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, request.Stopped);
        using var answer = await sending.ConfigureAwait(false);
        // A redirection that wasn't followed is no answer either.
        if (!answer.IsSuccessStatusCode) throw new HttpRequestException($"HTTP {(int)answer.StatusCode} {answer.ReasonPhrase}");
        using var source = await answer.Content.ReadAsStreamAsync(request.Stopped).ConfigureAwait(false);
        if (into != null)
        {
            await Copy(request, source, into, proof).ConfigureAwait(false);
            return [];
        }
        // As long as the server says, within reason: it may lie.
        using var body = new MemoryStream((int)Math.Clamp(answer.Content.Headers.ContentLength ?? 0, 0, 1 << 24));
        await Copy(request, source, body, proof).ConfigureAwait(false);
        return body.Length == body.Capacity ? body.GetBuffer() : body.ToArray();
    }

    async Task Copy(WebRequest request, Stream from, Stream to, FileProof? proof)
    {
        var most = proof?.Length ?? MaxLength;
        using var hash = proof == null ? null : IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        var buffer = ArrayPool<byte>.Shared.Rent(1 << 16);
        try
        {
            var length = 0L;
            while (await from.ReadAsync(buffer, request.Stopped).ConfigureAwait(false) is var count and > 0)
            {
                length += count;
                if (length > most) throw new InvalidDataException($"The answer is longer than {most} bytes.");
                request.CountReceived(count);
                hash?.AppendData(buffer, 0, count);
                to.Write(buffer, 0, count);
            }
            if (hash != null && proof != new FileProof(length, Convert.ToHexStringLower(hash.GetHashAndReset())))
            {
                throw new InvalidDataException("The answer isn't the file that was promised.");
            }
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(buffer);
        }
    }

    /// <summary>The user's proxy, which knows no way back to servers on his own machine.</summary>
    sealed class OuterProxy : IWebProxy
    {
        public ICredentials? Credentials
        {
            get => HttpClient.DefaultProxy.Credentials;
            set => HttpClient.DefaultProxy.Credentials = value;
        }

        public Uri? GetProxy(Uri destination) => HttpClient.DefaultProxy.GetProxy(destination);

        public bool IsBypassed(Uri host) => host.IsLoopback || HttpClient.DefaultProxy.IsBypassed(host);
    }
}
