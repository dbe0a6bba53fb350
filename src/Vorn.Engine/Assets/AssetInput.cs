using System.Buffers;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Vorn.Engine;

/// <summary>What the reader of an asset type gets: the asset's data, and the way to the assets that it names.</summary>
public sealed class AssetInput
{
    // Skeletons are deep.
    const int DeepestTree = 256;

    const string TooShort = "its data ends too soon";

    readonly IAssetReferences references;
    readonly BundleData data;
    readonly long start;
    readonly List<RecordProblem> wrong = [];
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

    /// <summary>True for sources that are checked: what a running program passes over in records is then a problem too.</summary>
    public bool Strict { get; init; }

    /// <summary>What is wrong with the data, though the rest of it could be used.</summary>
    public List<RecordProblem> Problems { get; } = [];

    public byte[] Read() => Read(0, Length);

    public byte[] Read(int offset, int count)
    {
        if (count < 0 || count > Length) throw new EndOfStreamException(TooShort);
        var bytes = new byte[count];
        Read(offset, bytes);
        return bytes;
    }

    public void Read(int offset, Span<byte> into)
    {
        if (offset < 0 || offset > Length - into.Length) throw new EndOfStreamException(TooShort);
        data.Read(start + offset, into);
    }

    /// <summary>Reads and decodes on another thread, also when the bundle is closed in the meantime.</summary>
    public Task<T> ReadLater<T>(int offset, int count, Func<ReadOnlySpan<byte>, T> decode)
    {
        data.Hold();
        return App.Work(ReadNow);

        T ReadNow()
        {
            // Needed for as long as decoding takes, and assets come by the hundred.
            var buffer = ArrayPool<byte>.Shared.Rent(count);
            try
            {
                Read(offset, buffer.AsSpan(0, count));
                return decode(buffer.AsSpan(0, count));
            }
            finally
            {
                ArrayPool<byte>.Shared.Return(buffer);
                data.Release();
            }
        }
    }

    /// <inheritdoc cref="IAssetReferences.Find"/>
    public EngineObject? Find(string reference, Type type) => references.Find(reference, type);

    /// <summary>The data as a record of its class.</summary>
    public T ReadRecord<T>() where T : class =>
        Records.Read<T>(Read(), Strict ? Problems : null) ?? throw new InvalidDataException($"it is no {typeof(T).Name}");

    /// <summary>The data as JSON, whose values are then read one by one with <see cref="Try"/> and <see cref="Get"/>.</summary>
    public JsonDocument ReadJson()
    {
        json = Read();
        return JsonDocument.Parse(json, new JsonDocumentOptions { MaxDepth = DeepestTree });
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
            Problems.Add(Records.At(json, place, e.Message));
        }
    }

    /// <summary>Throws when the value is of another type.</summary>
    public object? Get(JsonElement value, Type type)
    {
        wrong.Clear();
        var read = Records.Read(type, JsonMarshal.GetRawUtf8Value(value), wrong);
        return wrong.Count == 0 ? read : throw new InvalidDataException(wrong[0].Text);
    }

    /// <inheritdoc cref="Get"/>
    public T Get<T>(JsonElement value) => (T)Get(value, typeof(T))!;
}
