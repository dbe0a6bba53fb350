using System.Text.Json.Nodes;

namespace Vorn.Packing;

/// <summary>The material of a layer. Layers that need the same values share one material.</summary>
/// <param name="IsInFront">The layer is drawn over the figure that it is inside of.</param>
sealed record EffectMaterial(string Shader, bool IsInFront)
{
    /// <summary>Metres towards the camera; more than the depth of a figure's robe.</summary>
    const float FrontPull = 1.2f;

    public EffectSprite? Sprite { get; init; }

    /// <summary>The number of hairs across a stroke.</summary>
    public int? Bristles { get; init; }

    /// <summary>Adds the material unless it exists already, and returns its id.</summary>
    public string Emit(SourceSet sources, Source origin, EffectSource effect)
    {
        var dries = Sprite is { Dries: true };
        // The game writes an interface effect's clip area into its materials, so no other effect may share them.
        string?[] nameParts =
        [
            effect.IsInterface ? effect.Name : null, Path.GetFileName(Sprite?.Texture) ?? $"stroke{Bristles}",
            dries ? "dries" : null, IsInFront ? "front" : null,
        ];
        var id = $"fx/mat/{string.Join('_', nameParts.OfType<string>())}";
        if (sources.FindAsset(id) != null) return id;

        var keywords = new JsonArray();
        if (dries) keywords.Add("DRIES");
        if (effect.IsInterface) keywords.Add("INTERFACE");
        var json = new JsonObject { ["shader"] = Shader, ["keywords"] = keywords };
        if (Sprite != null) json["_MainTex"] = Sprite.Texture;
        if (Bristles != null) json["_Bristles"] = Bristles;
        if (IsInFront) json["_Pull"] = FrontPull;
        sources.EmitJson($"{id}.material.json", origin, json);
        return id;
    }
}
