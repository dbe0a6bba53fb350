using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;

namespace Vorn.Server;

static class WebServer
{
    /// <summary>Starts a web server on this machine. It reads no settings but these.</summary>
    public static async Task<WebApplication> Start(BackEnd backEnd, int port)
    {
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(options =>
        {
            options.Listen(IPAddress.Loopback, port);
            options.Limits.MaxConcurrentConnections = 100;
            options.Limits.MaxRequestBodySize = 64 * 1024;
        });
        var app = builder.Build();
        app.Run(backEnd.Serve);
        await app.StartAsync();
        return app;
    }
}
