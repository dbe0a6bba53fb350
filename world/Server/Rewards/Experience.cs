using CusProtobuf;

namespace Vorn.Server;

/// <summary>Gives experience and levels. A role's experience counts from the start of its level.</summary>
sealed class Experience(Database database, Roles roles, IReadOnlyList<long> levels)
{
    /// <summary>The only source of experience for which clients show a line.</summary>
    const int FromFight = 1;

    /// <summary>Raised once per gain that leads to a higher level, after the role has been stored.</summary>
    public event Action<Player>? LevelReached;

    public void Give(Player player, long amount)
    {
        var (before, level, exp) = (player.Role, player.Role.Level, player.Role.Exp + amount);
        for (; level < levels.Count && exp >= levels[level - 1]; level++) exp -= levels[level - 1];
        roles.Update(player, before with { Level = level, Exp = Math.Min(exp, levels[Math.Min(level, levels.Count) - 1]) });
        database.AfterCommit(() => Announce(player, amount, isNewLevel: level > before.Level));
    }

    /// <summary>Updates a client that may have missed a gain while it was disconnected.</summary>
    public static void Send(Player player) =>
        player.Send(new AddExpRsp { level = player.Role.Level, exp = player.Role.Exp });

    void Announce(Player player, long amount, bool isNewLevel)
    {
        var role = player.Role;
        // Not queued: a player who leaves the map in this tick would never learn of it.
        player.Send(new AddExpRsp { level = role.Level, exp = role.Exp, addExp = amount, getWay = FromFight });
        if (!isNewLevel) return;
        if (player.Visit?.Character is { IsDead: false } character) character.Health = character.MaxHealth;
        LevelReached?.Invoke(player);
    }
}
