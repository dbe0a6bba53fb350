using System.Net;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;

namespace Vorn.Server;

/// <summary>
/// The web back end. Requests are form posts that name a method and are signed with a shared key. Responses are JSON objects
/// with a "state" member.
/// </summary>
sealed class BackEnd(string key, Action<string> log)
{
    /// <summary>In bytes. Forms are kept in memory, so only few may be as large as those with images.</summary>
    const long MaxFormSize = 256 << 10, MaxUploadSize = 8 << 20;

    const int MaxUploads = 16;

    readonly Dictionary<string, Func<IFormCollection, IPAddress, Task<ApiResponse>>> methods = [];

    /// <summary>Per-method fields that the signature excludes, in addition to "content".</summary>
    readonly HashSet<(string Method, string Field)> unsigned = [];

    int uploads;

    /// <param name="handler">Receives the form and the sender's address.</param>
    public void On(string method, Func<IFormCollection, IPAddress, Task<ApiResponse>> handler) => methods.Add(method, handler);

    public void On(string method, Func<IFormCollection, Task<ApiResponse>> handler) => On(method, (form, _) => handler(form));

    public void On(string method, Func<IFormCollection, ApiResponse> handler) =>
        On(method, form => Task.FromResult(handler(form)));

    public void LeaveUnsigned(string method, string field) => unsigned.Add((method, field));

    public async Task Serve(HttpContext context)
    {
        if (!HttpMethods.IsPost(context.Request.Method) || !context.Request.HasFormContentType)
        {
            context.Response.StatusCode = StatusCodes.Status404NotFound;
            return;
        }
        await context.Response.WriteAsJsonAsync(await Respond(context));
    }

    public async Task<ApiResponse> Dispatch(IFormCollection form, IPAddress sender)
    {
        if (!IsSigned(form)) return ApiResponse.Failed("wrong_sign");
        if (!methods.TryGetValue(form["method"].ToString(), out var method)) return ApiResponse.Failed("unknown_method");
        try
        {
            return await method(form, sender);
        }
        catch (Exception e)
        {
            log($"{form["method"]} failed: {e}");
            return ApiResponse.Failed("server_error");
        }
    }

    async Task<ApiResponse> Respond(HttpContext context)
    {
        var isUpload = context.Request.ContentType!.StartsWith("multipart/", StringComparison.OrdinalIgnoreCase);
        if (!isUpload) return await Respond(context, MaxFormSize);
        try
        {
            return Interlocked.Increment(ref uploads) <= MaxUploads
                ? await Respond(context, MaxUploadSize)
                : ApiResponse.Failed("busy");
        }
        finally
        {
            Interlocked.Decrement(ref uploads);
        }
    }

    async Task<ApiResponse> Respond(HttpContext context, long maxSize)
    {
        try
        {
            context.Features.GetRequiredFeature<IHttpMaxRequestBodySizeFeature>().MaxRequestBodySize = maxSize;
            var form = await context.Request.ReadFormAsync();
            return await Dispatch(form, context.Connection.RemoteIpAddress ?? IPAddress.None);
        }
        catch (InvalidDataException)
        {
            // The form has a zero byte, for example, or too many fields.
            return ApiResponse.Failed("wrong_form");
        }
    }

    /// <summary>"sign" is the MD5 of the signed fields, sorted by name, followed by the key.</summary>
    bool IsSigned(IFormCollection form)
    {
        var method = form["method"].ToString();
        var fields = form.Where(field => field.Key is not ("content" or "sign") && !unsigned.Contains((method, field.Key)))
            .OrderBy(field => field.Key, StringComparer.Ordinal);
        var text = string.Join('&', fields.Select(field => field.Key + field.Value)) + key;
        var sign = Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));
        return CryptographicOperations.FixedTimeEquals(
            Encoding.UTF8.GetBytes(sign), Encoding.UTF8.GetBytes(form["sign"].ToString()));
    }
}
