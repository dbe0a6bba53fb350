using System.Net;
using System.Text.Json;
using Microsoft.AspNetCore.Http;
using Vorn.Server;

namespace Vorn.World.Tests;

/// <summary>Serves a client's web requests synchronously, from the back end and the published content.</summary>
/// <param name="delay">Called with the name of a back-end method; its response is held back until the task completes.</param>
sealed class LocalWeb(BackEnd backEnd, string content, Func<string, Task> delay) : HttpMessageHandler
{
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        if (request.Content is not { } form) return Respond(Read(content + request.RequestUri!.LocalPath), Task.CompletedTask);
        var (method, body) = Task.Run(() => Post(form), cancellationToken).GetAwaiter().GetResult();
        return Respond(body, delay(method));
    }

    static async Task<HttpResponseMessage> Respond(byte[]? body, Task ready)
    {
        await ready;
        return body is null
            ? new HttpResponseMessage(HttpStatusCode.NotFound)
            : new HttpResponseMessage { Content = new ByteArrayContent(body) };
    }

    static byte[]? Read(string path) => File.Exists(path) ? File.ReadAllBytes(path) : null;

    async Task<(string Method, byte[] Body)> Post(HttpContent form)
    {
        var request = new DefaultHttpContext().Request;
        request.ContentType = form.Headers.ContentType?.ToString();
        request.Body = await form.ReadAsStreamAsync();
        var fields = await request.ReadFormAsync();
        var response = await backEnd.Dispatch(fields, IPAddress.Loopback);
        return (fields["method"].ToString(), JsonSerializer.SerializeToUtf8Bytes(response, JsonSerializerOptions.Web));
    }
}
