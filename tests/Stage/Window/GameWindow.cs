using System.Diagnostics;
using System.Globalization;
using Vorn.Client;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>The game in a real window, stepped by the test.</summary>
sealed class GameWindow : IDisposable
{
    readonly string pictures = Directory.CreateDirectory(Path.Combine(SampleWorld.Root, "out", "pictures")).FullName;

    readonly InputDriver input;

    /// <param name="change">Overrides parts of the default app setup.</param>
    public GameWindow(string folder, GameServer server, InputDriver input, Func<AppSetup, AppSetup>? change = null)
    {
        this.input = input;
        var options = Options.Parse(
            ["--package", server.Package, "--home", folder, "--size", input.Size, "--servers-here", "--frame-length"]);
        var setup = Desktop.Open(options.ToDesktop()) with { Echo = Lines.Add };
        App = new App(change?.Invoke(setup) ?? setup);
        FirstScene.Build();
    }

    public App App { get; }

    public List<LogEntry> Lines { get; } = [];

    /// <summary>Steps frames until the condition holds; fails after a minute.</summary>
    public void StepUntil(Func<bool> condition)
    {
        var watch = Stopwatch.StartNew();
        do
        {
            App.Step();
            if (watch.Elapsed.TotalMinutes < 1) continue;
            WriteScreenshot("timeout");
            Assert.Fail($"Timed out. The log ends:\n{string.Join('\n', Lines.TakeLast(15).Select(static line => line.Text))}");
        }
        while (!condition());
    }

    /// <summary>Steps frames until the panel is showing and has finished its opening animation.</summary>
    public void WaitForPanel(string panel) => StepUntil(() =>
        UICompInstanceManager.Instance.GetUsingUIPanel(panel)
            is { IsPanelShowing: true, Status: UICompInstance.PanelStatus.Normal });

    /// <param name="fromLeft">Clicks this many pixels from the element's left edge instead of at its centre.</param>
    public void Click(string panel, string element, int? fromLeft = null)
    {
        var (x, y) = CenterOf(panel, element);
        if (fromLeft is { } offset) x = (int)Element(panel, element)!.GetRect(true).Min.X + offset;
        input.Click(x, y);
        Step(10);
    }

    /// <param name="name">As for <see cref="Icons.Button"/>.</param>
    public void ClickIcon(string name)
    {
        StepUntil(() => Icons.IsReady(name));
        Click(Icons.Panel, Icons.Button(name));
    }

    public void Drag(string panel, string from, string to)
    {
        var ((x, y), (endX, endY)) = (CenterOf(panel, from), CenterOf(panel, to));
        input.Press(x, y);
        Step(3);
        input.MoveTo(endX, endY);
        Step(3);
        input.Release();
        Step(3);
    }

    public void TypeInto(string panel, string field, string text)
    {
        Click(panel, field);
        StepUntil(() => App.Window.TextArea != null);
        if (text.All(char.IsAscii)) input.Type(text);
        else InputDriver.Commit(text);
        StepUntil(() => Read(panel, field) == text);
    }

    /// <summary>Returns the text of an element or input field.</summary>
    public static string Read(string panel, string element)
    {
        if (Element(panel, element) is not { } found) return "";
        return found.Object.Get<InputField>()?.Content ?? found.Object.GetAll<Text>().First().Content;
    }

    /// <summary>Saves a screenshot to out/pictures, and checks that every visible text fits its element.</summary>
    public void SaveScreenshot(string name)
    {
        // Textures and glyphs may take a few frames to load.
        Step(5);
        WriteScreenshot(name);
        Assert.Empty(OverflowingTexts());
    }

    /// <summary>Returns the visible texts that don't fit their elements.</summary>
    public static IEnumerable<string> OverflowingTexts() => ShowingPanels()
        .SelectMany(static panel => panel.GameObj!.GetAll<Text>()).Where(Overflows).Select(static text => text.Content);

    void WriteScreenshot(string name)
    {
        var frame = App.RenderPipeline.ReadPixels(App.RenderPipeline.ScreenTarget);
        File.WriteAllBytes(Path.Combine(pictures, $"{name}-{App.Device.Language}.png"), App.Images.EncodePng(frame));
    }

    static IEnumerable<UICompInstance> ShowingPanels() =>
        Directory.EnumerateFiles(Path.Combine(SampleWorld.Root, "world", "Content"), "*.panel.json", SearchOption.AllDirectories)
            .Select(static file => UICompInstanceManager.Instance.GetUsingUIPanel(Path.GetFileName(file).Split('.')[0]))
            .OfType<UICompInstance>().Where(static panel => panel is { IsPanelShowing: true, GameObj: not null });

    static bool Overflows(Text text)
    {
        if (!text.Enabled || !text.Object.ActiveInHierarchy) return false;
        var size = text.Transform.Rect!.Size;
        return text.Wrap ? text.PreferredLines > 1 && text.PreferredHeight > size.Y : text.PreferredWidth > size.X;
    }

    /// <param name="path">An element id, or "rows/2/nick" for element "nick" in the second cell of list "rows".</param>
    public static UIComponent? Element(string panel, string path)
    {
        var manager = UICompInstanceManager.Instance;
        if (path.Split('/') is not [var list, var entry, var id]) return manager.GetUIElement(panel, path);
        var number = int.Parse(entry, CultureInfo.InvariantCulture);
        return manager.GetUIElement(panel, list) switch
        {
            DynamicListView view => view.GetContentElement(number, id),
            DynamicQueueView view => view.FindSubComp("chat_cell_1", number - 1)?.GetElement(id),
            _ => null,
        };
    }

    /// <summary>Returns an element's centre, in pixels from the upper left corner of the screen.</summary>
    (int X, int Y) CenterOf(string panel, string element)
    {
        var area = Element(panel, element)!.GetRect(true);
        return ((int)((area.Min.X + area.Max.X) / 2), (int)(App.Screen.Height - ((area.Min.Y + area.Max.Y) / 2)));
    }

    void Step(int frames)
    {
        for (var i = 0; i < frames; i++) App.Step();
    }

    public void Dispose()
    {
        App.Dispose();
        Shared.Forget();
    }
}
