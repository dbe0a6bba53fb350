using System.Text.Json.Nodes;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Turns each effect of the .effects sources into the template "fx/go/NAME", the record "fx/info/NAME_fxinfo" and their
/// materials. world/Content/fx/README.md describes the syntax.
/// </summary>
sealed class EffectCompiler : ISourceCompiler
{
    public const string Kind = "effects";

    public IReadOnlyList<string> Kinds => [Kind];

    public void Compile(SourceSet sources)
    {
        var library = new EffectLibrary(sources);
        sources.ForEach(Kind, library.Add);
        // With a definition missing, every effect that uses it would be reported as well.
        if (!library.IsComplete) return;
        sources.ForEach(Kind, source =>
        {
            foreach (var statement in library.EffectsOf(source)) Emit(sources, EffectSource.Read(statement, library), source);
        });
    }

    static void Emit(SourceSet sources, EffectSource effect, Source origin)
    {
        var id = $"fx/go/{effect.Name}";
        var materials = effect.Layers.ConvertAll(layer => layer.Material.Emit(sources, origin, effect));
        sources.EmitJson($"{id}.template.json", origin, Template(effect, materials));
        sources.EmitRecord($"fx/info/{effect.Name}_fxinfo", origin,
            () => new FxAndDepSO { prefabAndDependRes = AssetDependencies.OfTemplate(sources, id) });
    }

    static JsonObject Template(EffectSource effect, List<string> materials) => new()
    {
        ["layer"] = $"{(effect.IsInterface ? Layers.UI : Layers.Default)}",
        ["children"] = new JsonArray([.. effect.Layers.Zip(materials, static (layer, material) => layer.ToNode(material))]),
    };
}
