/*
 * Forms the JSON reply of the web back end: a factory sets the state with its data or error code,
 * callers may add URLs through a with expression, and optional members left null are omitted.
 */
using System.Text.Json.Serialization;

namespace Vorn.Server;

sealed record ApiResponse(string State)
{
    /// <summary>
    /// Declared as object, so the serializer goes by the runtime type: a string becomes a JSON
    /// string.
    /// </summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public object? Data { get; private init; }

    /// <summary>The content server's base URL.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? Url { get; init; }

    /// <summary>The URL of the list of optional files.</summary>
    [JsonPropertyName("opurl")]
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? OptionalListUrl { get; init; }

    /// <summary>A machine-readable error code.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? Info { get; private init; }

    public static ApiResponse Success(object? data = null) => new("success") { Data = data };

    public static ApiResponse Failed(string info) => new("failed") { Info = info };
}
