using System.Text.Json.Nodes;
using SharpGLTF.Schema2;

namespace Vorn.Packing;

/// <summary>Generates the materials and textures of one glTF file, each once.</summary>
/// <param name="texturePrefix">The id of each texture, up to its number.</param>
sealed class GltfMaterials(SourceSet sources, GltfFile file, string texturePrefix)
{
    const string FigureShader = "shader/character";

    readonly HashSet<string> emitted = [];

    /// <summary>Returns the id of the material. A material that is named like one of ours, "scene/mat/x", is that one.</summary>
    /// <param name="prefix">The id of a generated material, up to its number.</param>
    public string ForScenery(Material? material, string prefix)
    {
        if (material?.Name is { } name && name.Contains('/')) return name;
        var id = material == null ? prefix : $"{prefix}_{material.LogicalIndex}";
        if (emitted.Add(id)) Emit(id, material?.Alpha is null or AlphaMode.OPAQUE ? "Diffuse" : "Transparent", material);
        return id;
    }

    /// <summary>Each part has a material of its own, since the game finds it by the part's name.</summary>
    public void EmitForPart(string part, Material? material) => Emit(ActorAssets.MaterialId(part), FigureShader, material);

    void Emit(string id, string shader, Material? material)
    {
        var json = new JsonObject { ["shader"] = shader };
        if (material?.FindChannel("BaseColor")?.Texture is { PrimaryImage: not null } texture) json["_MainTex"] = Emit(texture);
        sources.EmitJson($"{id}.material.json", file.Source, json);
    }

    string Emit(Texture texture)
    {
        var (id, image) = ($"{texturePrefix}_{texture.LogicalIndex}", texture.PrimaryImage.Content);
        if (!image.IsPng && !image.IsJpg) throw new SourceException($"Image '{texture.PrimaryImage.Name}' is not a PNG or JPEG.");
        var wrap = texture.Sampler?.WrapS == TextureWrapMode.CLAMP_TO_EDGE ? "" : "repeat.";
        if (emitted.Add(id)) sources.Bake($"{id}.{wrap}{image.FileExtension}", file.Inputs, () => image.Content.ToArray());
        return id;
    }
}
