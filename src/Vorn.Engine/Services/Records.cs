using System.Numerics;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Vorn.Engine;

/// <summary>An error in a JSON document. Lines and columns are 1-based.</summary>
public readonly record struct RecordProblem(int Line, int Column, string Text)
{
    public override string ToString() => $"({Line},{Column}): {Text}";
}

/// <summary>
/// Lenient JSON deserialization into public fields and properties, matched by exact name. A member that is missing, null or
/// of the wrong type keeps its default; unknown members are ignored. Vectors are number arrays, colours are arrays or strings
/// such as "#2f4858", and enums are numbers or names. Thread-safe.
/// </summary>
public static class Records
{
    static readonly JsonSerializerOptions Strict = new()
    {
        IncludeFields = true,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver(),
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        Converters =
        {
            new NumbersConverter<Vector2>(),
            new NumbersConverter<Vector3>(),
            new NumbersConverter<Vector4>(),
            new NumbersConverter<Quaternion>(),
            new NumbersConverter<Matrix4x4>(),
            new NumbersConverter<Rect>(),
            new ColorConverter(),
        },
    };

    // Enum names are accepted only when reading: consumers of our JSON expect numbers.
    static readonly JsonSerializerOptions Tolerant =
        new(Strict) { Converters = { new JsonStringEnumConverter(), new RecordConverters(Strict) } };

    [ThreadStatic] static List<(long Offset, string Text)>? faults;

    /// <summary>Returns null if the text is not valid JSON or is not a <typeparamref name="T"/>.</summary>
    /// <param name="problems">Receives syntax errors and the unknown or invalid members that were skipped.</param>
    public static T? Read<T>(ReadOnlySpan<byte> utf8, List<RecordProblem>? problems = null) where T : class =>
        (T?)Read(typeof(T), utf8, problems);

    /// <inheritdoc cref="Read{T}(ReadOnlySpan{byte}, List{RecordProblem})"/>
    public static T? Read<T>(string json) where T : class => Read<T>(Encoding.UTF8.GetBytes(json));

    /// <inheritdoc cref="Read{T}(ReadOnlySpan{byte}, List{RecordProblem})"/>
    public static object? Read(Type type, ReadOnlySpan<byte> utf8, List<RecordProblem>? problems = null)
    {
        utf8 = Utf8Text.SkipBom(utf8);
        faults = problems == null ? null : [];
        object? record = null;
        try
        {
            record = JsonSerializer.Deserialize(utf8, type, Tolerant);
        }
        catch (JsonException e)
        {
            problems?.Add(Describe(e, utf8));
        }
        foreach (var (offset, text) in faults ?? []) problems!.Add(At(utf8, offset, text));
        faults = null;
        return record;
    }

    public static string Write<T>(T record) => JsonSerializer.Serialize(record, Strict);

    /// <summary>Builds the converters for these types and the types of their members, ahead of the first read.</summary>
    internal static void WarmUp(IEnumerable<Type> types)
    {
        var (pending, visited) = (new Queue<Type>(types), new HashSet<Type>());
        while (pending.TryDequeue(out var type))
        {
            if (!visited.Add(type)) continue;
            _ = Tolerant.GetTypeInfo(type);
            var info = Strict.GetTypeInfo(type);
            if (info.ElementType != null) pending.Enqueue(info.ElementType);
            foreach (var member in info.Properties)
            {
                if (member.Set != null) pending.Enqueue(member.PropertyType);
            }
        }
    }

    /// <summary>Whether the read in progress on this thread is collecting problems.</summary>
    internal static bool Checking => faults != null;

    internal static void AddProblem(long offset, string text) => faults?.Add((offset, text));

    internal static RecordProblem At(ReadOnlySpan<byte> utf8, long offset, string text)
    {
        var before = utf8[..(int)offset];
        var line = before[(before.LastIndexOf((byte)'\n') + 1)..];
        return new RecordProblem(before.Count((byte)'\n') + 1, Encoding.UTF8.GetCharCount(line) + 1, text);
    }

    static RecordProblem Describe(JsonException e, ReadOnlySpan<byte> utf8)
    {
        var offset = 0;
        for (var line = e.LineNumber ?? 0; line > 0; line--) offset += utf8[offset..].IndexOf((byte)'\n') + 1;
        offset = Math.Min(utf8.Length, offset + (int)(e.BytePositionInLine ?? 0));
        // Strip the position from the message: it repeats ours, but 0-based and in bytes.
        return At(utf8, offset, e.Message.Split(" Path: ")[0].Split(" LineNumber: ")[0]);
    }
}
