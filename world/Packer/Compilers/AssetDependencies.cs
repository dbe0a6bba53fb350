using System.Text.Json.Nodes;
using Vorn.Core;

namespace Vorn.Packing;

/// <summary>
/// Finds the bundles that the game must open before a template or material, by following the references in its JSON. Call it
/// from the function passed to <see cref="SourceSet.EmitRecord"/>, when all sources exist.
/// </summary>
static class AssetDependencies
{
    /// <param name="id">Of a template, such as "scene/go/pine".</param>
    public static PrefabAndDependRes OfTemplate(SourceSet sources, string id)
    {
        var found = Collect(sources, id);
        return new PrefabAndDependRes
        {
            prefabName = Path.GetFileName(id),
            prefabPath = id + PlainBundle.Extension,
            materialPath = [.. found["material"]],
            // The record has no list for animations, and any list makes the game open the bundle.
            meshPath = [.. found["mesh"], .. found["clip"], .. found["controller"]],
            shaderPath = [.. found["shader"]],
            texturePath = [.. found["texture"]],
        };
    }

    /// <param name="id">Of a material, such as "actor/mat/person_robe0".</param>
    public static MatAndDependRes OfMaterial(SourceSet sources, string id)
    {
        var found = Collect(sources, id);
        return new MatAndDependRes { shaderArray = [.. found["shader"]], textureArray = [.. found["texture"]] };
    }

    /// <summary>Bundle paths by asset type.</summary>
    static ILookup<string, string> Collect(SourceSet sources, string id)
    {
        var found = new SortedDictionary<string, string>(StringComparer.Ordinal);
        Visit(sources.FindAsset(id) ?? throw new SourceException($"There is no '{id}'."));
        return found.ToLookup(static pair => pair.Value, static pair => pair.Key + PlainBundle.Extension);

        void Visit(Source source)
        {
            foreach (var reference in Strings(JsonSource.Parse(source)))
            {
                if (!reference.Contains('/') || sources.FindAsset(reference) is not { } target) continue;
                var kind = AssetKind.Of(target)!;
                if (found.TryAdd(reference.Split('#')[0], kind.Type) && kind.HasReferences) Visit(target);
            }
        }
    }

    static IEnumerable<string> Strings(JsonNode? json) => json switch
    {
        JsonObject members => members.SelectMany(static member => Strings(member.Value)),
        JsonArray items => items.SelectMany(Strings),
        JsonValue value when value.TryGetValue(out string? text) => [text],
        _ => [],
    };
}
