/*
 * Opens one panel with many kinds of element, changes it in one way after another and checks that
 * reopening restores its first appearance. Look turns the panel into a list of strings, and the
 * test compares the list from the first opening with the one after each change. Differences are
 * gathered over all changes and reported together under the name of the change. The panel object
 * stays the same throughout, so a value that is not restored can show up again under later names.
 */
using System.Globalization;
using System.Numerics;
using System.Reflection;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>A panel from the pool must look as it did when it was first opened, whatever its last user did to it.</summary>
public sealed class PanelReuseTests : IDisposable
{
    const string Red = """ "imageCompData": { "isInited": true, "color": "#ffffff", "imageName": "tex_a/red" } """;

    const string Emoji = """ "textCompData": { "isInited": true, "fontSize": 20, "supportEmoji": true } """;

    const string Field = """ "inputFieldCompData": { "isInited": true, "preFontSize": 20 } """;

    /// <summary>
    /// Red contains a single closing brace with a space before it, so the replacement adds the
    /// material inside that object. Static fields are initialised in the order they are written, so
    /// this one and OffCentre must stay above Elements, which would otherwise read null.
    /// </summary>
    static readonly string Bar = Red.Replace(" }", ", \"matName\": \"mat_bar\" }");

    /// <summary>
    /// Gives one element a place other than the default, so that a reset to the centre is noticed
    /// as well as a position left over. The replacement needs the word scale in the text that
    /// Element returns.
    /// </summary>
    static readonly string OffCentre =
        PanelStage.Element("image_1", "plain", PanelStage.Image).Replace("\"scale\"", "\"position\": [100, 50, 0], \"scale\"");

    static readonly string[] Elements =
    [
        PanelStage.Element("image_1", "bar", Bar),
        OffCentre,
        PanelStage.Element("text_1", "text", PanelStage.Text),
        PanelStage.Element("text_1", "emoji", Emoji),
        PanelStage.Element("button_1", "button", Bar),
        PanelStage.Element("button_item", "item", Red),
        PanelStage.Element("scrollview_1", "scroll"),
        PanelStage.Element("rawimage_1", "model"),
        PanelStage.Element("inputfield_1", "field", Field),
        PanelStage.Element("progressbar", "progress", "\"elemId\": \"progress\""),
        PanelStage.Element("image_1", "fill", $"\"parentId\": \"progress\", {PanelStage.Image}"),
    ];

    /// <summary>
    /// Each entry is one way in which a user can alter a panel; a new setter on a widget needs an
    /// entry here to be covered. The first entry changes nothing, so a difference under its name
    /// comes from reopening itself. Changes to one kind of element go by id, the others run over
    /// all elements, including those for which the call has no visible effect.
    /// </summary>
    static readonly (string Name, Action<UICompInstance> Change)[] Changes =
    [
        ("nothing", static _ => { }),
        ("hide", static panel => ForEach(panel, static one => one.Hide())),
        ("move", static panel => ForEach(panel, static one => one.SetPosition(10, 20, adaptResolution: false, directly: true))),
        ("size", static panel => ForEach(panel, static one => one.SetSize(new Vector2(7, 8)))),
        ("turn", static panel => ForEach(panel, static one => one.SetAngle(new Vector3(0, 0, 30)))),
        ("scale", static panel => ForEach(panel, static one => one.SetScale(new Vector3(2), isTemp: false))),
        ("colour", static panel => ForEach(panel, static one => one.SetColor(Color.Black, isTemp: false))),
        ("alpha", static panel => ForEach(panel, static one => one.SetAlpha(0.5f))),
        ("text", static panel => ForEach(panel, static one => one.SetText("old"))),
        ("sprite path", static panel => ForEach(panel, static one => one.SetImage("tex_a/blue"))),
        ("sprite", static panel => ForEach(panel, static one => one.SetImage(new Sprite(new Texture2D(4, 4), default, default)))),
        ("grey", static panel => ForEach(panel, static one => one.SetChangeState(UIComponent.STATE_GRAY))),
        ("selected", static panel => ForEach(panel, static one => one.SetChangeState(1))),
        ("badge", static panel => ForEach(panel, static one => one.ShowPoint(3))),
        ("bar", static panel => panel.GetImageViewByID("bar")!.SetPercentSize(0.2f)),
        ("fill", static panel => panel.GetImageViewByID("plain")!.SetLocalPercent(0.2f)),
        ("native size", static panel => panel.GetImageViewByID("bar")!.SetNativeSize()),
        ("button style", static panel => panel.SetButtonProp("button", [-1, 2, 0, 4])),
        ("item", static panel => panel.SetItemICon("item", [0, 6, 0, 2, 1, 1, 0, 1, 0, 1, 1, 0, 0, 0, 1, 0, 1, 0, 0, 0])),
        ("item selected", static panel => panel.SetItemIConSelected("item", 1)),
        ("item texts", static panel =>
        {
            panel.SetButtonRTopText("item", "9");
            panel.SetButtonOrderText("item", "3");
        }),
        ("font size", static panel => panel.SetTextFontSizeByID("text", 40)),
        ("alignment", static panel => panel.SetAlignment("text", 8)),
        ("child", static panel => panel.GetScrollViewByID("scroll")!.SetChild(panel.GetElement("plain"))),
        ("progress", static panel => panel.SetProgress("progress", 0.3f)),
        ("slow progress", static panel => panel.GetProgressBarElemByID("progress")!.SetPercent(0.3f, gently: true)),
        ("field", static panel =>
        {
            // Sets both texts and all modes of the field, because an old mode could stay hidden
            // until the next user types.
            var field = panel.GetInputfieldViewByID("field")!;
            field.SetText("old");
            field.SetAsPassword(true);
            field.SetMaxLength(5);
            field.SetLineType(2);
            field.SetContentType(2);
            field.SetPlaceHolderText("old");
        }),
        ("panel", static panel =>
        {
            panel.SetGOPos(new Vector2(50, 60));
            panel.SetCanvasSortingOrder(7);
            panel.PanelScale = new Vector3(2);
            panel.PanelColor = Color.Black;
            // Runs after the panel's scale and colour have changed, so the elements work with the
            // altered panel and must lose that influence too.
            ForEach(panel, static one => one.UpdatePanelData());
        }),
    ];

