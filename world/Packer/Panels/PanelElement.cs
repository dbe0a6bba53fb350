using System.Numerics;
using System.Text.Json.Nodes;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Packing;

/// <summary>One element in the panel shorthand. Lengths are pixels at the reference resolution of 720 x 1280.</summary>
sealed class PanelElement
{
    const string White = "#ffffff";

    /// <summary>The minimum and maximum anchors for each value of <see cref="From"/>.</summary>
    static readonly Dictionary<string, (float[] Min, float[] Max)> AnchorPresets = new()
    {
        ["middle"] = ([0.5f, 0.5f], [0.5f, 0.5f]),
        ["top"] = ([0.5f, 1], [0.5f, 1]),
        ["bottom"] = ([0.5f, 0], [0.5f, 0]),
        ["left"] = ([0, 0.5f], [0, 0.5f]),
        ["right"] = ([1, 0.5f], [1, 0.5f]),
        ["top left"] = ([0, 1], [0, 1]),
        ["top right"] = ([1, 1], [1, 1]),
        ["bottom left"] = ([0, 0], [0, 0]),
        ["bottom right"] = ([1, 0], [1, 0]),
        ["top edge"] = ([0, 1], [1, 1]),
        ["bottom edge"] = ([0, 0], [1, 0]),
        ["all"] = ([0, 0], [1, 1]),
    };

    static readonly string[] Alignments =
    [
        "top left", "top", "top right", "left", "middle", "right", "bottom left", "bottom", "bottom right",
    ];

    /// <summary>The fill method and origin for each value of <see cref="Fill"/>.</summary>
    static readonly Dictionary<string, (FillMethod Method, int Origin, bool Clockwise)> FillPresets = new()
    {
        ["left"] = (FillMethod.Horizontal, 0, false),
        ["right"] = (FillMethod.Horizontal, 1, false),
        ["bottom"] = (FillMethod.Vertical, 0, false),
        ["top"] = (FillMethod.Vertical, 1, false),
        ["clockwise"] = (FillMethod.Radial360, 2, true),
        ["anticlockwise"] = (FillMethod.Radial360, 2, false),
    };

    public required string Type { get; init; }

    /// <summary>The name of the parent element, which must come earlier in the file.</summary>
    public string In { get; init; } = "";

    public string From { get; init; } = "middle";

    public float[] At { get; init; } = [0, 0];

    public float[] Size { get; init; } = [0, 0];

    /// <summary>Scales the element with its children, for a template whose parts have fixed sizes.</summary>
    public float Scale { get; init; } = 1;

    /// <summary>The point of the element that <see cref="At"/> positions, in fractions of its size from the lower left.</summary>
    public float[]? Pivot { get; init; }

    /// <summary>The offset from which the element slides in when the panel opens.</summary>
    public float[]? Enter { get; init; }

    public string? Image { get; init; }

    public string Color { get; init; } = White;

    /// <summary>The image's material. With a material, <see cref="Image"/> is optional.</summary>
    public string? Material { get; init; }

    /// <summary>Makes the image a filled one: the edge that it grows from, or the direction of a sweep from the top.</summary>
    public string? Fill { get; init; }

    /// <summary>The image's sprites for the states 0, 1, 2 and so on.</summary>
    public string[]? States { get; init; }

    /// <summary>The key of a text: a name or an id.</summary>
    public JsonValue? Text { get; init; }

    public int Font { get; init; } = 22;

    /// <summary>A font in ui/fnt.</summary>
    public string Typeface { get; init; } = "fnt_main";

    /// <summary>The text colour. Buttons ignore it and use their template's.</summary>
    public string Ink { get; init; } = "#26313a";

    public string Align { get; init; } = "middle";

    public bool Bold { get; init; }

    /// <summary>A row of the outline table; 0 for no outline.</summary>
    public uint Outline { get; init; }

    /// <summary>The text's colours at the top and the bottom, or at its four corners row by row. Replaces the ink.</summary>
    public string[]? Gradient { get; init; }

    /// <summary>If false, a text that is wider than the element stays on one line.</summary>
    public bool Wrap { get; init; } = true;

    /// <summary>Enables emoji and links in the text.</summary>
    public bool Rich { get; init; }

    /// <summary>A button's sprite while it is selected.</summary>
    public string? Chosen { get; init; }

    /// <summary>
    /// Repeats the element with its children downwards, as "check_titles" and so on, or "slot_1" for a count.
    /// <see cref="At"/> then positions all copies together.
    /// </summary>
    public CopyNames? Rows { get; init; }

    /// <summary>Repeats the element from left to right. With <see cref="Rows"/>, this gives a grid.</summary>
    public CopyNames? Columns { get; init; }

    /// <summary>The space between two rows or columns.</summary>
    public float Gap { get; init; }

    /// <summary>Copies that are not in rows or columns: their names, and their offsets from <see cref="At"/>.</summary>
    public OrderedDictionary<string, float[]>? Positions { get; init; }

    /// <summary>Adds the height of the <see cref="Rows"/> of the children to the element's own.</summary>
    public bool Grows { get; init; }

    /// <summary>Copied into dynamicListCompData, as <see cref="Queue"/> is into dynamicQueueCompData.</summary>
    public JsonObject? List { get; init; }

    public JsonObject? Queue { get; init; }

