using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using SkiaSharp;
using Svg.Skia;
using Vorn.Engine;
using Vorn.Protocol;
using Vorn.Resource;

namespace Vorn.Packing;

/// <summary>What a run has done. With problems, the output folder is as it was.</summary>
sealed record PackResult(int Packed, int Unchanged, int Removed, IReadOnlyList<Problem> Problems);

/// <summary>Brings an output folder up to date with its sources: makes what changed, removes what has none left.</summary>
sealed class PackRun
{
    readonly string folder, recordFile;
    readonly ContentTree tree;

    PackRun(string sources, string output)
    {
        folder = Path.TrimEndingDirectorySeparator(Path.GetFullPath(output));
        // Beside the folder: in it lies only what is shipped.
        recordFile = folder + ".packed";
        tree = ContentTree.Read(sources);
    }

    public static PackResult Run(string sources, string output) => new PackRun(sources, output).Run();

    PackResult Run()
    {
        var before = ReadRecord();
        var now = StampAll();
        var changed = tree.Outputs.FindAll(output =>
            before.GetValueOrDefault(output.Path) != now[output.Path] || !File.Exists(PathOf(output.Path)));
        var removed = before.Keys.Except(now.Keys).ToList();
        var (made, problems) = Make(changed);
        if (problems.Count > 0) return new PackResult(0, 0, 0, problems);
        if (changed.Count + removed.Count > 0)
        {
            Directory.CreateDirectory(folder);
            // Without a record the next run makes all anew, should this one be broken off.
            File.Delete(recordFile);
            foreach (var (output, content) in changed.Zip(made)) Write(PathOf(output.Path), content);
            foreach (var path in removed) File.Delete(PathOf(path));
            Write(recordFile, JsonSerializer.SerializeToUtf8Bytes(now));
        }
        return new PackResult(changed.Count, tree.Outputs.Count - changed.Count, removed.Count, []);
    }

    (List<byte[]> Made, List<Problem> Problems) Make(List<Output> outputs)
    {
        if (outputs.Count == 0) return ([], tree.Problems);
        using var context = new PackContext(tree.Outputs);
        var made = outputs.ConvertAll(output => context.Try(output.Sources[0], () => output.Make(context)) ?? []);
        // A shader may have been looked at for several materials.
        var problems = tree.Problems.Concat(context.Problems).Distinct();
        return (made, [.. problems.OrderBy(static problem => problem.Path, StringComparer.Ordinal)
            .ThenBy(static problem => problem.Line).ThenBy(static problem => problem.Column)]);
    }

    Dictionary<string, string> ReadRecord() =>
        File.Exists(recordFile) ? JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllBytes(recordFile))! : [];

    /// <summary>A stamp for each output that changes with its sources, with the packer, and with what it may refer to.</summary>
    Dictionary<string, string> StampAll()
    {
        Type[] parts = [typeof(PackRun), typeof(App), typeof(GameAssets), typeof(Message), typeof(SKBitmap), typeof(SKSvg)];
        var packer = string.Concat(parts.Select(static part => part.Module.ModuleVersionId));
        var assets = tree.Outputs.SelectMany(static output => output.Assets.Select(asset => Describe(output, asset)));
        var names = string.Concat(assets);
        return tree.Outputs.ToDictionary(
            static output => output.Path,
            output => Stamp(output, output.Refers ? packer + names : packer));
    }

    // Materials are checked against the text of their shaders, all else only against names.
    static string Describe(Output output, PlannedAsset asset) =>
        $"{output.Path} {asset.Name} {asset.Type} {(asset.Type == "shader" ? Convert.ToHexString(asset.Source.Hash) : "")}\n";

    static string Stamp(Output output, string start)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(Encoding.UTF8.GetBytes(start));
        foreach (var source in output.Sources.Concat(output.Consulted))
        {
            hash.AppendData(Encoding.UTF8.GetBytes(source.Path));
            hash.AppendData(source.Hash);
        }
        return Convert.ToHexString(hash.GetHashAndReset());
    }

    string PathOf(string path) => Path.Combine(folder, path);

    /// <summary>The file gets its name when it is whole.</summary>
    static void Write(string path, byte[] content)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path + ".part", content);
        File.Move(path + ".part", path, overwrite: true);
    }
}