    /// <summary>Of an item cell: a frame, fifteen images that are hidden until an item is set, and five texts.</summary>
    static readonly string[] ItemParts =
    [
        .. Enumerable.Repeat("""{ "Image": { "color": "#ffffff00", "enabled": false } }""", 15),
        .. Enumerable.Repeat("""{ "Text": {} }""", 5),
    ];

    /// <summary>
    /// Serves as the template for the item cell; the other elements use those that WidgetStage
    /// provides.
    /// </summary>
    readonly WidgetStage stage = new($$"""{ "Image": {}, "children": [{{string.Join(',', ItemParts)}}] }""");

    public void Dispose() => stage.Dispose();

    static void ForEach(UICompInstance panel, Action<UIComponent> change)
    {
        foreach (var element in panel.Elements) change(element);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Reopened_panel_shows_nothing_of_its_last_use(bool isStillOpen)
    {
        var panel = stage.Open(Elements);
        // Resources load over several frames. Looking too early would record an unfinished panel
        // as the standard for all later comparisons.
        stage.Stage.Step(frames: 5);
        var first = Look(panel);
        var leftovers = new List<string>();
        foreach (var (name, change) in Changes)
        {
            change(panel);
            stage.Stage.Step(frames: 3);
            // The pooled case gives the panel back first. In the other case it is opened again
            // while still in use, and must be reset just the same.
            if (!isStillOpen) panel.Recycle();
            // If another instance were returned, the comparison below would prove nothing about
            // reuse.
            Assert.Same(panel, stage.Open(Elements));
            stage.Stage.Step(frames: 5);
            var again = Look(panel);
            // Compares in both directions: the first finds values that should not be there, the
            // second values that are gone. Except works on sets, so the number of identical
            // entries is not compared.
            leftovers.AddRange(again.Except(first).Select(value => $"{name}: {value}"));
            leftovers.AddRange(first.Except(again).Select(value => $"{name}: no {value}"));
        }
        if (leftovers.Count > 0) Assert.Fail(string.Join(Environment.NewLine, leftovers));
    }

    /// <summary>Describes each component by its place and by the values that a template can set, if it is visible.</summary>
    static List<string> Look(UICompInstance panel) => [.. panel.GameObj!.GetAll<Component>().SelectMany(static one =>
    {
        var (name, node) = ($"{one.Object.Name}.{one.GetType().Name}", one.Transform);
        var place = $"{name} {node.Position} {node.Euler} {node.LocalScale} {node.Rect?.Size}";
        // A disabled or fully transparent graphic contributes only its place. Its other values
        // cannot be seen, so leftovers in them are accepted until it is shown.
        if (one is Graphic { Enabled: false } or Graphic { Color.A: 0 }) return [place];
        // The attribute marks the properties that a template can set, so a newly marked property
        // joins the comparison without a change here.
        var saved = one.GetType().GetProperties().Where(static property => property.IsDefined(typeof(SavedAttribute)));
        return saved.Select(property => $"{name}.{property.Name}: {Text(property.GetValue(one))}").Prepend(place);
    })];

    /// <summary>
    /// Assets are compared by name, since reopening may supply another object with the same
    /// content. A material also lists three shader values, because a changed bar or fill would not
    /// show in its name.
    /// </summary>
    static string Text(object? value) => value switch
    {
        Material one => $"{one.Name} {one.GetFloat("_Float0")} {one.GetFloat("_Float1")} {one.GetFloat("_Float3")}",
        Asset asset => asset.Name,
        _ => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "",
    };
}
