using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vorn.World.Tests;

/// <summary>Somebody before a display of his own, who reaches the game by mouse and keyboard alone.</summary>
sealed class Person : IDisposable
{
    readonly Process screen;
    readonly string display;

    public Person(int width = 720, int height = 1280)
    {
        Size = $"{width}x{height}";
        // It writes the number of the first display that is free.
        screen = Run("Xvfb", "-displayfd", "1", "-screen", "0", $"{Size}x24", "-nolisten", "tcp");
        display = ":" + screen.StandardOutput.ReadLine();
        SDL_setenv_unsafe("DISPLAY", display, 1);
        SDL_setenv_unsafe("SDL_VIDEO_DRIVER", "x11", 1);
    }

    /// <summary>Of the display.</summary>
    public string Size { get; }

    /// <summary>Has the keys lead to the window, which a window manager would do.</summary>
    public void LookAt(string title) => Do("search", "--name", title, "windowfocus", "--sync");

    /// <param name="y">From the upper edge.</param>
    public void Click(int x, int y) => Do("mousemove", Text(x), Text(y), "click", "1");

    public void Press(int x, int y) => Do("mousemove", Text(x), Text(y), "mousedown", "1");

    public void MoveTo(int x, int y) => Do("mousemove", Text(x), Text(y));

    public void Release() => Do("mouseup", "1");

    public void Type(string text) => Do("type", "--delay", "5", text);

    /// <summary>For what no key has: an input method, which the display lacks, hands over what was composed.</summary>
    public static unsafe void Commit(string text)
    {
        // SDL reads it later; the few bytes are never given back.
        var bytes = (byte*)Marshal.StringToCoTaskMemUTF8(text);
        var e = new SDL_Event { text = new SDL_TextInputEvent { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = bytes } };
        Assert.True(SDL_PushEvent(&e));
    }

    /// <param name="keys">By the names that X gives them, such as "Return".</param>
    public void Press(params string[] keys) => Do(["key", .. keys]);

    public void Dispose()
    {
        screen.Kill();
        screen.WaitForExit();
        screen.Dispose();
    }

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);

    void Do(params string[] arguments)
    {
        using var hand = Run("xdotool", arguments);
        var complaint = hand.StandardError.ReadToEnd();
        hand.WaitForExit();
        if (hand.ExitCode != 0) throw new InvalidOperationException($"xdotool {string.Join(' ', arguments)}: {complaint}");
    }

    Process Run(string program, params string[] arguments)
    {
        var start = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        if (display != null) start.Environment["DISPLAY"] = display;
        return Process.Start(start)!;
    }
}
