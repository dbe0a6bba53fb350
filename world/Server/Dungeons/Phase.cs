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
    /// <inheritdoc cref="BagRules.Check" path="/exception"/>
    public static Phase[] ReadCourse(byte[] json, BagRules bags)
    {
        var phases = WorldJson.Read<Phase[]>(json);
        foreach (var phase in phases) bags.Check(phase.Rewards, $"phase {phase.Id}");
        return phases;
    }
}
