namespace Vorn.Server;

/// <summary>Who has hurt a creature since it was last at peace, and by how much.</summary>
sealed class Threats
{
    readonly Dictionary<Creature, long> damage = [];

    /// <summary>The attacker that has dealt the most damage comes first.</summary>
    public IEnumerable<Creature> Attackers =>
        damage.OrderByDescending(static entry => entry.Value).Select(static entry => entry.Key);

    public void Add(Creature attacker, long amount) => damage[attacker] = damage.GetValueOrDefault(attacker) + amount;

    public void Clear() => damage.Clear();
}
