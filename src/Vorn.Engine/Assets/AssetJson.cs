/*
 * Converts between JSON and typed values through System.Text.Json, with two sets of options that
 * differ only in how they treat unknown members. The input's Strict flag selects the set: strict
 * reading throws at a member the type lacks, tolerant reading skips it. Both share the converters
 * below, which throw a JsonException that says what belongs in the place of a malformed value.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vorn.Engine;

/// <summary>
/// How assets write their values in JSON: vectors and rectangles as lists of numbers, colours as "#rrggbb" or "#rrggbbaa",
/// choices by their names.
/// </summary>
static class AssetJson
{
    // Skeletons are deep trees.
    public const int Depth = 256;

    /// <summary>
    /// Kept for reuse, since the serializer caches what it learns about each type in the options
    /// object.
    /// </summary>
    static readonly JsonSerializerOptions Tolerant = Options(JsonUnmappedMemberHandling.Skip);
    static readonly JsonSerializerOptions Strict = Options(JsonUnmappedMemberHandling.Disallow);

    public static T Read<T>(AssetInput input) =>
        JsonSerializer.Deserialize<T>(input.Read(), OptionsFor(input)) ?? throw new InvalidDataException("it is null");

    /// <summary>
    /// A JSON null gives null for a reference type, unlike the overload above, which throws.
    /// </summary>
    public static object? Read(JsonElement value, Type type, AssetInput input) => value.Deserialize(type, OptionsFor(input));

    /// <summary>
    /// Without an input there is no Strict flag, so unknown members are skipped.
    /// </summary>
    public static T Read<T>(JsonElement value) => value.Deserialize<T>(Tolerant)!;

    static JsonSerializerOptions OptionsFor(AssetInput input) => input.Strict ? Strict : Tolerant;

    static JsonSerializerOptions Options(JsonUnmappedMemberHandling unknown) => new()
    {
        IncludeFields = true,
        MaxDepth = Depth,
        UnmappedMemberHandling = unknown,
        Converters =
        {
            new FloatsConverter<Vector2>(),
            new FloatsConverter<Vector3>(),
            new FloatsConverter<Vector4>(),
            new FloatsConverter<Quaternion>(),
            new FloatsConverter<Rect>(),
            new ColorConverter(),
            new JsonStringEnumConverter(),
        },
    };

    /// <summary>For values that consist of nothing but floats.</summary>
    sealed class FloatsConverter<T> : JsonConverter<T> where T : unmanaged
    {
        public override T Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            var value = default(T);
            // The span covers the value itself, so filling it fills the value. Its length follows
            // from the size: 3 for a Vector3, 4 for a Quaternion.
            var parts = Parts(ref value);
            var right = reader.TokenType == JsonTokenType.StartArray;
            for (var i = 0; right && i < parts.Length; i++)
            {
                right = reader.Read() && reader.TokenType == JsonTokenType.Number;
                if (right) parts[i] = reader.GetSingle();
            }
            // Too few numbers end the loop early with right unset; too many leave a number where
            // the list should end. On success the reader must stand on the closing bracket, as the
            // serializer expects of a converter.
            if (!right || !reader.Read() || reader.TokenType != JsonTokenType.EndArray)
            {
                throw new JsonException($"Here belongs a list of {parts.Length} numbers.");
            }
            return value;
        }

        public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options)
        {
            writer.WriteStartArray();
            foreach (var part in Parts(ref value)) writer.WriteNumberValue(part);
            writer.WriteEndArray();
        }

        /// <summary>
        /// Reinterprets the memory, so T must hold only floats, and their order in JSON is their
        /// order in memory.
        /// </summary>
        static Span<float> Parts(ref T value) => MemoryMarshal.Cast<T, float>(MemoryMarshal.CreateSpan(ref value, 1));
    }

    sealed class ColorConverter : JsonConverter<Color>
    {
        public override Color Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            var text = reader.TokenType == JsonTokenType.String ? reader.GetString()! : "";
            // Alpha starts opaque and is overwritten only if given: "#2f4858" gives 47, 72, 88,
            // 255, while "#2f485880" ends in 128.
            Span<byte> parts = [0, 0, 0, 255];
            // These lengths leave 6 or 8 digits, which fit the four bytes; a character that is not
            // a hex digit makes the conversion fail.
            if (text.Length is not (7 or 9) || text[0] != '#' ||
                Convert.FromHexString(text.AsSpan(1), parts, out _, out _) != System.Buffers.OperationStatus.Done)
            {
                throw new JsonException("""Here belongs a colour such as "#2f4858", or "#2f485880" if it shows through.""");
            }
            return new Color32(parts[0], parts[1], parts[2], parts[3]);
        }

        public override void Write(Utf8JsonWriter writer, Color value, JsonSerializerOptions options)
        {
            // Alpha is written even when opaque, as in "#2f4858ff", which Read accepts too.
            Color32 c = value;
            writer.WriteStringValue($"#{c.R:x2}{c.G:x2}{c.B:x2}{c.A:x2}");
        }
    }
}
