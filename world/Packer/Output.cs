using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>An asset that a bundle will contain once it is built.</summary>
/// <param name="Type">The asset type's name in the engine.</param>
sealed record PlannedAsset(string Name, string Type, Source Source);

/// <summary>An output file and the sources it is built from.</summary>
/// <param name="path">Relative to the output folder, with "/" separators.</param>
abstract class Output(string path, IReadOnlyList<Source> sources)
{
    public string Path => path;

    public IReadOnlyList<Source> Sources => sources;

    /// <summary>Empty for a plain file.</summary>
    public virtual IReadOnlyList<PlannedAsset> Assets => [];

    /// <summary>True if the output can reference other assets, and so must be revalidated when they change.</summary>
    public virtual bool HasReferences => false;

    /// <summary>Other outputs' sources that this output is validated against.</summary>
    public virtual IEnumerable<Source> Dependencies => [];

    /// <summary>Builds the file. Errors are added to the context, in which case the returned bytes are invalid.</summary>
    public abstract byte[] Build(PackContext context);
}

/// <summary>An unbundled file: text, a script, or any source named "x.file.extension". SVG is rendered to PNG.</summary>
sealed class PlainFile(string path, Source source) : Output(path, [source])
{
    const string Prefix = "file.";

    public static PlainFile? Plan(Source source)
    {
        if (source.Kind is "txt" or "lua") return new PlainFile($"{source.Id}.txt", source);
        if (!source.Kind.StartsWith(Prefix, StringComparison.Ordinal)) return null;
        return new PlainFile($"{source.Id}.{(ImageSource.IsSvg(source) ? "png" : source.Kind[Prefix.Length..])}", source);
    }

    public override byte[] Build(PackContext context) =>
        ImageSource.IsSvg(Sources[0]) ? context.Codec.EncodePng(ImageSource.Read(Sources[0], context))
        : Sources[0].Kind is "txt" or "lua" ? Sources[0].TextBytes
        : Sources[0].Bytes;
}

/// <summary>A bundle with one asset per source.</summary>
sealed class PlainBundle(string id, IReadOnlyList<(string Name, Source Source, AssetKind Kind)> parts)
    : Output(id + Extension, [.. parts.Select(static part => part.Source)])
{
    public const string Extension = ".bndl";

    public override IReadOnlyList<PlannedAsset> Assets { get; } =
        [.. parts.Select(static part => new PlannedAsset(part.Name, part.Kind.Type, part.Source))];

    public override bool HasReferences => parts.Any(static part => part.Kind.HasReferences);

    public override byte[] Build(PackContext context)
    {
        var bundle = new BundleWriter(id);
        foreach (var (name, source, kind) in parts)
        {
            bundle.Add(name, kind.Type, context.Try(source, () => kind.Pack(source, context)));
        }
        return bundle.ToArray();
    }
}
