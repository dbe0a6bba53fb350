/*
 * Opens the desktop app from the arguments, builds the first scene and runs until the app quits; a
 * StartFailure prints its message and returns 1.
 */
using System.Runtime.InteropServices;
using Vorn.Client;
using Vorn.Engine;
using Vorn.Engine.Platform;

try
{
    var options = Options.Parse(args);
    using var app = new App(Desktop.Open(options.ToDesktop()));
    // Ctrl+C and SIGTERM quit cleanly; a second signal kills the process at once.
    void OnSignal(PosixSignalContext signal)
    {
        // Read before Quit: while the app isn't quitting yet, Cancel becomes true and holds back
        // the default termination.
        signal.Cancel = !app.Quitting;
        app.Quit();
    }
    using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, OnSignal);
    using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, OnSignal);
    FirstScene.Build();
    app.Run();
    return app.ExitCode;
}
catch (StartFailure failure)
{
    Console.Error.WriteLine(failure.Message);
    return 1;
}
