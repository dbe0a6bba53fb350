namespace Vorn.Server;

/// <summary>The damage that each attacker has dealt to a creature since its last peace.</summary>
sealed class Threats
{
    readonly Dictionary<Creature, long> damage = [];

    /// <summary>The attacker that has dealt the most damage comes first.</summary>
    public IEnumerable<Creature> Attackers =>
        damage.OrderByDescending(static entry => entry.Value).Select(static entry => entry.Key);

    public void Add(Creature attacker, long amount)
    {
        // Without this, a creature that is never at peace would remember every attacker that it ever had.
        foreach (var known in damage.Keys)
            if (!known.IsOnMap) damage.Remove(known);
        damage[attacker] = damage.GetValueOrDefault(attacker) + amount;
    }

    public void Clear() => damage.Clear();
}
