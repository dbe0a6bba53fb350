using System.Security.Cryptography;
using System.Text;
using System.Text.Unicode;

namespace Vorn.Packing;

/// <summary>
/// A file in the content folder, named "name.kind", such as "lake.material.json", or one that a compiler generates in memory.
/// </summary>
sealed class Source
{
    // The game loads tables and panels by name from one folder each, so their sub-folders only sort the sources.
    static readonly string[] FlatFolders = [Table.Folder, PanelSource.Folder];

    readonly Lazy<byte[]> bytes, hash;

    /// <param name="path">Relative to the content folder, with "/" separators.</param>
    /// <param name="file">The file on disk to read the bytes from.</param>
    public Source(string path, string file) : this(path, path, () => File.ReadAllBytes(file)) { }

    Source(string path, string origin, Func<byte[]> read, IReadOnlyList<Source>? inputs = null)
    {
        Path = path;
        Origin = origin;
        var fileName = path[(path.LastIndexOf('/') + 1)..];
        var dot = fileName.IndexOf('.');
        Name = dot < 0 ? fileName : fileName[..dot];
        Kind = dot < 0 ? "" : fileName[(dot + 1)..];
        var flat = Array.Find(FlatFolders, folder => path.StartsWith(folder, StringComparison.Ordinal));
        Id = (flat ?? path[..^fileName.Length]) + Name;
        bytes = new(read);
        hash = new(() => SHA256.HashData(inputs == null ? Bytes : [.. inputs.SelectMany(static input => input.Hash)]));
    }

    public string Path { get; }

    /// <summary>The file that errors are reported in. For a generated source, the file that it was generated from.</summary>
    public string Origin { get; }

    public bool IsGenerated => Origin != Path;

    /// <summary>The path without the kind suffix, and without the sub-folder of a table or panel.</summary>
    public string Id { get; }

    /// <summary>How other assets refer to this one: its id, or "bundle#path" for a source inside a bundle folder.</summary>
    public string Reference =>
        field ??= Path.Contains(ContentTree.BundleExt + "/") ? Path.Replace(ContentTree.BundleExt + "/", "#") : Id;

    public string Name { get; private init; }

    public string Kind { get; init; }

    /// <summary>True if the output of an earlier build of the packer stays valid.</summary>
    public bool SurvivesRebuild { get; private init; }

    /// <summary>Read or generated on first use; thread-safe.</summary>
    public byte[] Bytes => bytes.Value;

    /// <summary>The bytes of a text file, without its byte order mark.</summary>
    public byte[] TextBytes
    {
        get
        {
            // Other sources may include this one, so the error names the file itself.
            if (!Utf8.IsValid(Bytes))
                throw new SourceException("This is not UTF-8 text. Save the file with the encoding UTF-8.") { Path = Origin };
            return Bytes.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? Bytes[Encoding.UTF8.Preamble.Length..] : Bytes;
        }
    }

    public string Text => Encoding.UTF8.GetString(TextBytes);

    public string[] Lines => Text.ReplaceLineEndings("\n").Split('\n');

    /// <summary>Changes whenever <see cref="Bytes"/> may have changed.</summary>
    public byte[] Hash => hash.Value;

    /// <inheritdoc cref="SourceSet.Bake"/>
    public static Source Baked(string path, IReadOnlyList<Source> inputs, Func<byte[]> generate, bool survivesRebuild) =>
        new(path, inputs[0].Origin, generate, inputs) { SurvivesRebuild = survivesRebuild };

    /// <inheritdoc cref="SourceSet.Emit"/>
    public static Source Emitted(string path, Source origin, Func<byte[]> generate) => new(path, origin.Origin, generate);

    /// <summary>Creates a source for a part of this file, such as one image of an SVG sheet.</summary>
    public Source Part(string name, string kind, byte[] part) => new(Path, Origin, () => part) { Name = name, Kind = kind };

    /// <summary>A position in generated text means nothing to the author, so the generated file is named instead.</summary>
    public Problem ProblemAt(int line, int column, string text) =>
        IsGenerated ? new Problem(Origin, 0, 0, $"{text} (in the generated {Path})") : new Problem(Path, line, column, text);
}
