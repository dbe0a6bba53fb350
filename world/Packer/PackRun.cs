using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using SkiaSharp;
using Svg.Skia;
using Vorn.Engine;
using Vorn.Protocol;
using Vorn.Resource;

namespace Vorn.Packing;

/// <summary>The outcome of a run. If there are problems, the output folder was left untouched.</summary>
sealed record PackResult(int Packed, int Unchanged, int Removed, IReadOnlyList<Problem> Problems);

/// <summary>An incremental build: repacks outputs whose sources changed and deletes those whose sources are gone.</summary>
sealed class PackRun
{
    readonly string folder, recordFile;
    readonly ContentTree tree;

    PackRun(string sources, string output, string? overridden)
    {
        folder = Path.TrimEndingDirectorySeparator(Path.GetFullPath(output));
        // Stored next to the output folder, which must contain only shipped files.
        recordFile = folder + ".packed";
        tree = new ContentTree(sources, overridden);
    }

    /// <inheritdoc cref="SourceSet(IEnumerable{Source}, string?)" path="/param"/>
    public static PackResult Run(string sources, string output, string? overridden = null) =>
        new PackRun(sources, output, overridden).Run();

    PackResult Run()
    {
        // Sources that did not compile have generated nothing, which would show as a flood of missing references.
        if (tree.HasCompileErrors) return new PackResult(0, 0, 0, tree.Problems);
        var before = ReadRecord();
        var now = StampAll();
        var changed = tree.Outputs.FindAll(output =>
            before.GetValueOrDefault(output.Path) != now[output.Path] || !File.Exists(PathOf(output.Path)));
        var removed = before.Keys.Except(now.Keys).ToList();
        var (made, problems) = Make(changed);
        if (problems.Count > 0) return new PackResult(0, 0, 0, problems);
        if (changed.Count + removed.Count > 0)
        {
            // Without hashes at first, so that the next run rebuilds or deletes everything if this one is interrupted.
            WriteRecord(before.Keys.Union(now.Keys).ToDictionary(static path => path, static _ => ""));
            foreach (var (output, content) in changed.Zip(made)) FileTree.ReplaceFile(PathOf(output.Path), content);
            removed.ForEach(Delete);
            WriteRecord(now);
        }
        return new PackResult(changed.Count, tree.Outputs.Count - changed.Count, removed.Count, []);
    }

    (List<byte[]> Made, List<Problem> Problems) Make(List<Output> outputs)
    {
        if (outputs.Count == 0) return ([], tree.Problems);
        GenerateInParallel(outputs.SelectMany(static output => output.Sources).Where(static source => source.IsGenerated));
        using var context = new PackContext(tree.Outputs);
        var made = outputs.ConvertAll(output => context.Try(output.Sources[0], () => output.Build(context)) ?? []);
        // A broken shader may have been reported once per material.
        var problems = tree.Problems.Concat(context.Problems).Distinct();
        return (made, [.. problems.OrderBy(static problem => problem.Path, StringComparer.Ordinal)
            .ThenBy(static problem => problem.Line).ThenBy(static problem => problem.Column)]);
    }

    static void GenerateInParallel(IEnumerable<Source> sources)
    {
        // Failures are not thrown here: the source throws again when it is packed, where that is reported.
        var tasks = sources.Select(static source => Task.Run(() => source.Bytes));
        ((Task)Task.WhenAll(tasks)).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing).GetAwaiter().GetResult();
    }

    Dictionary<string, string> ReadRecord() =>
        File.Exists(recordFile) ? JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllBytes(recordFile))! : [];

    void WriteRecord(Dictionary<string, string> record) =>
        FileTree.ReplaceFile(recordFile, JsonSerializer.SerializeToUtf8Bytes(record));

    /// <summary>Hashes each output's inputs: its sources, the packer's binaries, and the assets it may reference.</summary>
    Dictionary<string, string> StampAll()
    {
        Type[] parts = [typeof(PackRun), typeof(App), typeof(GameAssets), typeof(Message), typeof(SKBitmap), typeof(SKSvg)];
        var packer = string.Concat(parts.Select(static part => part.Module.ModuleVersionId));
        var assets = tree.Outputs.SelectMany(static output => output.Assets.Select(asset => Describe(output, asset)));
        var names = string.Concat(assets);
        return tree.Outputs.ToDictionary(
            static output => output.Path,
            output => Stamp(output, output.HasReferences ? packer + names : output.Sources[0].SurvivesRebuild ? "" : packer));
    }

    // Materials are validated against their shader's source; other references only against names and types.
    static string Describe(Output output, PlannedAsset asset) =>
        $"{output.Path} {asset.Name} {asset.Type} {(asset.Type == "shader" ? Convert.ToHexString(asset.Source.Hash) : "")}\n";

    static string Stamp(Output output, string start)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(Encoding.UTF8.GetBytes(start));
        foreach (var source in output.Sources.Concat(output.Dependencies))
        {
            hash.AppendData(Encoding.UTF8.GetBytes(source.Path));
            hash.AppendData(source.Hash);
        }
        return Convert.ToHexString(hash.GetHashAndReset());
    }

    string PathOf(string path) => Path.Combine(folder, path);

    /// <summary>Deletes an output, and what an interrupted run may have written of it.</summary>
    void Delete(string path)
    {
        foreach (var file in new[] { PathOf(path), PathOf(path) + FileTree.PartSuffix })
        {
            if (File.Exists(file)) File.Delete(file);
        }
    }
}
