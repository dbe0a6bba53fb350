/*
 * Builds one pipeline on the loopback port: connection tracking, request tracking, static files if
 * a content folder is set, then the back end for whatever is left. The two tracking steps share
 * one object, which needs both to tell idle connections from busy ones.
 */
using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting;
using Microsoft.Extensions.FileProviders;

namespace Vorn.Server;

static class WebServer
{
    /// <summary>Starts Kestrel on loopback for the back end and the content. Ignores ASP.NET configuration sources.</summary>
    public static async Task<WebApplication> Start(BackEnd backEnd, Settings settings)
    {
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        var connections = new WebConnections(settings.MaxWebConnections);
        builder.WebHost.UseKestrelCore().ConfigureKestrel(options =>
        {
            options.Listen(IPAddress.Loopback, settings.WebPort, listen => listen.Use(connections.TrackConnection));
            options.Limits.MaxRequestBodySize = 64 * 1024;
        });
        var app = builder.Build();
        // Comes before the static files, so that a connection receiving one counts as busy too.
        app.Use(connections.TrackRequest);
        if (settings.Content != null)
        {
            var files = new PhysicalFileProvider(settings.Content);
            app.UseStaticFiles(new StaticFileOptions { FileProvider = files, ServeUnknownFileTypes = true });
        }
        app.Run(backEnd.Serve);
        await app.StartAsync();
        return app;
    }
}
