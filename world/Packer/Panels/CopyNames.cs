using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vorn.Packing;

/// <summary>The rows or columns of a repeated element. Written as a list of names, or as a count if they have none.</summary>
[JsonConverter(typeof(Converter))]
sealed record CopyNames(int Count, string[]? Names)
{
    sealed class Converter : JsonConverter<CopyNames>
    {
        public override CopyNames Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            if (reader.TokenType == JsonTokenType.Number) return new CopyNames(reader.GetInt32(), null);
            var names = JsonSerializer.Deserialize<string[]>(ref reader, options)!;
            return new CopyNames(names.Length, names);
        }

        public override void Write(Utf8JsonWriter writer, CopyNames value, JsonSerializerOptions options) =>
            throw new NotSupportedException();
    }
}
