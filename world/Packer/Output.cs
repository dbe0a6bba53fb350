using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>An asset that a bundle will hold.</summary>
/// <param name="Type">The name under which the engine knows its type.</param>
sealed record PlannedAsset(string Name, string Type, Source Source);

/// <summary>A file that is to be made of some sources.</summary>
/// <param name="path">Below the output folder, parted by "/".</param>
abstract class Output(string path, IReadOnlyList<Source> sources)
{
    public string Path => path;

    public IReadOnlyList<Source> Sources => sources;

    /// <summary>Empty for a plain file.</summary>
    public virtual IReadOnlyList<PlannedAsset> Assets => [];

    /// <summary>True when what it becomes is checked against other sources.</summary>
    public virtual bool Refers => false;

    /// <summary>Sources of others that it is checked against.</summary>
    public virtual IEnumerable<Source> Consulted => [];

    /// <summary>What is wrong with the sources is noted in the context; the answer is of no use then.</summary>
    public abstract byte[] Make(PackContext context);
}

/// <summary>Sources that stay files: texts, scripts, and all that is named "x.file.extension". A drawing becomes a PNG.</summary>
sealed class PlainFile(string path, Source source) : Output(path, [source])
{
    const string Mark = "file.";

    public static PlainFile? Plan(Source source)
    {
        if (source.Kind is "txt" or "lua") return new PlainFile($"{source.Id}.txt", source);
        if (!source.Kind.StartsWith(Mark, StringComparison.Ordinal)) return null;
        return new PlainFile($"{source.Id}.{(PictureSource.IsDrawing(source) ? "png" : source.Kind[Mark.Length..])}", source);
    }

    public override byte[] Make(PackContext context) =>
        PictureSource.IsDrawing(Sources[0]) ? context.Codec.EncodePng(PictureSource.Read(Sources[0], context)) : Sources[0].Bytes;
}

/// <summary>A bundle whose sources become one asset each.</summary>
sealed class PlainBundle(string id, IReadOnlyList<(string Name, Source Source, AssetKind Kind)> parts)
    : Output(id + Ending, [.. parts.Select(static part => part.Source)])
{
    public const string Ending = ".bndl";

    public override IReadOnlyList<PlannedAsset> Assets { get; } =
        [.. parts.Select(static part => new PlannedAsset(part.Name, part.Kind.Type, part.Source))];

    public override bool Refers => parts.Any(static part => part.Kind.Refers);

    public override byte[] Make(PackContext context)
    {
        var bundle = new BundleWriter(id);
        foreach (var (name, source, kind) in parts)
        {
            bundle.Add(name, kind.Type, context.Try(source, () => kind.Pack(source, context)));
        }
        return bundle.ToArray();
    }
}
