using SkiaSharp;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Converts source files of one kind into asset data.</summary>
/// <param name="Type">The asset type's name in the engine.</param>
sealed record AssetKind(string Type, Func<Source, PackContext, byte[]> Pack)
{
    const string JsonSuffix = ".json";

    static readonly AssetKind ClampedTexture =
        new("texture", static (source, context) => ImageSource.PackTexture(source, context, TextureWrap.Clamp));
    static readonly AssetKind RepeatingTexture =
        new("texture", static (source, context) => ImageSource.PackTexture(source, context, TextureWrap.Repeat));
    static readonly AssetKind Font = new("font", static (source, _) => PackFont(source.Bytes));
    static readonly AssetKind Audio = Checked("audio");

    static readonly Dictionary<string, AssetKind> Known = new()
    {
        ["svg"] = ClampedTexture,
        ["png"] = ClampedTexture,
        ["jpg"] = ClampedTexture,
        ["repeat.svg"] = RepeatingTexture,
        ["repeat.png"] = RepeatingTexture,
        ["repeat.jpg"] = RepeatingTexture,
        ["ttf"] = Font,
        ["otf"] = Font,
        ["wav"] = Audio,
        ["ogg"] = Audio,
        ["mesh"] = new("mesh", static (source, _) => source.Bytes),
        ["clip"] = new("clip", static (source, _) => source.Bytes),
        ["navmesh"] = new(nameof(Core.NavmeshVOData), static (source, _) => source.Bytes),
        ["shader"] = Checked("shader"),
        ["panel.json"] = new(nameof(UI.UIGroupVO), PanelSource.Pack) { HasReferences = true },
        ["txt"] = new("data", static (source, _) => source.TextBytes),
    };

    /// <summary>True if assets of this kind can reference other assets.</summary>
    public bool HasReferences { get; private init; }

    /// <summary>Returns null for an unknown kind. For "name.TYPE.json", TYPE is the engine's asset type.</summary>
    public static AssetKind? Of(Source source)
    {
        if (Known.TryGetValue(source.Kind, out var kind)) return kind;
        if (!source.Kind.EndsWith(JsonSuffix, StringComparison.Ordinal)) return null;
        var type = source.Kind[..^JsonSuffix.Length];
        return new AssetKind(type, (json, context) => JsonSource.Pack(json, type, context)) { HasReferences = true };
    }

    static byte[] PackFont(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        using var typeface = SKTypeface.FromData(data);
        return typeface != null ? file : throw new SourceException("This is not a font file.");
    }

    /// <summary>A kind that is packed unchanged, once the engine has proved that it can load the file.</summary>
    static AssetKind Checked(string type) => new(type, (source, context) =>
    {
        context.Check(source, type, source.Bytes);
        return source.Bytes;
    });
}
