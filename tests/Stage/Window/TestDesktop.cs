using Vorn.Engine;

namespace Vorn.World.Tests;

/// <summary>A virtual display, a server process and a home folder, on which a test starts the game once or repeatedly.</summary>
sealed class TestDesktop : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vorn-desktop-");

    public TestDesktop(int width = 720, int height = 1280)
    {
        Server = new GameServer(Path.Combine(folder.FullName, "server"));
        Input = new InputDriver(width, height);
    }

    public GameServer Server { get; }

    public InputDriver Input { get; }

    /// <param name="change">Overrides parts of the default app setup.</param>
    public GameWindow Start(Func<AppSetup, AppSetup>? change = null) =>
        new(Path.Combine(folder.FullName, "home"), Server, Input, change);

    public void Dispose()
    {
        Server.Dispose();
        Input.Dispose();
        folder.Delete(recursive: true);
    }
}
