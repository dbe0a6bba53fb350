/*
 * Turns a content folder into a sorted list of outputs and a list of problems, all inside the
 * constructor. Files are filtered and opened as sources, the source set compiles them, and the
 * sources that come back are grouped by folder and planned. Missing fonts, unsuitable kinds and
 * clashing outputs are collected as problems, so one of them does not stop the rest.
 */
namespace Vorn.Packing;

/// <summary>
/// Scans the content folder and plans the outputs. A single file becomes its own bundle, a folder "x.atlas" a sprite atlas,
/// a folder "x.bundle" one bundle of all its files, and a folder "x.patch" a compiled code patch.
/// </summary>
sealed class ContentTree
{
    public const string BundleExt = ".bundle";

    const string AtlasExt = ".atlas";
    const string PatchExt = ".patch";

    // Documentation, and path lists that only publishing reads.
    static readonly string[] Ignored = [".md", ".paths"];

    readonly SourceSet sourceSet;

    /// <inheritdoc cref="SourceSet(IEnumerable{Source}, string?)" path="/param"/>
    public ContentTree(string root, string? overridden)
    {
        // The added slash lets one test catch a leading dot in the first path segment too:
        // ".git/x" becomes "/.git/x". Ordinal order does not depend on the machine's culture.
        var files = FileTree.Files(root)
            .Where(static file => !Ignored.Contains(Path.GetExtension(file.Name)) && !$"/{file.Name}".Contains("/."))
            .OrderBy(static file => file.Name, StringComparer.Ordinal);
        sourceSet = new SourceSet(files.Select(file => Open(file.Name, file.Path)).OfType<Source>(), overridden);
        foreach (var group in GroupByFolder(sourceSet.Compile(SourceCompilers.Create()))) Plan(group.Key, [.. group]);
        Problems.AddRange(sourceSet.Problems.Distinct());
        // RemoveDuplicates compares neighbours only, so equal paths must be adjacent before it
        // runs.
        Outputs.Sort(static (a, b) => string.CompareOrdinal(a.Path, b.Path));
        RemoveDuplicates();
    }

    public List<Output> Outputs { get; } = [];

    public List<Problem> Problems { get; } = [];

    /// <summary>
    /// Looks at the source set's problems alone; a missing font or a duplicate output found here
    /// does not set it.
    /// </summary>
    public bool HasCompileErrors => sourceSet.Problems.Count > 0;

    /// <summary>A file "x.kind" beside a folder "x.bundle" joins that bundle, as its first asset.</summary>
    static IEnumerable<IGrouping<string?, Source>> GroupByFolder(List<Source> sources)
    {
        var folders = sources.Select(static source => FindGroupFolder(source.Path)).ToHashSet();
        // False sorts before true and the sort is stable, so files outside any group folder come
        // first. That puts "a.png" ahead of the files of "a.bundle" when both get the key
        // "a.bundle".
        return sources.OrderBy(static source => FindGroupFolder(source.Path) != null).GroupBy(source =>
            FindGroupFolder(source.Path) ?? (folders.Contains(source.Id + BundleExt) ? source.Id + BundleExt : null));
    }

    /// <summary>Returns the enclosing .atlas, .bundle or .patch folder, or null for a standalone file.</summary>
    static string? FindGroupFolder(string path)
    {
        // Tests prefixes from the left, so the outermost folder wins: "a.bundle/b.atlas/c.png"
        // gives "a.bundle". The file's own name is not tested, as no slash follows it.
        for (var end = path.IndexOf('/'); end >= 0; end = path.IndexOf('/', end + 1))
        {
            if (Path.GetExtension(path[..end]) is AtlasExt or BundleExt or PatchExt) return path[..end];
        }
        return null;
    }

    /// <summary>
    /// Replaces an installed-font source by the font file found on this machine, under the same
    /// path. Returns null once a failure is reported; the constructor drops nulls with OfType.
    /// </summary>
    Source? Open(string path, string file)
    {
        var source = new Source(path, file);
        if (source.Kind != InstalledFont.Kind) return source;
        try
        {
            if (InstalledFont.Find(source) is { } font) return new Source(path, font) { Kind = Path.GetExtension(font)[1..] };
            Report(source, $"This machine has no font '{string.Join("' or '", InstalledFont.NamesIn(source))}'.");
        }
        catch (SourceException e)
        {
            Problems.Add(e.ToProblem(source));
        }
        return null;
    }

    /// <summary>
    /// Atlases and bundles lose the folder's extension in their id, while a patch keeps the whole
    /// folder name.
    /// </summary>
    void Plan(string? folder, List<Source> sources)
    {
        if (folder == null) sources.ForEach(PlanSingleFile);
        else if (folder.EndsWith(AtlasExt, StringComparison.Ordinal)) Outputs.Add(new Atlas(folder[..^AtlasExt.Length], sources));
        else if (folder.EndsWith(PatchExt, StringComparison.Ordinal)) Outputs.Add(new PatchCode(folder, sources));
        else PlanBundle(folder[..^BundleExt.Length], sources, source => NameInBundle(folder, source));
    }

    /// <summary>
    /// The file beside the folder has no folder prefix to cut, so it goes by its name. Others keep
    /// their path below the folder: "x.bundle/a/b.png" becomes "a/b.png".
    /// </summary>
    static string NameInBundle(string folder, Source source) =>
        source.Id + BundleExt == folder ? source.Name : source.Path[(folder.Length + 1)..];

    void PlanSingleFile(Source source)
    {
        if (source.Kind == Table.Kind) Outputs.Add(new Table(source, sourceSet.Tables, sourceSet.Texts));
        else if (PlainFile.Plan(source) is { } file) Outputs.Add(file);
        else PlanBundle(source.Id, [source], static source => source.Name);
    }

    /// <summary>
    /// A source without an asset kind is reported and left out; if none remains, no bundle is
    /// planned.
    /// </summary>
    void PlanBundle(string id, List<Source> sources, Func<Source, string> nameOf)
    {
        var parts = new List<(string, Source, AssetKind)>();
        foreach (var source in sources)
        {
            if (AssetKind.Of(source) is { } kind) parts.Add((nameOf(source), source, kind));
            else Report(source, ForeignKind.Describe(source.Kind));
        }
        if (parts.Count > 0) Outputs.Add(new PlainBundle(id, parts));
    }

    void RemoveDuplicates()
    {
        // Runs backwards so that a removal shifts only entries already visited. Of three equal
        // paths, the third and then the second are removed.
        for (var i = Outputs.Count - 1; i > 0; i--)
        {
            if (Outputs[i].Path != Outputs[i - 1].Path) continue;
            Report(Outputs[i].Sources[0], $"'{Outputs[i - 1].Sources[0].Origin}' becomes '{Outputs[i].Path}' too.");
            Outputs.RemoveAt(i);
        }
    }

    void Report(Source source, string text) => Problems.Add(source.ProblemAt(0, 0, text));
}
