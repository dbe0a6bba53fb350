using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// The duel against robots. The server draws the outcome when a player enters, and the client acts it out. The outcome counts
/// once the client reports the end, so a duel that is left or cut off before then has no result.
/// </summary>
sealed class Arena
{
    const int Defeat = 0, Victory = 1;

    /// <summary>
    /// The chance of winning grows by this with each level, and with each defeat since the last victory. The tasks lead players
    /// here at level 8.
    /// </summary>
    const double ChanceStep = 0.1;

    /// <summary>
    /// The robots' combat powers, as multiples of the player's. Together with the winner's extra hit points (constant 28010) they
    /// make a close fight that ends as drawn.
    /// </summary>
    const double PartnerPower = 0.5, RivalPower = 1.4;

    readonly Random random;

    public Arena(Travel travel, Random random)
    {
        this.random = random;
        travel.Sending += Prepare;
    }

    public event Action<Player>? Won;

    void Prepare(PlayerCharacter character)
    {
        if (!character.Map.Data.IsDuel) return;
        var player = character.Player;
        // A robot knows only its career's skills.
        character.Look = character.Look.With(LookProperty.Morph, 0);
        var wins = random.NextDouble() < ChanceStep * (character.Level + player.DuelsLost);
        player.Visit!.AcceptNodeReport = _ => Settle(player, wins);
        var power = Rankings.Strength(player.Role.Name, character.Level);
        var terms = new PDupProp
        {
            playCount =
            {
                new() { key = "wins", value = wins ? Victory : Defeat },
                new() { key = "power", value = power },
                new() { key = "partnerPower", value = (long)(power * PartnerPower) },
                new() { key = "rivalPower", value = (long)(power * RivalPower) },
            },
        };
        player.Send(new DupPropInitRsp { createTime = 0, prop = terms });
    }

    bool Settle(Player player, bool wins)
    {
        player.Visit!.AcceptNodeReport = null;
        player.DuelsLost = wins ? 0 : player.DuelsLost + 1;
        if (wins) Won?.Invoke(player);
        player.Send(new FinishDupRsp { result = wins ? Victory : Defeat });
        return true;
    }
}
