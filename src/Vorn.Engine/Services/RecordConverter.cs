using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Vorn.Engine;

/// <summary>Deserializes plain objects leniently: an invalid member is skipped instead of failing the whole object.</summary>
/// <param name="strict">Supplies the type metadata, and is used for writing.</param>
sealed class RecordConverters(JsonSerializerOptions strict) : JsonConverterFactory
{
    public override bool CanConvert(Type type) =>
        strict.GetTypeInfo(type) is { Kind: JsonTypeInfoKind.Object, CreateObject: not null };

    public override JsonConverter CreateConverter(Type type, JsonSerializerOptions options) =>
        (JsonConverter)Activator.CreateInstance(typeof(RecordConverter<>).MakeGenericType(type), strict.GetTypeInfo(type))!;
}

sealed class RecordConverter<T>(JsonTypeInfo type) : JsonConverter<T>
{
    readonly RecordMember[] members = [.. type.Properties.Where(static member => member.Set != null).Select(RecordMember.Create)];

    public override T? Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
    {
        if (reader.TokenType != JsonTokenType.StartObject) throw new JsonException();
        var record = type.CreateObject!();
        var next = 0;
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            var member = Find(ref reader, ref next);
            if (member == null) NoteUnknown(ref reader);
            reader.Read();
            if (member == null || reader.TokenType == JsonTokenType.Null) reader.Skip();
            else ReadMember(member, ref reader, record, options);
        }
        return (T)record;
    }

    public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options) =>
        JsonSerializer.Serialize(writer, value, (JsonTypeInfo<T>)type);

    static void NoteUnknown(ref Utf8JsonReader reader)
    {
        if (Records.Checking) Records.AddProblem(reader.TokenStartIndex, $"unknown member '{reader.GetString()}'");
    }

    static void ReadMember(RecordMember member, ref Utf8JsonReader reader, object record, JsonSerializerOptions options)
    {
        var start = reader;
        try
        {
            member.Read(ref reader, record, options);
        }
        // A value of the wrong JSON type, a number out of range, or a member type that cannot be deserialized.
        catch (Exception e) when (e is JsonException or InvalidOperationException or FormatException or NotSupportedException)
        {
            Records.AddProblem(reader.TokenStartIndex, $"'{member.Name}' has an invalid value");
            reader = start;
            reader.Skip();
        }
    }

    /// <summary>Resumes the search after the previous match, since JSON usually lists members in class order.</summary>
    RecordMember? Find(ref Utf8JsonReader reader, ref int next)
    {
        for (var i = 0; i < members.Length; i++)
        {
            var member = members[next];
            next = next + 1 < members.Length ? next + 1 : 0;
            if (reader.ValueTextEquals(member.Utf8Name)) return member;
        }
        return null;
    }
}

abstract class RecordMember(JsonPropertyInfo info)
{
    public string Name => info.Name;

    public byte[] Utf8Name { get; } = Encoding.UTF8.GetBytes(info.Name);

    protected Action<object, object?> Set { get; } = info.Set!;

    public static RecordMember Create(JsonPropertyInfo info) =>
        (RecordMember)Activator.CreateInstance(typeof(RecordMember<>).MakeGenericType(info.PropertyType), info)!;

    public abstract void Read(ref Utf8JsonReader reader, object record, JsonSerializerOptions options);
}

sealed class RecordMember<T>(JsonPropertyInfo info) : RecordMember(info)
{
    // Resolved lazily, because a class may have members of its own type.
    JsonConverter<T>? converter;

    public override void Read(ref Utf8JsonReader reader, object record, JsonSerializerOptions options)
    {
        converter ??= (JsonConverter<T>)options.GetConverter(typeof(T));
        Set(record, converter.Read(ref reader, typeof(T), options));
    }
}

/// <summary>Reads a colour from an array of three or four numbers, or from an HTML colour string.</summary>
sealed class ColorConverter : JsonConverter<Color>
{
    readonly NumbersConverter<Color> numbers = new(minCount: 3, Color.White);

    public override Color Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
    {
        if (reader.TokenType != JsonTokenType.String) return numbers.Read(ref reader, typeToConvert, options);
        return HtmlColor.TryParse(reader.GetString(), out var color) ? color : throw new JsonException();
    }

    public override void Write(Utf8JsonWriter writer, Color value, JsonSerializerOptions options) =>
        numbers.Write(writer, value, options);
}

/// <summary>Converts structs of floats, such as vectors, to and from JSON arrays.</summary>
/// <param name="minCount">Minimum array length; 0 requires all. <paramref name="defaults"/> supplies omitted values.</param>
sealed class NumbersConverter<T>(int minCount = 0, T defaults = default) : JsonConverter<T> where T : unmanaged
{
    public override T Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
    {
        if (reader.TokenType != JsonTokenType.StartArray) throw new JsonException();
        var value = defaults;
        var numbers = MemoryMarshal.Cast<T, float>(new Span<T>(ref value));
        var count = 0;
        while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
        {
            if (count == numbers.Length) throw new JsonException();
            numbers[count++] = reader.GetSingle();
        }
        if (count < (minCount > 0 ? minCount : numbers.Length)) throw new JsonException();
        return value;
    }

    public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options)
    {
        writer.WriteStartArray();
        foreach (var number in MemoryMarshal.Cast<T, float>(new Span<T>(ref value))) writer.WriteNumberValue(number);
        writer.WriteEndArray();
    }
}
