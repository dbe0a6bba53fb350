using System.Text.Json.Nodes;

namespace Vorn.Packing;

/// <summary>What a scene's records and checks need to know about a template in scene/go.</summary>
sealed class SceneTemplate(Source source)
{
    readonly JsonNode? root = JsonSource.Parse(source);

    public IEnumerable<string> ChildNames => ChildrenOf(root).Select(static child => $"{child["name"]}");

    /// <summary>Of the root and all its descendants.</summary>
    public int RendererCount => CountRenderers(root);

    public static string IdOf(string name) => $"scene/go/{name}";

    public static SceneTemplate? Find(SourceSet sources, string name) =>
        sources.FindAsset(IdOf(name)) is { } source ? new SceneTemplate(source) : null;

    static IEnumerable<JsonObject> ChildrenOf(JsonNode? node) => (node?["children"] as JsonArray)?.OfType<JsonObject>() ?? [];

    static int CountRenderers(JsonNode? node) => node is not JsonObject members
        ? 0
        : members.Count(static member => member.Key.EndsWith("Renderer", StringComparison.Ordinal)) +
            ChildrenOf(node).Sum(CountRenderers);
}
