/*
 * Turns a bundle's JSON into a Material. Read creates the material from its shader first, because
 * Set looks up each further member among that shader's properties to learn how to parse the value.
 * Texture values go on to SetTexture, which also takes the object form with scale and offset. Each
 * member is applied inside its own input.Try.
 */
using System.Numerics;
using System.Text.Json;

namespace Vorn.Engine;

/// <summary>
/// The bundle format of a material: JSON with "shader" (a reference or a built-in name), "keywords", and a value for each
/// shader property by name. A texture value is a reference, or { "texture", "scale", "offset" }.
/// </summary>
static class MaterialFormat
{
    public static Material? Read(AssetInput input)
    {
        using var json = input.ReadJson();
        var root = json.RootElement;
        if (!root.TryGetProperty("shader", out var name)) throw new InvalidDataException("it has no shader");
        Material? material = null;
        input.Try(name, () => material = new Material(FindShader(name.GetString()!, input)) { Name = input.Name });
        // Try returns even when the shader wasn't found, and then the material was never assigned.
        // Without a shader no other member can be interpreted.
        if (material == null) return null;
        foreach (var member in root.EnumerateObject())
        {
            input.Try(member.Value, () => Set(material, member.Name, member.Value, input));
        }
        return material;
    }

    /// <summary>
    /// A shader found through the asset reference wins over a built-in one of the same name.
    /// </summary>
    static Shader FindShader(string reference, AssetInput input) =>
        (Shader?)input.Find(reference, typeof(Shader)) ?? input.App.RenderPipeline.Shaders.Find(reference)
        ?? throw new InvalidDataException($"there is no shader '{reference}'");

    static void Set(Material material, string name, JsonElement value, AssetInput input)
    {
        // Read has already used this member, and the loop there passes it in again.
        if (name == "shader") return;
        if (name == "keywords")
        {
            foreach (var keyword in value.EnumerateArray()) material.SetKeyword(keyword.GetString()!, true);
            return;
        }
        if (!material.Shader.Properties.TryGetValue(name, out var property))
        {
            throw new InvalidDataException($"The shader '{material.Shader.Name}' has no property '{name}'.");
        }
        switch (property.Kind)
        {
            case ShaderPropertyKind.Float:
                material.SetFloat(name, value.GetSingle());
                break;
            case ShaderPropertyKind.Color:
                material.SetColor(name, input.Get<Color>(value));
                break;
            case ShaderPropertyKind.Vector:
                material.SetVector(name, input.Get<Vector4>(value));
                break;
            case ShaderPropertyKind.Texture:
                SetTexture(material, name, value, input);
                break;
        }
    }

    static void SetTexture(Material material, string name, JsonElement value, AssetInput input)
    {
        var hasScaleOffset = value.ValueKind == JsonValueKind.Object;
        var reference = (hasScaleOffset ? value.GetProperty("texture") : value).GetString()!;
        // The result of Find goes in unchecked, so a null clears the texture instead of failing
        // the member.
        material.SetTexture(name, (Texture?)input.Find(reference, typeof(Texture)));
        if (!hasScaleOffset) return;
        // In the object form a missing scale counts as (1, 1) and a missing offset as (0, 0). The
        // plain string form returns before this and leaves both untouched.
        var scale = value.TryGetProperty("scale", out var x) ? input.Get<Vector2>(x) : Vector2.One;
        var offset = value.TryGetProperty("offset", out var y) ? input.Get<Vector2>(y) : Vector2.Zero;
        material.SetTextureScaleOffset(name, scale, offset);
    }
}
