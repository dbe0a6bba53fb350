using System.Net.Http.Json;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vorn.Server.Tests;

/// <summary>Asks the web back end as the game does.</summary>
sealed class WebClient(int port, string folder) : IDisposable
{
    readonly HttpClient http = new();

    /// <param name="fields">Name, value, name, value and so on.</param>
    public Task<JsonElement> Ask(string method, params string[] fields) => Ask(method, fields, []);

    public async Task<JsonElement> Ask(string method, string[] fields, byte[][] pictures)
    {
        var form = new SortedDictionary<string, string>(StringComparer.Ordinal) { ["method"] = method };
        foreach (var pair in fields.Chunk(2)) form.Add(pair[0], pair[1]);
        var signed = form.Where(field => field.Key is not ("content" or "title"));
        var text = string.Join('&', signed.Select(field => field.Key + field.Value));
        var key = File.ReadAllText(Path.Combine(folder, "web-key"));
        form.TryAdd("sign", Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text + key))));
        using var body = pictures.Length == 0 ? (HttpContent)new FormUrlEncodedContent(form) : ToParts(form, pictures);
        using var answer = await http.PostAsync($"http://127.0.0.1:{port}", body);
        return await answer.Content.ReadFromJsonAsync<JsonElement>();
    }

    /// <summary>Registers or signs in, and returns the token, or the word that says why there is none.</summary>
    public async Task<string> GetToken(string method, string account, string password = "sesame")
    {
        var answer = await Ask(method, "account", account, "password", password);
        return answer.GetProperty("state").GetString() == "success"
            ? answer.GetProperty("data").GetProperty("token").GetString()!
            : answer.GetProperty("info").GetString()!;
    }

    public void Dispose() => http.Dispose();

    static MultipartFormDataContent ToParts(IDictionary<string, string> form, byte[][] pictures)
    {
        var parts = new MultipartFormDataContent();
        foreach (var (name, value) in form) parts.Add(new StringContent(value), name);
        for (var i = 0; i < pictures.Length; i++) parts.Add(new ByteArrayContent(pictures[i]), $"img_url_{i}", "../../name");
        return parts;
    }
}
