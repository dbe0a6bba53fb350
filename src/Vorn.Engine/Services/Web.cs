using System.Buffers;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;

namespace Vorn.Engine;

/// <summary>
/// HTTP client that can also read <see cref="Files"/> paths. Every request completes in a later frame; failures are reported
/// through its error text, not thrown.
/// </summary>
public sealed class Web : IDisposable
{
    /// <summary>Maximum size in bytes of a response that is kept in memory. Larger content is downloaded to files.</summary>
    const int MaxBodyLength = 16 << 20;

    readonly App app;
    readonly TaskFactory workers;
    // Lazy, because creating it takes a frame or two.
    readonly Lazy<HttpClient> client;

    internal Web(App app, Func<HttpMessageHandler> network, TaskScheduler workers)
    {
        this.app = app;
        this.workers = new TaskFactory(workers);
        client = new Lazy<HttpClient>(() => new HttpClient(network()) { Timeout = Timeout.InfiniteTimeSpan });
    }

    /// <summary>
    /// Maximum size of a downloaded file in bytes; a longer response is an error. A checksum's length overrides it.
    /// </summary>
    public long MaxLength { get; set; } = 512L << 20;

    /// <summary>Creates the handler for real network access. Certificates are always validated.</summary>
    public static HttpMessageHandler CreateNetworkHandler() => new SocketsHttpHandler
    {
        UseCookies = false,
        Proxy = new LoopbackBypassProxy(),
        MaxAutomaticRedirections = 5,
        ConnectTimeout = TimeSpan.FromSeconds(20),
        // Picks up DNS changes while the game is running.
        PooledConnectionLifetime = TimeSpan.FromMinutes(10),
    };

    /// <summary>Whether the text is an absolute http or https URL, the only kinds that may be requested or opened.</summary>
    public static bool IsHttpUrl(string url, out Uri uri) =>
        Uri.TryCreate(url, UriKind.Absolute, out uri!) && uri.Scheme is "http" or "https";

    /// <param name="timeOut">Seconds for the whole response; 0 waits as long as data keeps arriving.</param>
    /// <param name="checksum">Expected length and hash of the response; a mismatch is an error. Null skips the check.</param>
    public WebRequest Get(string url, float timeOut = 0, FileChecksum? checksum = null) =>
        Start(timeOut, request => GetBytes(request, url, checksum));

    /// <summary>Downloads to a file. The write is atomic and survives a power cut.</summary>
    /// <inheritdoc cref="Get"/>
    public WebRequest GetFile(string url, string file, float timeOut = 0, FileChecksum? checksum = null) =>
        Start(timeOut, request => Save(request, url, file, checksum));

    /// <inheritdoc cref="Get"/>
    public WebRequest Post(string url, WebForm form, float timeOut = 0)
    {
        var content = form.ToContent();
        return Start(timeOut, request => Send(request, HttpMethod.Post, url, content, null, null));
    }

    /// <summary>Returns a request that sends nothing and fails with this error, for callers that reject a URL.</summary>
    public WebRequest Refuse(string error) => Start(0, _ => throw new InvalidOperationException(error));

    public void Dispose()
    {
        if (client.IsValueCreated) client.Value.Dispose();
    }

    /// <summary>True for a failure below HTTP, such as name resolution, TLS, or a connection that broke.</summary>
    static bool IsConnectionError(Exception e) =>
        e is HttpRequestException { InnerException: not null } or HttpIOException
        || e.GetBaseException() is SocketException or TimeoutException;

    WebRequest Start(float timeOut, Func<WebRequest, Task<byte[]>> work)
    {
        var request = new WebRequest(app.Clock, timeOut);
        request.Work = RunRequest(request, work);
        return request;
    }

    async Task RunRequest(WebRequest request, Func<WebRequest, Task<byte[]>> work)
    {
        byte[] bytes = [];
        var error = "";
        var lostConnection = false;
        try
        {
            bytes = await workers.StartNew(() => work(request)).Unwrap().ConfigureAwait(false);
        }
        catch (Exception e)
        {
            // The innermost exception has the actual cause.
            error = e.GetBaseException().Message;
            lostConnection = IsConnectionError(e);
        }
        app.Post(() => request.End(error, bytes, lostConnection));
    }

    Task<byte[]> GetBytes(WebRequest request, string url, FileChecksum? checksum) => IsHttpUrl(url, out _)
        ? Send(request, HttpMethod.Get, url, null, null, checksum)
        : Task.FromResult(ReadLocal(url, checksum));

    byte[] ReadLocal(string url, FileChecksum? checksum)
    {
        var file = app.Files.Read(url) ?? throw new FileNotFoundException($"There is no '{url}'.");
        if (checksum == null || checksum == FileChecksum.Of(file)) return file;
        throw new InvalidDataException($"'{url}' doesn't match its checksum.");
    }

    async Task<byte[]> Save(WebRequest request, string url, string file, FileChecksum? checksum)
    {
        using var newFile = app.Files.Create(file);
        await Send(request, HttpMethod.Get, url, null, newFile.Content, checksum).ConfigureAwait(false);
        newFile.Commit(durable: true);
        return [];
    }

    /// <param name="into">Receives the response body; if null, the body is returned.</param>
    async Task<byte[]> Send(
        WebRequest request, HttpMethod method, string url, HttpContent? content, Stream? into, FileChecksum? checksum)
    {
        if (!IsHttpUrl(url, out var uri)) throw new NotSupportedException($"'{url}' is not an HTTP URL.");
        using var message = new HttpRequestMessage(method, uri) { Content = content };
        var sending = client.Value.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, request.Stopped);
        using var response = await sending.ConfigureAwait(false);
        // A redirect that was not followed is a failure too.
        if (!response.IsSuccessStatusCode)
        {
            throw new HttpRequestException($"HTTP {(int)response.StatusCode} {response.ReasonPhrase}");
        }
        using var source = await response.Content.ReadAsStreamAsync(request.Stopped).ConfigureAwait(false);
        if (into != null)
        {
            await Copy(request, source, into, checksum, MaxLength).ConfigureAwait(false);
            return [];
        }
        // Preallocate from Content-Length, capped because the header is untrusted.
        using var body = new MemoryStream((int)Math.Clamp(response.Content.Headers.ContentLength ?? 0, 0, MaxBodyLength));
        await Copy(request, source, body, checksum, MaxBodyLength).ConfigureAwait(false);
        return body.Length == body.Capacity ? body.GetBuffer() : body.ToArray();
    }

    static async Task Copy(WebRequest request, Stream from, Stream to, FileChecksum? checksum, long maxLength)
    {
        maxLength = checksum?.Length ?? maxLength;
        using var hash = checksum == null ? null : IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        var buffer = ArrayPool<byte>.Shared.Rent(1 << 16);
        try
        {
            var length = 0L;
            while (await from.ReadAsync(buffer, request.Stopped).ConfigureAwait(false) is var count and > 0)
            {
                length += count;
                if (length > maxLength) throw new InvalidDataException($"The response is longer than {maxLength} bytes.");
                request.CountReceived(count);
                hash?.AppendData(buffer, 0, count);
                to.Write(buffer, 0, count);
            }
            if (hash != null && checksum != new FileChecksum(length, Convert.ToHexStringLower(hash.GetHashAndReset())))
            {
                throw new InvalidDataException("The response doesn't match its checksum.");
            }
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(buffer);
        }
    }

    /// <summary>The system proxy, bypassed for loopback addresses, which a proxy cannot reach.</summary>
    sealed class LoopbackBypassProxy : IWebProxy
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
