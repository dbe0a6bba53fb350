using System.Diagnostics;
using System.Globalization;
using Vorn.Client;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Packing;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>The game in a real window, stepped by the test.</summary>
sealed class GameWindow : IDisposable
{
    readonly string pictures = Directory.CreateDirectory(Path.Combine(Root, "out", "pictures")).FullName;

    readonly Person person;

    /// <param name="change">Gives the app other parts than those of a player.</param>
    public GameWindow(string folder, string world, GameServer server, Person person, Func<AppSetup, AppSetup>? change = null)
    {
        this.person = person;
        var package = Path.Combine(world, "package");
        File.WriteAllText(Path.Combine(package, "assets", "Resources", "deployment.json"), server.Deployment);

        var options = Options.Read(["--package", package, "--home", folder, "--size", person.Size, "--servers-here", "--frame-length"]);
        var setup = Desktop.Open(options.ToDesktop()) with { Echo = Lines.Add };
        App = new App(change?.Invoke(setup) ?? setup);
        FirstScene.Build();
    }

    static string Root
    {
        get
        {
            var folder = new DirectoryInfo(AppContext.BaseDirectory);
            while (!File.Exists(Path.Combine(folder.FullName, "Vorn.slnx"))) folder = folder.Parent!;
            return folder.FullName;
        }
    }

    public App App { get; }

    public List<LogEntry> Lines { get; } = [];

    /// <summary>
    /// Publishes the sample world as if for the first time. What was drawn is kept from run to run: only what has changed is drawn
    /// anew.
    /// </summary>
    public static string Publish()
    {
        var world = Path.Combine(Root, "out", "test-world");
        foreach (var part in new[] { "content", "package" })
        {
            if (Directory.Exists(Path.Combine(world, part))) Directory.Delete(Path.Combine(world, part), recursive: true);
        }
        Assert.Empty(PublishRun.Run(Path.Combine(Root, "world"), world, TimeProvider.System).Problems);
        return world;
    }

    /// <summary>Steps until something is true, for a minute at most.</summary>
    public void Until(Func<bool> reached)
    {
        var watch = Stopwatch.StartNew();
        do
        {
            App.Step();
            Assert.True(watch.Elapsed.TotalMinutes < 1, "It never came to that.");
        }
        while (!reached());
    }

    /// <summary>Steps until a panel stands still before the person.</summary>
    public void See(string panel) => Until(() =>
        UICompInstanceManager.Instance.GetUsingUIPanel(panel) is { IsPanelShowing: true, Status: UICompInstance.PanelStatus.Normal });

    /// <param name="fromLeft">Pixels from its left edge, in place of its middle.</param>
    public void Click(string panel, string element, int? fromLeft = null)
    {
        var (x, y) = Find(panel, element);
        if (fromLeft is { } way) x = (int)Element(panel, element)!.GetRect(true).Min.X + way;
        person.Click(x, y);
        Step(10);
    }

    public void Drag(string panel, string from, string to)
    {
        var ((x, y), (endX, endY)) = (Find(panel, from), Find(panel, to));
        person.Press(x, y);
        Step(3);
        person.MoveTo(endX, endY);
        Step(3);
        person.Release();
        Step(3);
    }

    public void Write(string panel, string field, string text)
    {
        Click(panel, field);
        Until(() => App.Window.TextArea != null);
        if (text.All(char.IsAscii)) person.Type(text);
        else Person.Commit(text);
        Until(() => Read(panel, field) == text);
    }

    /// <summary>The words on an element, or in an input field.</summary>
    public static string Read(string panel, string element)
    {
        if (Element(panel, element) is not { } found) return "";
        return found.Object.Get<InputField>()?.Content ?? found.Object.GetAll<Text>().First().Content;
    }

    /// <summary>Lets the person see what there is now, and keeps it in out/pictures for others.</summary>
    public void Keep(string name)
    {
        // Pictures and glyphs may take some frames to arrive.
        Step(5);
        var picture = App.Renderer.Read(App.Renderer.Picture);
        File.WriteAllBytes(Path.Combine(pictures, name + ".png"), App.Pictures.EncodePng(picture));
    }

    /// <param name="path">Of an element in a list "rows/2/nick": in the cell of the second entry.</param>
    static UIComponent? Element(string panel, string path)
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

    /// <summary>The middle of an element, from the upper left corner of the screen.</summary>
    (int X, int Y) Find(string panel, string element)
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
