using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Serialization;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;

namespace Vorn.Server;

/// <summary>
/// The web back end: methods by name, asked for by form posts that are signed with a key both sides know. The answer is
/// JSON with a "state".
/// </summary>
sealed class BackEnd(string key, Action<string> log)
{
    /// <summary>Bytes. Players' pictures may be among it, which nothing else sends to this server.</summary>
    const long LongestForm = 8 << 20;

    readonly Dictionary<string, Func<IFormCollection, Task<Answer>>> methods = [];

    /// <summary>Fields of single methods that aren't signed, besides "content".</summary>
    readonly HashSet<(string Method, string Field)> unsigned = [];

    public void On(string method, Func<IFormCollection, Task<Answer>> handler) => methods.Add(method, handler);

    public void On(string method, Func<IFormCollection, Answer> handler) => On(method, form => Task.FromResult(handler(form)));

    public void LeaveUnsigned(string method, string field) => unsigned.Add((method, field));

    public async Task Serve(HttpContext context)
    {
        if (!HttpMethods.IsPost(context.Request.Method) || !context.Request.HasFormContentType)
        {
            context.Response.StatusCode = StatusCodes.Status404NotFound;
            return;
        }
        context.Features.GetRequiredFeature<IHttpMaxRequestBodySizeFeature>().MaxRequestBodySize = LongestForm;
        await context.Response.WriteAsJsonAsync(await Ask(await context.Request.ReadFormAsync()));
    }

    async Task<Answer> Ask(IFormCollection form)
    {
        if (!IsSigned(form)) return Answer.Failed("wrong_sign");
        if (!methods.TryGetValue(form["method"].ToString(), out var method)) return Answer.Failed("unknown_method");
        try
        {
            return await method(form);
        }
        catch (Exception e)
        {
            log($"{form["method"]} failed: {e}");
            return Answer.Failed("server_error");
        }
    }

    /// <summary>The sign is the MD5 of all other fields but "content", sorted by name, with the key behind them.</summary>
    bool IsSigned(IFormCollection form)
    {
        var method = form["method"].ToString();
        var fields = form.Where(field => field.Key is not ("content" or "sign") && !unsigned.Contains((method, field.Key)))
            .OrderBy(field => field.Key, StringComparer.Ordinal);
        var text = string.Join('&', fields.Select(field => field.Key + field.Value)) + key;
        var sign = Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));
        return CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(sign), Encoding.UTF8.GetBytes(form["sign"].ToString()));
    }
}

sealed record Answer(string State)
{
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public object? Data { get; private init; }

    /// <summary>Of the content server.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? Url { get; init; }

    /// <summary>Of the list of files that clients can fetch late.</summary>
    [JsonPropertyName("opurl")]
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? LateListUrl { get; init; }

    /// <summary>Why it failed, as a word for programs.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? Info { get; private init; }

    public static Answer Success(object? data = null) => new("success") { Data = data };

    public static Answer Failed(string info) => new("failed") { Info = info };
}
