using System.Net;
using System.Text.Json;
using Microsoft.AspNetCore.Http;
using Vorn.Server;

namespace Vorn.World.Tests;

/// <summary>Serves a client's web requests synchronously, from the back end and the published content.</summary>
sealed class LocalWeb(BackEnd backEnd, string content) : HttpMessageHandler
{
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        var body = request.Content is { } form
            ? Task.Run(() => Post(form), cancellationToken).GetAwaiter().GetResult()
            : Read(content + request.RequestUri!.LocalPath);
        return Task.FromResult(body is null
            ? new HttpResponseMessage(HttpStatusCode.NotFound)
            : new HttpResponseMessage { Content = new ByteArrayContent(body) });
    }

    static byte[]? Read(string path) => File.Exists(path) ? File.ReadAllBytes(path) : null;

    async Task<byte[]> Post(HttpContent form)
    {
        var request = new DefaultHttpContext().Request;
        request.ContentType = form.Headers.ContentType?.ToString();
        request.Body = await form.ReadAsStreamAsync();
        var response = await backEnd.Dispatch(await request.ReadFormAsync(), IPAddress.Loopback);
        return JsonSerializer.SerializeToUtf8Bytes(response, JsonSerializerOptions.Web);
    }
}
