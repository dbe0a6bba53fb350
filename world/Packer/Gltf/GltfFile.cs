using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using SharpGLTF.Schema2;
using SharpGLTF.Validation;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>The default scene of a glTF file, with a unique path for each node.</summary>
sealed partial class GltfFile
{
    readonly List<Node> roots;
    readonly Dictionary<Node, string> paths = [];

    GltfFile(List<Source> inputs, ModelRoot model)
    {
        Inputs = inputs;
        var scene = model.DefaultScene ?? model.LogicalScenes.ElementAtOrDefault(0);
        roots = [.. scene?.VisualChildren ?? throw new SourceException("The file has no scene.")];
        AddNodes(roots, "");
        foreach (var animation in model.LogicalAnimations)
        {
            // Modelling programs often export an action as "Armature|run".
            var name = FileName(animation.Name?.Split('|')[^1], $"clip{animation.LogicalIndex}");
            if (!Animations.TryAdd(name, animation)) throw new SourceException($"Two animations are named '{name}'.");
        }
    }

    public Source Source => Inputs[0];

    /// <summary>The file itself, then the buffers and images that it refers to.</summary>
    public IReadOnlyList<Source> Inputs { get; }

    /// <summary>Parents come before their children.</summary>
    public List<Node> Nodes { get; } = [];

    public OrderedDictionary<string, Animation> Animations { get; } = [];

    public static GltfFile Read(Source source, SourceSet sources)
    {
        List<Source> inputs = [source];
        var context = ReadContext.Create(uri =>
        {
            // Only other sources can be read, so a path can't lead out of the content folder.
            var path = Path.GetFullPath($"/{source.Path}/../{Uri.UnescapeDataString(uri)}")[Path.GetFullPath("/").Length..];
            inputs.Add(sources.Claim(path.Replace('\\', '/')) ?? throw new SourceException($"There is no file '{uri}'."));
            return inputs[^1].Bytes;
        });
        context.Validation = ValidationMode.TryFix;
        return new GltfFile(inputs, context.ReadSchema2(new MemoryStream(source.Bytes)));
    }

    /// <summary>Makes a name from the file safe for use in a path.</summary>
    public static string FileName(string? name, string fallback) =>
        string.IsNullOrEmpty(name) ? fallback : UnsafeCharacters().Replace(name, "_");

    /// <summary>Returns the node's path in the template, or null if the node is not in the scene.</summary>
    public string? PathOf(Node node) => paths.GetValueOrDefault(node);

    public string NameOf(Node node) => paths[node].Split('/')[^1];

    /// <summary>Returns a template whose root holds the scene's nodes.</summary>
    public JsonObject ToTemplate(Action<Node, JsonObject>? addComponents = null)
    {
        return new JsonObject { ["children"] = ToArray(roots) };

        JsonArray ToArray(IEnumerable<Node> nodes) => [.. nodes.Select(ToObject)];

        JsonObject ToObject(Node node)
        {
            var transform = node.LocalTransform.GetDecomposed();
            var json = new JsonObject
            {
                ["name"] = NameOf(node),
                ["position"] = AssetJson.Of(Mirror.Of(transform.Translation)),
                ["rotation"] = AssetJson.Of(Mirror.Of(transform.Rotation).ToEuler()),
                ["scale"] = AssetJson.Of(transform.Scale),
                ["children"] = ToArray(node.VisualChildren),
            };
            addComponents?.Invoke(node, json);
            return json;
        }
    }

    [GeneratedRegex(@"[^\w-]")]
    private static partial Regex UnsafeCharacters();

    void AddNodes(IEnumerable<Node> siblings, string prefix)
    {
        var names = new HashSet<string>();
        foreach (var node in siblings)
        {
            var name = FileName(node.Name, "node");
            while (!names.Add(name)) name += $"_{node.LogicalIndex}";
            paths[node] = prefix + name;
            Nodes.Add(node);
            AddNodes(node.VisualChildren, $"{prefix}{name}/");
        }
    }
}
