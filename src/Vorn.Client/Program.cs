using System.Runtime.InteropServices;
using Vorn.Client;
using Vorn.Engine;
using Vorn.Engine.Platform;

try
{
    var options = Options.Read(args);
    using var app = new App(Desktop.Open(options.ToDesktop()));
    // Ctrl+C and a system that shuts down end the program in order; asked a second time, it ends at once.
    void End(PosixSignalContext signal)
    {
        signal.Cancel = !app.Quitting;
        app.Quit();
    }
    using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
    using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
    FirstScene.Build();
    app.Run();
    return app.ExitCode;
}
catch (StartFailure failure)
{
    Console.Error.WriteLine(failure.Message);
    return 1;
}
