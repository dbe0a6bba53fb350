using System.Text.Json.Nodes;
using SharpGLTF.Schema2;
using Vorn.Engine.Platform;

namespace Vorn.Packing;

/// <summary>Generates the materials and textures of one glTF file, each once.</summary>
/// <param name="texturePrefix">The id of each texture, up to its number.</param>
/// <param name="isFigure">Textures become opaque: the figure shader paints them over the vertex colours.</param>
sealed class GltfMaterials(SourceSet sources, GltfFile file, string texturePrefix, bool isFigure)
{
    const string FigureShader = "shader/character", SceneryShader = "shader/model", BlendedShader = "shader/model_blended";
    const string CutOutKeyword = "CUT_OUT";

    /// <summary>The value of the shader property "_Cull" that draws both sides.</summary>
    const int CullOff = 2;

    readonly HashSet<string> emitted = [];

    /// <summary>Returns the id of the material. A material that is named like one of ours, "scene/mat/x", is that one.</summary>
    /// <param name="prefix">The id of a generated material, up to its number.</param>
    public string ForScenery(Material? material, string prefix)
    {
        if (material?.Name is { } name && name.Contains('/')) return name;
        var id = material == null ? prefix : $"{prefix}_{material.LogicalIndex}";
        if (!emitted.Add(id)) return id;
        var json = new JsonObject { ["shader"] = material?.Alpha == AlphaMode.BLEND ? BlendedShader : SceneryShader };
        if (TextureOf(material) is { } texture) json["_MainTex"] = Emit(texture);
        if (material is { DoubleSided: true }) json["_Cull"] = CullOff;
        if (material is { Alpha: AlphaMode.MASK })
        {
            json["keywords"] = new JsonArray(CutOutKeyword);
            json["_Cutoff"] = material.AlphaCutoff;
        }
        sources.EmitJson($"{id}.material.json", file.Source, json);
        return id;
    }

    /// <summary>
    /// Each part has a material of its own, since the game finds it by the part's name. Parts whose textures have the same name
    /// are drawn with the first part's material, and a missing texture matches any, so a plain material gets a clear texture.
    /// </summary>
    public void EmitForPart(string part, Material? material)
    {
        var texture = TextureOf(material) is { } painted ? Emit(painted) : EmitClearTexture();
        sources.EmitJson($"{ActorAssets.MaterialId(part)}.material.json", file.Source,
            new JsonObject { ["shader"] = FigureShader, ["_MainTex"] = texture });
    }

    static Texture? TextureOf(Material? material) =>
        material?.FindChannel("BaseColor")?.Texture is { PrimaryImage: not null } texture ? texture : null;

    string Emit(Texture texture)
    {
        var id = $"{texturePrefix}_{texture.LogicalIndex}";
        if (!emitted.Add(id)) return id;
        // A texture in a newer format may come with a fallback in an older one.
        var image = (texture.FallbackImage ?? texture.PrimaryImage).Content;
        var name = texture.PrimaryImage.Name ?? $"{texture.PrimaryImage.LogicalIndex}";
        if (!image.IsPng && !image.IsJpg)
        {
            throw new SourceException($"The image '{name}' is a {image.FileExtension} file. Save it as PNG or JPEG.");
        }
        var showsAlpha = texture.LogicalParent.LogicalMaterials.Any(
            material => material.Alpha != AlphaMode.OPAQUE && TextureOf(material) == texture);
        var wrap = texture.Sampler?.WrapS == TextureWrapMode.CLAMP_TO_EDGE ? "" : "repeat.";
        // A JPEG has no alpha.
        sources.Bake($"{id}.{wrap}{image.FileExtension}", file.Inputs, image.IsPng && (showsAlpha || isFigure)
            ? () => PreparePng(name, image.Content.Span, showsAlpha)
            : () => image.Content.ToArray());
        return id;
    }

    byte[] PreparePng(string name, ReadOnlySpan<byte> png, bool showsAlpha)
    {
        var codec = new SkiaImageCodec();
        var image = codec.Decode(png) ?? throw new SourceException($"The image '{name}' is broken or too large.");
        if (showsAlpha) ImageSource.BleedIntoTransparentPixels(image);
        for (var i = 3; isFigure && i < image.Pixels.Length; i += 4) image.Pixels[i] = byte.MaxValue;
        return codec.EncodePng(image);
    }

    string EmitClearTexture()
    {
        var id = $"{texturePrefix}_clear";
        if (!emitted.Add(id)) return id;
        var pixel = new Engine.ImageData(1, 1, new byte[4]);
        sources.Bake($"{id}.png", file.Inputs, () => new SkiaImageCodec().EncodePng(pixel));
        return id;
    }
}
