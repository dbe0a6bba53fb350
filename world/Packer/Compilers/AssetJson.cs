using System.Text;
using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Builds the pieces of JSON that several compilers put into their templates and records.</summary>
static class AssetJson
{
    /// <summary>Writes vectors, colours, curves and records as the engine reads them.</summary>
    public static JsonNode Of<T>(T value) => JsonNode.Parse(Records.Write(value))!;

    public static byte[] BytesOf<T>(T record) => Encoding.UTF8.GetBytes(Records.Write(record));

    public static JsonObject MeshRenderer(string mesh, IEnumerable<string> materials, int sortingOrder = 0) =>
        new() { ["mesh"] = mesh, ["sharedMaterials"] = Of(materials), ["sortingOrder"] = sortingOrder };

    /// <param name="clipOf">Returns the asset id of a state's clip.</param>
    public static JsonObject Controller(IEnumerable<string> states, string defaultState, Func<string, string> clipOf) => new()
    {
        ["default"] = defaultState,
        ["states"] = new JsonArray([.. states.Select(state => new JsonObject { ["name"] = state, ["clip"] = clipOf(state) })]),
    };
}
