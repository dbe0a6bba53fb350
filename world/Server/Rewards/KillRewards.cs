namespace Vorn.Server;

/// <summary>
/// Rewards the players who have fought a monster when it dies: each gets its experience, and the one who has dealt the most
/// damage owns its drops.
/// </summary>
sealed class KillRewards
{
    readonly Experience experience;
    readonly Drops drops;

    public KillRewards(Damage damage, Experience experience, Drops drops)
    {
        this.experience = experience;
        this.drops = drops;
        damage.Killed += (_, victim) =>
        {
            if (victim is Monster monster) Reward(monster);
        };
    }

    /// <summary>Raised for each player who is credited with a kill.</summary>
    public event Action<Player, Monster>? Credited;

    void Reward(Monster monster)
    {
        var players = monster.Threats.Attackers.OfType<PlayerCharacter>().Where(static character => character.IsOnMap)
            .Select(static character => character.Player).ToList();
        if (players is [var owner, ..]) drops.Scatter(monster, owner);
        foreach (var player in players)
        {
            if (monster.Kind.Rule.Exp > 0) experience.Give(player, monster.Kind.Rule.Exp);
            Credited?.Invoke(player, monster);
        }
    }
}
