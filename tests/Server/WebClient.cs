/*
 * Plays the game's part towards the web back end. Post collects the method and fields in a form,
 * adds the signature from Sign, sends it to the server's port and returns the JSON reply. GetToken
 * uses it for registration and login. The signature needs the key file in the server's data
 * folder, so the server must have written it before the first request.
 */
using System.Net;
using System.Net.Http.Json;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vorn.Server.Tests;

/// <summary>Sends signed requests to the web back end, as the game does.</summary>
/// <param name="address">The client's own address, which may be any loopback address.</param>
sealed class WebClient(int port, string folder, string address = "127.0.0.1") : IDisposable
{
    readonly HttpClient http = new(new SocketsHttpHandler
    {
        ConnectCallback = async (context, cancellation) =>
        {
            var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
            // Binding before connecting decides which address the server sees as the client's, so
            // one machine can pose as several. Port 0 lets the system choose a free port.
            socket.Bind(new IPEndPoint(IPAddress.Parse(address), 0));
            await socket.ConnectAsync(context.DnsEndPoint, cancellation);
            return new NetworkStream(socket, ownsSocket: true);
        },
    });

    /// <param name="fields">Alternating names and values.</param>
    public Task<JsonElement> Post(string method, params string[] fields) => Post(method, fields, []);

    public async Task<JsonElement> Post(string method, string[] fields, byte[][] images)
    {
        var form = new Dictionary<string, string> { ["method"] = method };
        // Names and values have to come in pairs: an odd count fails on pair[1], and a repeated
        // name fails in Add.
        foreach (var pair in fields.Chunk(2)) form.Add(pair[0], pair[1]);
        // A test can pass its own sign field, which is then kept, to see how a wrong signature is
        // answered.
        form.TryAdd("sign", Sign(form, folder));
        using var body = images.Length == 0 ? (HttpContent)new FormUrlEncodedContent(form) : ToMultipart(form, images);
        using var response = await http.PostAsync($"http://127.0.0.1:{port}", body);
        // The status code is not checked, so error replies reach the caller as JSON too.
        return await response.Content.ReadFromJsonAsync<JsonElement>();
    }

    /// <summary>Registers or signs in. Returns the token, or the error code on failure.</summary>
    public async Task<string> GetToken(string method, string account, string password = "sesame")
    {
        var response = await Post(method, "account", account, "password", password);
        return response.GetProperty("state").GetString() == "success"
            ? response.GetProperty("data").GetProperty("token").GetString()!
            : response.GetProperty("info").GetString()!;
    }

    /// <param name="folder">The server's data folder, which contains the key.</param>
    public static string Sign(IDictionary<string, string> form, string folder)
    {
        // For the account Mira with the default password, User.register signs
        // "accountMira&methodUser.register&passwordsesame" followed by the key. Names and values
        // are joined without an equals sign. Ordinal order keeps the result independent of the
        // machine's culture, and content and title are left out.
        var signed = form.Where(field => field.Key is not ("content" or "title"))
            .OrderBy(field => field.Key, StringComparer.Ordinal);
        var text = string.Join('&', signed.Select(field => field.Key + field.Value));
        var key = File.ReadAllText(Path.Combine(folder, "web-key"));
        return Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text + key)));
    }

    public void Dispose() => http.Dispose();

    static MultipartFormDataContent ToMultipart(Dictionary<string, string> form, byte[][] images)
    {
        var parts = new MultipartFormDataContent();
        foreach (var (name, value) in form) parts.Add(new StringContent(value), name);
        // The file name tries to climb out of the folder; UserReportTests checks that the server
        // stores the images under names of its own.
        for (var i = 0; i < images.Length; i++) parts.Add(new ByteArrayContent(images[i]), $"img_url_{i}", "../../name");
        return parts;
    }
}
