/*
 * Accepts connections on the loopback address, reads one request from each and leaves the answer
 * to the function given to the constructor. The constructor already starts the accept loop, so Url
 * can be used at once. Each connection is served by a task of its own and closed after its
 * response. In secure mode the stream is first wrapped in TLS with a self-signed certificate.
 * Dispose closes the listener, and the exception this causes ends the loop.
 */
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;

namespace Vorn.Engine.Tests;

/// <summary>An HTTP server on a free loopback port. Tests write the raw response, so it can be malformed.</summary>
sealed class LoopbackServer : IDisposable
{
    /// <summary>
    /// Port 0 asks the system for a free port.
    /// </summary>
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly Func<string, Stream, Task> respond;
    readonly X509Certificate2? certificate;

    /// <param name="respond">Receives the whole request as text, and the response stream.</param>
    public LoopbackServer(Func<string, Stream, Task> respond, bool secure = false)
    {
        this.respond = respond;
        if (secure) certificate = MakeCertificate();
        listener.Start();
        // The real port number is known only once the listener has started.
        Url = $"{(secure ? "https" : "http")}://localhost:{((IPEndPoint)listener.LocalEndpoint).Port}";
        // The loop is not awaited, as it runs until the listener is disposed.
        _ = Serve();
    }

    public string Url { get; }

    /// <summary>
    /// Line ends become CRLF, as HTTP demands, so callers can write plain line breaks.
    /// </summary>
    public static Task Write(Stream to, string text) =>
        to.WriteAsync(Encoding.UTF8.GetBytes(text.ReplaceLineEndings("\r\n"))).AsTask();

    /// <summary>Writes a complete response with a correct Content-Length.</summary>
    public static Task Respond(Stream to, string body, string head = "200 OK") =>
        Write(to, $"HTTP/1.1 {head}\nContent-Length: {Encoding.UTF8.GetByteCount(body)}\nConnection: close\n\n{body}");

    public void Dispose()
    {
        listener.Dispose();
        certificate?.Dispose();
    }

    async Task Serve()
    {
        try
        {
            while (true) _ = Serve(await listener.AcceptTcpClientAsync());
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            // The listener was disposed at the end of the test.
        }
    }

    async Task Serve(TcpClient client)
    {
        using (client)
        {
            try
            {
                Stream stream = client.GetStream();
                if (certificate != null)
                {
                    var secure = new SslStream(stream);
                    await secure.AuthenticateAsServerAsync(certificate);
                    stream = secure;
                }
                // The stream is the TLS one in secure mode, so the function deals with plain text
                // either way.
                await respond(await ReadRequest(stream), stream);
            }
            catch (Exception e) when (e is IOException or System.Security.Authentication.AuthenticationException)
            {
                // The client disconnected.
            }
        }
    }

    /// <summary>
    /// Collects data until the header's blank line has arrived and the body has as many bytes as
    /// Content-Length states. A request without that header counts as having no body.
    /// </summary>
    static async Task<string> ReadRequest(Stream stream)
    {
        var text = "";
        var buffer = new byte[1 << 16];
        while (true)
        {
            var count = await stream.ReadAsync(buffer);
            text += Encoding.UTF8.GetString(buffer, 0, count);
            var parts = text.Split("\r\n\r\n", 2);
            // "Content-Length: " has 16 characters, so the range keeps the number. A '\r' may
            // still follow it, which int.Parse accepts as white space.
            var length = parts[0].Split('\n').FirstOrDefault(line => line.StartsWith("Content-Length: "))?[16..] ?? "0";
            // A count of 0 means that the client sends no more, so the text is returned even if it
            // is incomplete.
            if (count == 0 || (parts.Length == 2 && Encoding.UTF8.GetByteCount(parts[1]) >= int.Parse(length))) return text;
        }
    }

    static X509Certificate2 MakeCertificate()
    {
        using var key = RSA.Create(2048);
        var request = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        var names = new SubjectAlternativeNameBuilder();
        // Clients compare the host in the address with this name, so it must match the host used
        // in Url.
        names.AddDnsName("localhost");
        request.CertificateExtensions.Add(names.Build());
        // The start lies a day back, so the certificate is valid right away.
        return request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1));
    }
}
