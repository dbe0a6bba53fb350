using System.Buffers;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Vorn.Engine;

/// <summary>The input of an asset reader: the asset's data, and a way to resolve references to other assets.</summary>
public sealed class AssetInput
{
    // Skeletons nest deeply.
    const int MaxJsonDepth = 256;

    const string TooShort = "its data ends too soon";

    readonly IAssetReferences references;
    readonly BundleData data;
    readonly long start;
    readonly List<RecordProblem> valueProblems = [];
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

    /// <summary>For an asset that is not packed into a bundle yet.</summary>
    public AssetInput(App app, string name, IAssetReferences references, ReadOnlyMemory<byte> data)
        : this(app, name, references, new BundleData(data, 0), 0, data.Length) { }

    public App App { get; }

    /// <summary>The asset's name without the folder and extension that some bundles include.</summary>
    public string Name { get; }

    public int Length { get; }

    /// <summary>For validating source files: also reports record problems that are ignored at run time.</summary>
    public bool Strict { get; init; }

    /// <summary>Non-fatal errors found in the data.</summary>
    public List<RecordProblem> Problems { get; } = [];

    public byte[] Read() => Read(0, Length);

    public byte[] Read(int offset, int count)
    {
        if (count < 0 || count > Length) throw new EndOfStreamException(TooShort);
        var bytes = new byte[count];
        Read(offset, bytes);
        return bytes;
    }

    public void Read(int offset, Span<byte> destination)
    {
        if (offset < 0 || offset > Length - destination.Length) throw new EndOfStreamException(TooShort);
        data.Read(start + offset, destination);
    }

    /// <summary>Reads and decodes on a worker thread. The bundle may be unloaded in the meantime.</summary>
    public Task<T> ReadInBackground<T>(int offset, int count, Func<ReadOnlySpan<byte>, T> decode)
    {
        data.AddRef();
        return App.RunInBackground(ReadNow);

        T ReadNow()
        {
            // Pooled: the buffer is needed only while decoding, and hundreds of assets load at a time.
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

    /// <summary>Deserializes the data as a record of type <typeparamref name="T"/>.</summary>
    public T ReadRecord<T>() where T : class =>
        Records.Read<T>(Read(), Strict ? Problems : null)
        ?? throw new InvalidDataException($"it is not a valid {typeof(T).Name}");

    /// <summary>Parses the data as JSON. Read its values with <see cref="Try"/> and <see cref="Get"/>.</summary>
    public JsonDocument ReadJson()
    {
        json = Read();
        return JsonDocument.Parse(json, new JsonDocumentOptions { MaxDepth = MaxJsonDepth });
    }

    /// <summary>Runs <paramref name="read"/>; an exception is added to <see cref="Problems"/> at the value's position.</summary>
    public void Try(JsonElement value, Action read)
    {
        try
        {
            read();
        }
        catch (Exception e)
        {
            json.AsSpan().Overlaps(JsonMarshal.GetRawUtf8Value(value), out var offset);
            Problems.Add(Records.At(json, offset, e.Message));
        }
    }

    /// <summary>Deserializes a JSON value; throws if the value doesn't match the type.</summary>
    public object? Get(JsonElement value, Type type)
    {
        valueProblems.Clear();
        var read = Records.Read(type, JsonMarshal.GetRawUtf8Value(value), valueProblems);
        return valueProblems.Count == 0 ? read : throw new InvalidDataException(valueProblems[0].Text);
    }

    /// <inheritdoc cref="Get"/>
    public T Get<T>(JsonElement value) => (T)Get(value, typeof(T))!;
}
