using System.Text.Json;

namespace Vorn.Server;

/// <summary>One step of a dungeon's course. Exactly one of its ends is set; the packer has checked the node ids.</summary>
/// <param name="Nodes">The nodes that are active during the phase.</param>
/// <param name="Rewards">Given when the phase begins.</param>
/// <param name="Story">Ends the phase when the client reports that this story node has finished.</param>
/// <param name="Spawn">Ends the phase when all monsters of this spawn are dead.</param>
/// <param name="Point">Ends the phase when the player is within <paramref name="Radius"/> metres of this point.</param>
/// <param name="Seconds">Ends the phase after this time.</param>
sealed record Phase(
    int Id, int[] Nodes, ItemStack[] Rewards, int Story = 0, int Spawn = 0, int Point = 0, float Radius = 0, float Seconds = 0)
{
    /// <exception cref="InvalidDataException">A reward is an item that doesn't exist.</exception>
    public static Phase[] ReadCourse(byte[] json)
    {
        var phases = JsonSerializer.Deserialize<Phase[]>(json, JsonSerializerOptions.Web) ?? throw new JsonException();
        return Array.Find(phases, static phase => phase.Rewards.Any(static item => !ItemKinds.Exists(item.Kind))) is { } broken
            ? throw new InvalidDataException($"the phase {broken.Id} rewards an unknown item")
            : phases;
    }
}
