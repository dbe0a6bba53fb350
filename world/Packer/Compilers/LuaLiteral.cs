using System.Text.Json.Nodes;

namespace Vorn.Packing;

/// <summary>Writes generated data for the scripts.</summary>
static class LuaLiteral
{
    /// <summary>Member names must be Lua identifiers, and strings plain ASCII.</summary>
    public static string Of(JsonNode? node) => node switch
    {
        JsonObject fields => $"{{ {string.Join(", ", fields.Select(static field => $"{field.Key} = {Of(field.Value)}"))} }}",
        JsonArray items => $"{{ {string.Join(", ", items.Select(Of))} }}",
        _ => node?.ToJsonString() ?? "nil",
    };
}
