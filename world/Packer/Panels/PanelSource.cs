using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Vorn.UI;

namespace Vorn.Packing;

/// <summary>Expands a hand-written panel (one JSON member per element) into the UIGroupVO that the game loads.</summary>
static class PanelSource
{
    public const string Folder = "ui/groupconfig/";

    static readonly JsonSerializerOptions JsonOptions = new()
    {
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
    };

    public static byte[] Pack(Source source, PackContext context)
    {
        var panel = new JsonObject();
        var elements = new JsonArray();
        // For each element so far, by name: its number of copies, and the sibling index of its next child.
        var above = new Dictionary<string, (int Copies, int Children)> { [""] = (1, 0) };
        context.ReadJson(source, (name, value) =>
        {
            if (name == "order")
            {
                panel["panelOrder"] = value.GetInt32();
                return;
            }
            var element = value.Deserialize<PanelElement>(JsonOptions)!;
            if (!above.TryGetValue(element.In, out var parent))
            {
                throw new SourceException($"There is no '{element.In}' above it.");
            }
            foreach (var copy in element.Describe(name, parent.Copies, parent.Children)) elements.Add(copy);
            above[element.In] = parent with { Children = parent.Children + element.Times };
            above[name] = (parent.Copies * element.Times, 0);
        });
        panel["elemDataList"] = elements;
        var packed = JsonSerializer.SerializeToUtf8Bytes(panel);
        context.Check(source, nameof(UIGroupVO), packed);
        return packed;
    }
}
