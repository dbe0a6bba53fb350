using System.Text;
using SkiaSharp;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>How a source of one kind becomes the data of an asset.</summary>
/// <param name="Type">The name under which the engine knows the asset's type.</param>
sealed record AssetKind(string Type, Func<Source, PackContext, byte[]> Pack)
{
    const string JsonEnd = ".json";

    static readonly AssetKind Picture =
        new("texture", static (source, context) => PictureSource.PackTexture(source, context, TextureWrap.Clamp));
    static readonly AssetKind Pattern =
        new("texture", static (source, context) => PictureSource.PackTexture(source, context, TextureWrap.Repeat));
    static readonly AssetKind Font = new("font", static (source, _) => PackFont(source.Bytes));

    static readonly Dictionary<string, AssetKind> Known = new()
    {
        ["svg"] = Picture,
        ["png"] = Picture,
        ["jpg"] = Picture,
        ["repeat.svg"] = Pattern,
        ["repeat.png"] = Pattern,
        ["repeat.jpg"] = Pattern,
        ["ttf"] = Font,
        ["otf"] = Font,
        ["obj"] = new("mesh", static (source, _) => MeshFormat.Write(ObjMesh.Read(Encoding.UTF8.GetString(source.Bytes)))),
        ["shader"] = new("shader", static (source, context) => PackShader(source, context)),
        ["panel.json"] = new(nameof(UI.UIGroupVO), PanelSource.Pack),
        ["txt"] = new("data", static (source, _) => source.Bytes),
    };

    /// <summary>True when it may name other assets.</summary>
    public bool Refers { get; private init; }

    /// <summary>None when there is no such kind. In front of ".json" stands the type that the engine reads it as.</summary>
    public static AssetKind? Of(Source source)
    {
        if (Known.TryGetValue(source.Kind, out var kind)) return kind;
        if (!source.Kind.EndsWith(JsonEnd, StringComparison.Ordinal)) return null;
        var type = source.Kind[..^JsonEnd.Length];
        return new AssetKind(type, (json, context) => JsonSource.Pack(json, type, context)) { Refers = true };
    }

    static byte[] PackFont(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        using var typeface = SKTypeface.FromData(data);
        return typeface != null ? file : throw new SourceException("This is no typeface.");
    }

    static byte[] PackShader(Source source, PackContext context)
    {
        context.Check(source, "shader", source.Bytes);
        return source.Bytes;
    }
}
