/*
 * Turns one panel file into the JSON bytes of its packed form. Pack walks the members in file
 * order: ReadElement builds a node for each element and links it to its parent, and CheckAssets
 * looks up the assets it names. A second walk lets each node describe itself as one or more
 * records, which AddRecords collects under unique ids. The nodes dictionary carries the elements
 * from the first walk to the second, so parents must stand above their children in the file.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Packing;

/// <summary>Expands a hand-written panel (one JSON member per element) into the UIGroupVO that the game loads.</summary>
static class PanelSource
{
    public const string Folder = "ui/groupconfig/";

    /// <summary>
    /// Disallow makes a misspelt member fail to deserialize, so it can't be silently ignored.
    /// </summary>
    static readonly JsonSerializerOptions JsonOptions = new()
    {
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
    };

    /// <summary>The types without a template: an invisible container, and a bar whose first child is the fill image.</summary>
    static readonly string[] PlainTypes = ["row", "progressbar"];

    /// <summary>The members that name an asset, with its folder and class.</summary>
    static readonly Dictionary<string, (string Folder, Type Class)> AssetMembers = new()
    {
        ["type"] = ("ui/style/", typeof(SceneObject)),
        ["image"] = ("ui/texture/", typeof(Sprite)),
        ["chosen"] = ("ui/texture/", typeof(Sprite)),
        ["states"] = ("ui/texture/", typeof(Sprite)),
        ["material"] = ("ui/mat/", typeof(Material)),
        ["typeface"] = ("ui/fnt/", typeof(Font)),
    };

    public static byte[] Pack(Source source, PackContext context)
    {
        var panel = new JsonObject();
        var records = new JsonArray();
        context.ReadJson(source, (input, root) =>
        {
            // The empty name stands for the screen, so an element whose "in" is empty has a parent
            // too.
            var nodes = new Dictionary<string, PanelNode> { [""] = PanelNode.CreateScreen() };
            foreach (var member in root.EnumerateObject())
            {
                input.Try(member.Value, () =>
                {
                    if (member.Name == "order") panel["panelOrder"] = member.Value.GetInt32();
                    else nodes[member.Name] = ReadElement(member, nodes);
                });
                // Skips "order", which is a number without members, and elements that ReadElement
                // refused.
                if (nodes.ContainsKey(member.Name)) CheckAssets(input, member.Value, context);
            }
            var ids = new HashSet<string>();
            // Walking the file again, not the dictionary, keeps the records in file order. A name
            // used twice holds its last node but comes up twice here, so the second pass meets ids
            // already taken.
            foreach (var member in root.EnumerateObject())
            {
                if (nodes.TryGetValue(member.Name, out var node)) input.Try(member.Value, () => AddRecords(node, ids));
            }
        });
        panel["elemDataList"] = records;
        var packed = JsonSerializer.SerializeToUtf8Bytes(panel);
        context.Check(source, nameof(UIGroupVO), packed);
        return packed;

        void AddRecords(PanelNode node, HashSet<string> ids)
        {
            foreach (var record in node.Describe())
            {
                var id = (string)record["elemId"]!;
                if (!ids.Add(id)) throw new SourceException($"There are two elements '{id}'.");
                records.Add(record);
            }
        }
    }

    static PanelNode ReadElement(JsonProperty member, Dictionary<string, PanelNode> nodes)
    {
        var element = member.Value.Deserialize<PanelElement>(JsonOptions)!;
        return nodes.TryGetValue(element.In, out var parent)
            ? new PanelNode(member.Name, element, parent)
            : throw new SourceException($"There is no '{element.In}' above it.");
    }

    /// <summary>Refuses names of missing assets. The game would leave the element empty, and log nothing.</summary>
    static void CheckAssets(AssetInput input, JsonElement element, PackContext context)
    {
        foreach (var member in element.EnumerateObject())
        {
            if (!AssetMembers.TryGetValue(member.Name, out var asset)) continue;
            if (member.Name == "type" && PlainTypes.Contains(member.Value.GetString())) continue;
            // A member may hold one name or an array of them; both become an array, so each name
            // is looked up, and can fail, by itself.
            var names = member.Value.ValueKind == JsonValueKind.Array ? member.Value.EnumerateArray().ToArray() : [member.Value];
            // A sprite is named "atlas/sprite".
            foreach (var name in names)
            {
                // For example, an image "common/button" is looked up as
                // "ui/texture/common#button".
                input.Try(name, () => context.Find(asset.Folder + name.GetString()!.Replace('/', '#'), asset.Class));
            }
        }
    }
}
