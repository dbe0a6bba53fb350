/*
 * Runs the server until a signal or the end of standard input completes the shared task, on which
 * the main flow waits before it disposes the server. The exit code is 0 after a normal stop, 1
 * after an I/O, socket or access error, and 2 for unusable settings.
 */
using System.Net.Sockets;
using System.Runtime.InteropServices;
using Vorn.Server;

if (Settings.Read(args) is not { } settings)
{
    Console.Error.WriteLine(Settings.Usage);
    return 2;
}
var end = new TaskCompletionSource();
using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
try
{
    await using var server = new GameServer(settings, TimeProvider.System, Random.Shared, Log);
    await server.Start();
    Console.WriteLine($"ready game={server.Port} web={server.WebPort}");
    // Exit when the parent process closes our standard input, so that the server is never orphaned.
    if (Console.IsInputRedirected) _ = Task.Run(WaitForParent);
    await end.Task;
    return 0;
}
catch (Exception e) when (e is IOException or SocketException or UnauthorizedAccessException)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}

void End(PosixSignalContext signal)
{
    // Suppresses the default termination, which would end the process before the server is
    // disposed.
    signal.Cancel = true;
    end.TrySetResult();
}

void WaitForParent()
{
    using var input = Console.OpenStandardInput();
    while (input.ReadByte() >= 0) { }
    end.TrySetResult();
}

static void Log(string line) => Console.Error.WriteLine($"{DateTime.Now:HH:mm:ss} {line}");
