using System.Text.Json;
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Resource;

namespace Vorn.Packing;

/// <summary>
/// Validates sources by loading them in a headless engine, as the game will load the packed assets, and resolves references
/// between them.
/// </summary>
sealed class PackContext : IAssetReferences, IDisposable
{
    readonly App app = new(new AppSetup());
    readonly Dictionary<string, Output> bundles;
    readonly Dictionary<Source, EngineObject?> shaders = [];

    public PackContext(IEnumerable<Output> outputs)
    {
        bundles = outputs.Where(static output => output.Assets.Count > 0)
            .ToDictionary(static output => Path.ChangeExtension(output.Path, null));
        GameAssets.AddTo(app.Bundles.Types);
    }

    public IImageCodec Codec { get; } = new SkiaImageCodec();

    public List<Problem> Problems { get; } = [];

    public void Dispose() => app.Dispose();

    /// <summary>Runs the work. If it throws, records a problem for the source and returns null.</summary>
    public T? Try<T>(Source source, Func<T?> work) where T : class
    {
        try
        {
            return work();
        }
        catch (Exception e)
        {
            Problems.Add(Problem.Describe(source, e));
            return null;
        }
    }

    /// <summary>Records every problem that prevents the engine from loading the data as an asset of this type.</summary>
    public void Check(Source source, string type, byte[] data) => Try(source, () => Read(source, type, data));

    /// <summary>Reads each top-level member separately, so that one error doesn't hide the others.</summary>
    public void ReadJson(Source source, Action<string, JsonElement> read) => ReadJson(source, (input, root) =>
    {
        foreach (var member in root.EnumerateObject()) input.Try(member.Value, () => read(member.Name, member.Value));
    });

    /// <summary>Parses a JSON source and records the problems found while reading its values.</summary>
    public void ReadJson(Source source, Action<AssetInput, JsonElement> read)
    {
        var input = new AssetInput(app, source.Name, this, JsonSource.ToStrictJson(source));
        using var json = input.ReadJson();
        read(input, json.RootElement);
        RecordProblems(source, input);
    }

    /// <summary>Checks that the asset exists. Loads only shaders, which materials are validated against; else null.</summary>
    public EngineObject? Find(string reference, Type type)
    {
        var parts = reference.Split('#', 2);
        // Materials may reference built-in shaders.
        if (type == typeof(Shader) && app.RenderPipeline.Shaders.Find(reference) is { } builtIn) return builtIn;
        if (!bundles.TryGetValue(parts[0], out var bundle)) throw new SourceException($"There is no '{parts[0]}'.");
        var asset = parts.Length == 1 ? bundle.Assets[0] : bundle.Assets.FirstOrDefault(asset => asset.Name == parts[1]);
        if (asset == null) throw new SourceException($"'{parts[0]}' has no '{parts[1]}'.");
        var fits = type.IsAssignableFrom(app.Bundles.Types.Find(asset.Type));
        if (!fits) throw new SourceException($"'{reference}' is a {asset.Type}, not a {type.Name}.");
        if (type != typeof(Shader)) return null;
        if (!shaders.TryGetValue(asset.Source, out var shader))
        {
            shader = shaders[asset.Source] = Try(asset.Source, () => Read(asset.Source, asset.Type, asset.Source.Bytes));
        }
        return shader ?? throw new SourceException($"'{reference}' has errors of its own.");
    }

    EngineObject? Read(Source source, string type, byte[] data)
    {
        var input = new AssetInput(app, source.Name, this, data) { Strict = true };
        var loaded = app.Bundles.Types.Read(type, input);
        RecordProblems(source, input);
        if (loaded is Shader { Problem: { } problem }) throw new SourceException(problem);
        return loaded;
    }

    void RecordProblems(Source source, AssetInput input) =>
        Problems.AddRange(input.Problems.Select(problem => source.ProblemAt(problem.Line, problem.Column, problem.Text)));
}
