using System.Runtime.InteropServices;
using System.Text.Json;

namespace Vorn.Engine;

/// <summary>What the reader of an asset type gets: the asset's data, and the way to the assets that it names.</summary>
public sealed class AssetInput
{
    readonly IAssetReferences references;
    readonly BundleData data;
    readonly long start;
    byte[] json = [];

    internal AssetInput(App app, string fullName, IAssetReferences references, BundleData data, long start, int length)
    {
        App = app;
        Name = Path.GetFileName(fullName).Split('.')[0];
        this.references = references;
        this.data = data;
        this.start = start;
        Length = length;
    }

    /// <summary>An asset that is in no bundle yet.</summary>
    public AssetInput(App app, string name, IAssetReferences references, ReadOnlyMemory<byte> data)
        : this(app, name, references, new BundleData(data, 0), 0, data.Length) { }

    public App App { get; }

    /// <summary>Without folder and extension, which some bundles keep in the names of their assets.</summary>
    public string Name { get; }

    public int Length { get; }

    /// <summary>True while sources are checked: what a running program passes over is then a problem too.</summary>
    public bool Strict { get; init; }

    /// <summary>What is wrong with the data, though the rest of it could be used.</summary>
    public List<AssetProblem> Problems { get; } = [];

    public byte[] Read() => Read(0, Length);

    public byte[] Read(int offset, int count)
    {
        if (offset < 0 || count < 0 || offset > Length - count) throw new EndOfStreamException("its data ends too soon");
        var bytes = new byte[count];
        data.Read(start + offset, bytes);
        return bytes;
    }

    /// <summary>Reads and decodes on another thread, also when the bundle is closed in the meantime.</summary>
    public Task<T> ReadLater<T>(int offset, int count, Func<byte[], T> decode)
    {
        data.Hold();
        return Task.Run(() =>
        {
            try
            {
                return decode(Read(offset, count));
            }
            finally
            {
                data.Release();
            }
        });
    }

    /// <inheritdoc cref="IAssetReferences.Find"/>
    public EngineObject? Find(string reference, Type type) => references.Find(reference, type);

    /// <summary>The data as JSON, whose values <see cref="Try"/> can then tell apart.</summary>
    public JsonDocument ReadJson()
    {
        json = Read();
        return JsonDocument.Parse(json, new JsonDocumentOptions { MaxDepth = AssetJson.Depth });
    }

    /// <summary>Reads one value of the JSON text. If that fails, it's a problem of this value alone.</summary>
    public void Try(JsonElement value, Action read)
    {
        try
        {
            read();
        }
        catch (Exception e)
        {
            json.AsSpan().Overlaps(JsonMarshal.GetRawUtf8Value(value), out var place);
            Problems.Add(AssetProblem.At(json, place, e));
        }
    }
}

/// <summary>What is wrong in a text; lines and columns count from 1.</summary>
public readonly record struct AssetProblem(int Line, int Column, string Text)
{
    internal static AssetProblem At(ReadOnlySpan<byte> text, int place, Exception e)
    {
        var before = text[..place];
        // The place that the message ends with is counted from elsewhere.
        var message = e is JsonException ? e.Message.Split(" Path: ")[0].Split(" LineNumber: ")[0] : e.Message;
        return new AssetProblem(before.Count((byte)'\n') + 1, place - before.LastIndexOf((byte)'\n'), message);
    }
}
