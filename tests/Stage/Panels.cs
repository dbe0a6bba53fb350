using System.Globalization;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>Reads the panels of the client that runs on the calling thread.</summary>
static class Panels
{
    public static UICompInstance? Find(string panel) => UICompInstanceManager.Instance.GetUsingUIPanel(panel);

    /// <summary>Whether the panel is showing and has finished its opening animation.</summary>
    public static bool IsOpen(string panel) => MainUpdate.Instance.IsLoginViewLoaded
        && Find(panel) is { IsPanelShowing: true, Status: UICompInstance.PanelStatus.Normal };

    /// <summary>Whether the element is on the screen. A hidden element is parked outside it, with its children.</summary>
    public static bool Shows(string panel, string element) => IsOpen(panel)
        && Element(panel, element) is { IsActuallyShowing: true } found
        && found.Object.Transform.Position.X <= App.Current.Screen.Width;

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

    /// <summary>Returns an element's bounds, in pixels from the lower left corner of the screen.</summary>
    public static Rect Bounds(string panel, string element) => Element(panel, element)!.GetRect(true);

    /// <summary>Returns the text of an element or input field; empty if there is no such element.</summary>
    public static string Read(string panel, string element)
    {
        if (Element(panel, element) is not { } found) return "";
        return found.Object.Get<InputField>()?.Content ?? found.Object.GetAll<Text>().First().Content;
    }

    /// <summary>Returns how full a bar is, from 0 to 1.</summary>
    public static float Fill(string panel, string bar) => Element(panel, bar)!.GetImageMaterial()!.GetFloat("_Float1");

    /// <summary>Returns the visible texts that don't fit their elements.</summary>
    public static IEnumerable<string> OverflowingTexts() => Showing()
        .SelectMany(static panel => panel.GameObj!.GetAll<Text>()).Where(Overflows).Select(static text => text.Content);

    static IEnumerable<UICompInstance> Showing() => Directory
        .EnumerateFiles(Path.Combine(SampleWorld.Root, "world", "Content", "ui", "groupconfig"), "*", SearchOption.AllDirectories)
        .Select(static file => Find(Path.GetFileName(file).Split('.')[0]))
        .OfType<UICompInstance>().Where(static panel => panel is { IsPanelShowing: true, GameObj: not null });

    static bool Overflows(Text text)
    {
        if (!text.Enabled || !text.Object.ActiveInHierarchy) return false;
        var size = text.Transform.Rect!.Size;
        return text.Wrap ? text.PreferredLines > 1 && text.PreferredHeight > size.Y : text.PreferredWidth > size.X;
    }
}
