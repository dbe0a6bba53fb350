using System.Globalization;
using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>
/// A panel with a 300 x 1000 pixel list or queue centred on the screen, so its top edge is at y = 1140. Cells are 300 x 100, with
/// a text "t" and a 100 x 50 button "b" on the right. The "high" cell is 200 pixels high.
/// </summary>
sealed class ListStage : IDisposable
{
    public const int Level = 130;

    const string WhiteText = """ "textCompData": { "isInited": true, "fontColor": "#ffffff" } """;

    int opened;

    public ListStage()
    {
        var templates = new[] { "image_1", "text_1", "button_1", "dynamiclist_1", "dynamicqueue_1" };
        foreach (var template in templates[3..])
        {
            Panels.Content.Install($"ui/style/{template}.bndl", (template, "template", "{}"u8.ToArray()));
        }
        var style = $$"""{ "styleContentList": [{{string.Join(',', templates.Select(static name => $"\"{name}\""))}}] }""";
        Panels.InstallRecord("ui/styleconfig/all", nameof(StyleContent), style);
        Panels.InstallRecord("ui/styleconfig/style", nameof(StyleContent), style);
        Panels.LoadTemplates();
        var button = PanelStage.Element("button_1", "b").Replace("\"scale\"", "\"position\": [100, 0, 0], \"scale\"");
        foreach (var cell in new[] { "cell", "high" })
        {
            Panels.Install(cell, PanelStage.Element("text_1", "t", WhiteText), button);
        }
    }

    public PanelStage Panels { get; } = new(withTemplates: false);

    public GameStage Stage => Panels.Stage;

    public static DDataUpdateReq Text(string text)
    {
        var request = new DDataUpdateReq();
        request.SetChangeContentReq("t", text);
        return request;
    }

    public static string Name(int number) => number.ToString(CultureInfo.InvariantCulture);

    /// <param name="settings">JSON members of the list's description. The default is one column of ten cells.</param>
    public DynamicListView OpenList(string settings = "\"scrollSize\": [1, 10]", string size = "300, 1000", bool show = true)
    {
        var list = $$""" "dynamicListCompData": { "isInited": true, "childSize": [300, 100], {{settings}} } """;
        return (DynamicListView)Open("dynamiclist_1", list, size, show);
    }

    public DynamicQueueView OpenQueue(bool isVertical = true, string size = "300, 1000")
    {
        var queue = $$"""
            "dynamicQueueCompData":
              { "isInited": true, "isVertical": {{(isVertical ? 1 : 0)}}, "childIds": ["cell", "high"],
                "childSizes": [[300, 100], [300, 200]] }
            """;
        return (DynamicQueueView)Open("dynamicqueue_1", queue, size, show: true);
    }

    /// <summary>Returns the visible texts from top to bottom, as "text@distance of its centre from the top edge".</summary>
    public string VisibleTexts(UIComponent list)
    {
        var texts =
            from text in list.Object.GetAll<Text>()
            let position = text.Transform.Position
            where position.X is > 0 and < 720 && position.Y is > 80 and < 1190
            orderby position.Y descending, position.X
            select string.Create(CultureInfo.InvariantCulture, $"{text.Content}@{1140 - position.Y:0}");
        return string.Join(' ', texts);
    }

    /// <summary>Drags upwards by the given pixels and releases without a fling.</summary>
    public void Drag(Action<Vector2> start, Action<Vector2> move, Action<Vector2> end, float up)
    {
        start(new Vector2(360, 640));
        move(new Vector2(360, 640 + up));
        end(new Vector2(360, 640 + up));
        Stage.Step(frames: 2);
    }

    public void Dispose() => Panels.Dispose();

    UIComponent Open(string type, string data, string size, bool show)
    {
        var panel = $"bag{++opened}";
        Panels.Install(panel, PanelStage.Element(type, "list", data).Replace("[100, 50]", $"[{size}]"));
        return Panels.Open(panel, show).GetElement("list")!;
    }
}
