using System.Numerics;
using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>One emitter of an effect with its renderer; it becomes one node of the template and one draw call.</summary>
abstract class EffectLayer(EmitterSyntax emitter)
{
    Vector3 position, rotation;

    public abstract EffectMaterial Material { get; }

    protected int SortingOrder { get; set; }

    /// <summary>The layer is drawn over the figure that it is inside of.</summary>
    protected bool IsInFront { get; private set; }

    protected abstract string RendererType { get; }

    /// <summary>Applies one setting; returns false if the keyword is unknown.</summary>
    public virtual bool Read(string keyword, WordReader words)
    {
        switch (keyword)
        {
            case "at": position += words.Vector3(); break;
            case "turn": rotation = words.Vector3(); break;
            case "order": SortingOrder = words.Integer(); break;
            case "front": IsInFront = true; break;
            default: return emitter.Read(keyword, words);
        }
        return true;
    }

    public void Validate(Statement at) => emitter.Validate(at);

    public JsonObject ToNode(string material)
    {
        var renderer = RendererMembers();
        renderer["sharedMaterials"] = new JsonArray(material);
        renderer["sortingOrder"] = SortingOrder;
        return new JsonObject
        {
            ["name"] = RendererType,
            ["position"] = AssetJson.Of(position),
            ["rotation"] = AssetJson.Of(rotation),
            [nameof(ParticleEmitter)] = new JsonObject { ["settings"] = AssetJson.Of(emitter.Build()) },
            [RendererType] = renderer,
        };
    }

    protected abstract JsonObject RendererMembers();
}
