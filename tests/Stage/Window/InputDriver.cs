using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vorn.World.Tests;

/// <summary>Starts a private Xvfb display and sends mouse and keyboard input to it with xdotool.</summary>
sealed class InputDriver : IDisposable
{
    readonly Process screen;

    /// <param name="forThisProcess">False leaves this process's display alone, for a game that runs as a child process.</param>
    public InputDriver(int width = 720, int height = 1280, bool forThisProcess = true)
    {
        Size = $"{width}x{height}";
        // With -displayfd, Xvfb picks a free display and prints its number. Without -noreset, it would refuse connections
        // for a moment whenever its last client has left.
        screen = Run("Xvfb", "-displayfd", "1", "-screen", "0", $"{Size}x24", "-nolisten", "tcp", "-noreset");
        Display = ":" + screen.StandardOutput.ReadLine();
        if (!forThisProcess) return;
        SDL_setenv_unsafe("DISPLAY", Display, 1);
        SDL_setenv_unsafe("SDL_VIDEO_DRIVER", "x11", 1);
    }

    /// <summary>The value for the environment variable DISPLAY.</summary>
    public string Display { get; }

    /// <summary>The display's size as "WIDTHxHEIGHT".</summary>
    public string Size { get; }

    /// <summary>Gives the window keyboard focus; the display has no window manager to do that.</summary>
    public void Focus(string title) => RunXdotool("search", "--sync", "--name", title, "windowfocus", "--sync");

    /// <param name="y">Pixels from the top edge.</param>
    public void Click(int x, int y) => RunXdotool("mousemove", Text(x), Text(y), "click", "1");

    public void Press(int x, int y) => RunXdotool("mousemove", Text(x), Text(y), "mousedown", "1");

    public void MoveTo(int x, int y) => RunXdotool("mousemove", Text(x), Text(y));

    public void Release() => RunXdotool("mouseup", "1");

    public void Type(string text) => RunXdotool("type", "--delay", "5", text);

    /// <summary>Injects text as an IME commit, for characters that have no key. The display has no real IME.</summary>
    public static unsafe void Commit(string text) =>
        Push(new SDL_Event { text = new() { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = ToNativeString(text) } });

    /// <summary>Injects an IME composition, as while the user is still choosing characters.</summary>
    public static unsafe void Compose(string text) =>
        Push(new SDL_Event { edit = new() { type = SDL_EventType.SDL_EVENT_TEXT_EDITING, text = ToNativeString(text) } });

    /// <param name="keys">X keysym names, such as "Return".</param>
    public void Press(params string[] keys) => RunXdotool(["key", .. keys]);

    public void Dispose()
    {
        screen.Kill();
        screen.WaitForExit();
        screen.Dispose();
    }

    static unsafe void Push(SDL_Event injected) => Assert.True(SDL_PushEvent(&injected));

    /// <summary>SDL reads the string later, so it is deliberately leaked.</summary>
    static unsafe byte* ToNativeString(string text) => (byte*)Marshal.StringToCoTaskMemUTF8(text);

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);

    void RunXdotool(params string[] arguments)
    {
        using var process = Run("xdotool", arguments);
        var error = process.StandardError.ReadToEnd();
        process.WaitForExit();
        if (process.ExitCode != 0) throw new InvalidOperationException($"xdotool {string.Join(' ', arguments)}: {error}");
    }

    Process Run(string program, params string[] arguments)
    {
        var start = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        if (Display != null) start.Environment["DISPLAY"] = Display;
        return Process.Start(start)!;
    }
}