    /// <summary>The anchors, and the pivot. By default the pivot follows them: (0, 0) is flush with their edge.</summary>
    public (float[] Min, float[] Max, float[] Pivot) Anchors
    {
        get
        {
            if (!AnchorPresets.TryGetValue(From, out var anchors)) throw new SourceException($"There is no anchor '{From}'.");
            var (min, max) = anchors;
            return (min, max, Pivot ?? [(min[0] + max[0]) / 2, (min[1] + max[1]) / 2]);
        }
    }

    /// <summary>Describes one copy of the element.</summary>
    /// <param name="order">The sibling index.</param>
    /// <param name="growth">Added to the height.</param>
    public JsonObject Describe(string id, string parent, int order, Vector2 position, float growth)
    {
        var element = new JsonObject
        {
            ["elemOrder"] = order,
            ["elemType"] = Type,
            ["elemId"] = id,
            ["customId"] = id,
            ["parentId"] = parent,
            ["rtCompData"] = RectAt(position, growth),
        };
        if (Enter is [var x, var y])
        {
            element["enterRtCompData"] = RectAt(position + new Vector2(x, y), growth);
            element["enterRtCompData"]!["tweenTime"] = 0.3f;
        }
        if (Image != null || Material != null || Color != White) DescribeImage(element);
        if (List != null) element["dynamicListCompData"] = CopyComponentData(List);
        if (Queue != null) element["dynamicQueueCompData"] = CopyComponentData(Queue);
        DescribeText(element);
        return element;
    }

    void DescribeImage(JsonObject element)
    {
        var image = element["imageCompData"] = ComponentData(
            ("imageName", Image), ("color", Color), ("matName", Material),
            ("imageType", (int)(Fill == null ? ImageType.Sliced : ImageType.Filled)), ("fillCenter", 1));
        if (Fill != null)
        {
            if (!FillPresets.TryGetValue(Fill, out var fill)) throw new SourceException($"Images can't fill from '{Fill}'.");
            image["fillMethod"] = (int)fill.Method;
            image["fillOrigin"] = fill.Origin;
            image["fillClockWise"] = fill.Clockwise;
            image["fillAmount"] = 1;
        }
        if (States == null) return;
        element["presetDataList"] = new JsonArray(
            [.. States.Select(static (sprite, state) => new JsonObject { ["presetId"] = state, ["spriteName"] = sprite })]);
    }

    void DescribeText(JsonObject element)
    {
        if (Type.StartsWith("button", StringComparison.Ordinal))
        {
            element["feedBackType"] = (int)UIFeedBack.FeedBackType.darken;
            element["presetDataList"] = new JsonArray(
                new JsonObject { ["presetId"] = 0, ["textId"] = TextId ?? 0, ["spriteName"] = Image },
                new JsonObject { ["presetId"] = 1, ["spriteName"] = Chosen ?? Image });
        }
        else if (Type.StartsWith("inputfield", StringComparison.Ordinal))
        {
            element["inputFieldCompData"] = ComponentData(
                ("preTextId", TextId), ("preFontSize", Font), ("preAlignment", Alignment), ("preFontColor", Ink));
        }
        else if (Type.StartsWith("text", StringComparison.Ordinal))
        {
            element["textCompData"] = ComponentData(
                ("textId", TextId), ("fontName", Typeface), ("fontSize", Font), ("fontColor", Ink),
                ("fontStyle", Bold ? 1 : 0), ("lineSpacing", 1.2f), ("alignment", Alignment), ("overflow", Wrap ? 2 : 3),
                ("supportEmoji", Rich), ("outlineId", Outline));
            if (Gradient != null) element["textEffectCompData"] = DescribeGradient();
        }
    }

    JsonObject DescribeGradient()
    {
        string[] corners = Gradient switch
        {
            [var top, var bottom] => [top, top, bottom, bottom],
            [_, _, _, _] => Gradient,
            _ => throw new SourceException("A gradient has two or four colours."),
        };
        return ComponentData(
            ("topLeftColor", corners[0]), ("topRightColor", corners[1]),
            ("bottomLeftColor", corners[2]), ("bottomRightColor", corners[3]));
    }

    int? TextId => Text == null ? null : TextCatalog.IdOf(Text.ToString());

    int Alignment => Array.IndexOf(Alignments, Align) is var known and >= 0
        ? known
        : throw new SourceException($"Texts can't be aligned to '{Align}'.");

    JsonObject RectAt(Vector2 position, float growth)
    {
        var (min, max, pivot) = Anchors;
        return ComponentData(
            ("position", new JsonArray(position.X, position.Y, 0)), ("deltaSize", new JsonArray(Size[0], Size[1] + growth)),
            ("anchorMin", new JsonArray(min[0], min[1])), ("anchorMax", new JsonArray(max[0], max[1])),
            ("pivot", new JsonArray(pivot[0], pivot[1])), ("scale", new JsonArray(Scale, Scale, 1)));
    }

    static JsonObject ComponentData(params (string Name, JsonNode? Value)[] members)
    {
        var part = new JsonObject { ["isInited"] = true };
        foreach (var (name, value) in members)
        {
            if (value != null) part[name] = value;
        }
        return part;
    }

    static JsonObject CopyComponentData(JsonObject members)
    {
        var part = members.DeepClone().AsObject();
        part["isInited"] = true;
        return part;
    }
}
