using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A child object of a story, with one node component. It is active from its start to its end, in seconds.</summary>
/// <param name="End">Infinity if the node stays until the story is stopped.</param>
/// <param name="Path">Null if the node has no position.</param>
sealed record StoryNode(string Name, string Component, JsonObject Settings, float Start, float End, StoryPath? Path)
{
    /// <summary>Inactive in the template, so that a story that starts late skips the nodes that are over.</summary>
    public JsonNode ToJson() => new JsonObject { ["name"] = Name, ["active"] = false, [Component] = Settings };

    public ToggleTrack ToToggle()
    {
        var keys = new List<TrackKey<bool>>();
        if (Start > 0) keys.Add(new(0, false));
        keys.Add(new(Start, true));
        if (float.IsFinite(End)) keys.Add(new(End, false));
        return new ToggleTrack(Name, [.. keys]);
    }
}
