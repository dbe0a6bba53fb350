using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vorn.Server;

/// <summary>Reads the JSON that the packer generates for the server.</summary>
static class WorldJson
{
    static readonly JsonSerializerOptions options =
        new(JsonSerializerOptions.Web) { Converters = { new JsonStringEnumConverter() } };

    /// <exception cref="JsonException">The data is damaged.</exception>
    public static T Read<T>(byte[] json) => JsonSerializer.Deserialize<T>(json, options) ?? throw new JsonException();
}
