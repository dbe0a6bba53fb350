using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Vorn.UI;

namespace Vorn.Packing;

/// <summary>A panel as people write it, an element a member. It becomes the description that the game reads.</summary>
static class PanelSource
{
    static readonly JsonSerializerOptions Reading = new()
    {
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
    };

    public static byte[] Pack(Source source, PackContext context)
    {
        var panel = new JsonObject();
        var elements = new JsonArray();
        // By name, how many there are of each, and which place their next child gets.
        var above = new Dictionary<string, (int Copies, int Children)> { [""] = (1, 0) };
        context.ReadJson(source, (name, value) =>
        {
            if (name == "order")
            {
                panel["panelOrder"] = value.GetInt32();
                return;
            }
            var element = value.Deserialize<PanelElement>(Reading)!;
            if (!above.TryGetValue(element.In, out var parent)) throw new SourceException($"There is no '{element.In}' above it.");
            foreach (var one in element.Describe(name, parent.Copies, parent.Children)) elements.Add(one);
            above[element.In] = parent with { Children = parent.Children + element.Times };
            above[name] = (parent.Copies * element.Times, 0);
        });
        panel["elemDataList"] = elements;
        var packed = JsonSerializer.SerializeToUtf8Bytes(panel);
        context.Check(source, nameof(UIGroupVO), packed);
        return packed;
    }
}

/// <summary>An element in the short form. Lengths are pixels of a screen of 720 x 1280.</summary>
sealed class PanelElement
{
    /// <summary>Where things are fixed, and the part of the parent that they stretch with.</summary>
    static readonly Dictionary<string, (float[] Min, float[] Max)> Places = new()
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
        ["bottom edge"] = ([0, 0], [1, 0]),
        ["all"] = ([0, 0], [1, 1]),
    };

    static readonly string[] Alignments =
    [
        "top left", "top", "top right", "left", "middle", "right", "bottom left", "bottom", "bottom right",
    ];

    public required string Type { get; init; }

    /// <summary>The element that it lies in, which stands above it.</summary>
    public string In { get; init; } = "";

    public string From { get; init; } = "middle";

    public float[] At { get; init; } = [0, 0];

    public float[] Size { get; init; } = [0, 0];

    /// <summary>How far away it begins its way in.</summary>
    public float[]? Enter { get; init; }

    public string? Image { get; init; }

    public string Color { get; init; } = "#ffffff";

    /// <summary>That it is drawn with; it may do without a picture then.</summary>
    public string? Material { get; init; }

    /// <summary>Of the text table.</summary>
    public int? Text { get; init; }

    public int Font { get; init; } = 22;

    /// <summary>Buttons have that of their template.</summary>
    public string Ink { get; init; } = "#26313a";

    public string Align { get; init; } = "middle";

    public bool Bold { get; init; }

    /// <summary>It shows emoji and links.</summary>
    public bool Rich { get; init; }

    /// <summary>The picture of a button while it is the chosen one of several.</summary>
    public string? Chosen { get; init; }

    /// <summary>So many of it, named "slot_1", "slot_2" and so on, and in each of them what lies in it.</summary>
    public int Times { get; init; } = 1;

    /// <summary>From each to the next one in a row, and from row to row.</summary>
    public float[] Step { get; init; } = [0, 0];

    /// <summary>How many of them stand in a row.</summary>
    public int Row { get; init; } = 1;

    /// <summary>Members of the game's own records, for lists and queues.</summary>
    public JsonObject? List { get; init; }

    public JsonObject? Queue { get; init; }

    /// <param name="parents">How many there are of what it lies in.</param>
    /// <param name="order">Its place among the children there.</param>
    public IEnumerable<JsonObject> Describe(string name, int parents, int order)
    {
        for (var i = 0; i < parents * Times; i++)
        {
            var (id, parent, copy) = (name, In, i % Times);
            if (parents * Times > 1) id = string.Create(CultureInfo.InvariantCulture, $"{name}_{i + 1}");
            if (parents > 1) parent = string.Create(CultureInfo.InvariantCulture, $"{In}_{(i / Times) + 1}");
            var (x, y) = (At[0] + (copy % Row * Step[0]), At[1] + (copy / Row * Step[1]));
            yield return Describe(id, parent, order + copy, x, y);
        }
    }

    JsonObject Describe(string id, string parent, int order, float left, float up)
    {
        var element = new JsonObject
        {
            ["elemOrder"] = order, ["elemType"] = Type, ["elemId"] = id, ["customId"] = id, ["parentId"] = parent,
            ["rtCompData"] = PlaceAt(left, up),
        };
        if (Enter is [var x, var y])
        {
            element["enterRtCompData"] = PlaceAt(left + x, up + y);
            element["enterRtCompData"]!["tweenTime"] = 0.3f;
        }
        if (Image != null || Material != null)
        {
            element["imageCompData"] = Part(
                ("imageName", Image), ("color", Color), ("matName", Material), ("imageType", 1), ("fillCenter", 1));
        }
        if (List != null) element["dynamicListCompData"] = With(List);
        if (Queue != null) element["dynamicQueueCompData"] = With(Queue);
        DescribeText(element);
        return element;
    }

    void DescribeText(JsonObject element)
    {
        if (Type.StartsWith("button", StringComparison.Ordinal))
        {
            element["feedBackType"] = (int)UIFeedBack.FeedBackType.darken;
            element["presetDataList"] = new JsonArray(
                new JsonObject { ["presetId"] = 0, ["textId"] = Text ?? 0, ["spriteName"] = Image },
                new JsonObject { ["presetId"] = 1, ["spriteName"] = Chosen ?? Image });
        }
        else if (Type.StartsWith("inputfield", StringComparison.Ordinal))
        {
            element["inputFieldCompData"] = Part(
                ("preTextId", Text), ("preFontSize", Font), ("preAlignment", Alignment), ("preFontColor", Ink));
        }
        else if (Type.StartsWith("text", StringComparison.Ordinal))
        {
            element["textCompData"] = Part(
                ("textId", Text), ("fontName", "fnt_main"), ("fontSize", Font), ("fontColor", Ink), ("fontStyle", Bold ? 1 : 0),
                ("lineSpacing", 1.2f), ("alignment", Alignment), ("overflow", 2), ("supportEmoji", Rich));
        }
    }

    int Alignment => Array.IndexOf(Alignments, Align) is var known and >= 0
        ? known
        : throw new SourceException($"Texts can't be aligned to '{Align}'.");

    /// <summary>What is fixed to an edge touches it with its own.</summary>
    JsonObject PlaceAt(float x, float y)
    {
        if (!Places.TryGetValue(From, out var place)) throw new SourceException($"There is no place '{From}'.");
        var (min, max) = place;
        return Part(
            ("position", new JsonArray(x, y, 0)), ("deltaSize", new JsonArray(Size[0], Size[1])),
            ("anchorMin", new JsonArray(min[0], min[1])), ("anchorMax", new JsonArray(max[0], max[1])),
            ("pivot", new JsonArray((min[0] + max[0]) / 2, (min[1] + max[1]) / 2)), ("scale", new JsonArray(1, 1, 1)));
    }

    static JsonObject Part(params (string Name, JsonNode? Value)[] members)
    {
        var part = new JsonObject { ["isInited"] = true };
        foreach (var (name, value) in members)
        {
            if (value != null) part[name] = value;
        }
        return part;
    }

    static JsonObject With(JsonObject members)
    {
        var part = members.DeepClone().AsObject();
        part["isInited"] = true;
        return part;
    }
}
