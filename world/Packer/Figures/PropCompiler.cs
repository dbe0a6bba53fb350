/*
 * Builds each prop as a mesh, a material, a template that shows them, and a record that lists the
 * template's dependencies and effects. ModelSyntax supplies the tubes, while the effects are read
 * here from the prop's statement.
 */
using System.Text.Json.Nodes;
using Vorn.Core;

namespace Vorn.Packing;

/// <summary>Compiles weapons to a template with a mesh renderer on its root, and the record by which the game finds it.</summary>
sealed class PropCompiler : ISourceCompiler
{
    const string Kind = "props";

    public IReadOnlyList<string> Kinds => [Kind];

    public void Compile(SourceSet sources) => sources.ForEach(Kind, source =>
    {
        // A new reader for each source keeps shapes private to their file, so two files can use
        // the same shape name.
        foreach (var prop in new ModelSyntax(sources, rig: null).Read([source])) Emit(sources, prop);
    });

    static void Emit(SourceSet sources, Model prop)
    {
        var id = $"actor/go/{prop.Name}";
        // The array forces the effects to be read now, so a bad one is reported before anything of
        // this prop is emitted.
        var effects = prop.Statement.Children.Where(static child => child.Keyword == "effect")
            .Select(effect => ReadEffect(sources, effect)).ToArray();
        prop.Emit(sources, [prop.Source]);
        sources.EmitJson($"{id}.template.json", prop.Source, new JsonObject
        {
            ["MeshRenderer"] = AssetJson.MeshRenderer(prop.MeshId, [prop.MaterialId]),
        });
        // Without effects there is no state at all, rather than a state with an empty list.
        sources.EmitRecord($"actor/goref/{prop.Name}", prop.Source, () => new PropAsset
        {
            prefabAndDependRes = AssetDependencies.OfTemplate(sources, id),
            stateWithFXArray = effects.Length == 0 ? [] : [new StateWithFX { fxArray = effects }],
        });
    }

    static FXWithOffsetAndAngle ReadEffect(SourceSet sources, Statement statement)
    {
        var words = statement.Arguments();
        var effect = new FXWithOffsetAndAngle { fxname = words.Word(), offset = words.Vector3() };
        words.ExpectEnd();
        sources.Require($"fx/go/{effect.fxname}", statement, $"There is no effect '{effect.fxname}'.");
        return effect;
    }
}
