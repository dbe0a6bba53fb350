using System.Text;
using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>All sources of one pack: the files of the content folder, and what the compilers generate from them.</summary>
sealed class SourceSet
{
    readonly List<Source> all, emitted = [];
    readonly Dictionary<string, Source> claimed = [];
    readonly Source? paletteFile;
    readonly Lazy<Palette> palette;
    readonly List<(string Id, Problem Problem)> required = [];
    readonly string? overridden;

    /// <param name="overridden">The folder with the packed content of which these sources replace some files, if any.</param>
    public SourceSet(IEnumerable<Source> files, string? overridden = null)
    {
        this.overridden = overridden;
        all = [.. files];
        paletteFile = all.Find(static source => source.Kind == Palette.Kind);
        palette = new(() => new Palette(paletteFile));
        Items = new ItemCatalog(Tables);
        ForEach(Table.Kind, Tables.Add);
    }

    /// <summary>Read on first use, by a compiler, so that an error is recorded.</summary>
    public Palette Palette => palette.Value;

    public TableCatalog Tables { get; } = new();

    /// <summary>The looks are added by <see cref="LookCompiler"/>.</summary>
    public ItemCatalog Items { get; }

    /// <summary>Filled by <see cref="TextCompiler"/>.</summary>
    public TextCatalog Texts { get; } = new();

    /// <summary>In seconds, by asset id: the lengths of clips that are known without baking them.</summary>
    public Dictionary<string, float> ClipLengths { get; } = [];

    public List<Problem> Problems { get; } = [];

    public List<Source> OfKind(string kind) => all.FindAll(source => source.Kind == kind);

    /// <summary>The ids of all sources, and of the files that they are packed on top of.</summary>
    public HashSet<string> Ids()
    {
        var files = overridden == null ? [] : FileTree.Files(overridden);
        var packed = files.Select(static file => Path.ChangeExtension(file.Name, null));
        return [.. all.Select(static source => source.Id), .. packed];
    }

    public Source? Find(string id, string kind) => all.Find(source => source.Id == id && source.Kind == kind);

    /// <summary>Returns a file that belongs to another source, such as a model's image. It is then no asset of its own.</summary>
    /// <param name="path">Relative to the content folder.</param>
    public Source? Claim(string path)
    {
        if (claimed.TryGetValue(path, out var known)) return known;
        if (all.Find(source => source.Path == path && !source.IsGenerated) is not { } file) return null;
        all.Remove(file);
        return claimed[path] = file;
    }

    /// <summary>The generated or hand-written source that other assets refer to by this id.</summary>
    public Source? FindAsset(string id) => all.Find(source => source.Reference == id && AssetKind.Of(source) != null);

    /// <summary>Runs the compilers and returns the sources to pack.</summary>
    public List<Source> Compile(IReadOnlyList<ISourceCompiler> compilers)
    {
        // A source with an error generates nothing, so references to its assets would only repeat that error.
        foreach (var compiler in compilers)
        {
            if (Problems.Count == 0 || !compiler.NeedsEarlierResults) compiler.Compile(this);
        }
        var missing = required.Where(item => FindAsset(item.Id) == null).Select(static item => item.Problem);
        if (Problems.Count == 0) Problems.AddRange(missing);
        foreach (var source in emitted)
        {
            if (Problems.Count > 0 || !Try(source, static source => _ = source.Bytes)) all.Remove(source);
        }
        var consumed = compilers.SelectMany(static compiler => compiler.Kinds).Append(Palette.Kind).ToHashSet();
        return all.FindAll(source => !consumed.Contains(source.Kind));
    }

    /// <summary>Compiles each source of a kind. An error is recorded and ends the work on that source only.</summary>
    public void ForEach(string kind, Action<Source> compile)
    {
        foreach (var source in OfKind(kind)) Try(source, compile);
    }

    /// <summary>Like <see cref="ForEach"/>, for a kind of which a world has at most one file.</summary>
    public void ForSingle(string kind, Action<Source> compile) => ForEach(kind, source =>
    {
        if (source != OfKind(kind)[0]) throw new SourceException($"A world has only one {kind} file.");
        compile(source);
    });

    /// <summary>Reports an error at the statement unless an asset with this id exists once all compilers have run.</summary>
    public void Require(string id, Statement at, string error) => required.Add((id, at.Error(error).ToProblem(at.Source)));

    /// <summary>
    /// Adds a source that is expensive to generate. <paramref name="generate"/> runs on a worker thread, and only when an input,
    /// the palette or the packer has changed; it must not read any other source.
    /// </summary>
    /// <param name="path">Such as "actor/mesh/person_robe0.mesh".</param>
    /// <param name="inputs">Errors without a position of their own are reported at the first.</param>
    /// <param name="survivesRebuild">Only a changed input counts. For slow work whose format doesn't depend on our code.</param>
    public void Bake(string path, IReadOnlyList<Source> inputs, Func<byte[]> generate, bool survivesRebuild = false)
    {
        if (paletteFile != null && !survivesRebuild) inputs = [.. inputs, paletteFile];
        all.Add(Source.Baked(path, inputs, generate, survivesRebuild));
    }

    /// <summary>
    /// Adds a source that is cheap to generate. <paramref name="generate"/> runs on every pack, after all compilers, and may
    /// read any source.
    /// </summary>
    public void Emit(string path, Source origin, Func<byte[]> generate)
    {
        emitted.Add(Source.Emitted(path, origin, generate));
        all.Add(emitted[^1]);
    }

    /// <summary>Replaces a file's content. Errors are still reported at the file's own lines, so those must not move.</summary>
    public void Rewrite(Source source, byte[] content) =>
        all[all.IndexOf(source)] = source.Part(source.Name, source.Kind, content);

    /// <inheritdoc cref="Emit"/>
    public void EmitText(string path, Source origin, Func<string> generate) =>
        Emit(path, origin, () => Encoding.UTF8.GetBytes(generate()));

    /// <summary>Adds a template, material or other JSON source.</summary>
    public void EmitJson(string path, Source origin, JsonNode json) => EmitText(path, origin, () => json.ToJsonString());

    /// <summary>Adds "NAME.json" to the server's world file.</summary>
    public void EmitForServer(string name, Source origin, JsonNode json) =>
        EmitJson($"{WorldFileWriter.Folder}{name}.file.json", origin, json);

    /// <summary>Adds the record "id.ClassName.json".</summary>
    public void EmitRecord<T>(string id, Source origin, Func<T> create) where T : Asset =>
        Emit($"{id}.{typeof(T).Name}.json", origin, () => AssetJson.BytesOf(create()));

    /// <summary>Returns false if the work threw; the error is recorded.</summary>
    public bool Try(Source source, Action<Source> work)
    {
        try
        {
            work(source);
            return true;
        }
        catch (Exception e)
        {
            Problems.Add(Problem.Describe(source, e));
            return false;
        }
    }
}
