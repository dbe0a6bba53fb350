using CusProtobuf;

namespace Vorn.Server;

/// <summary>The character that a client plays.</summary>
sealed class PlayerCharacter(Player player, MapInstance map, MapPoint start, Career career)
    : Character(player.Uid, map, start, career)
{
    /// <summary>The camp of the player's partners in a duel; robots strike the other camp only.</summary>
    const int DuelCamp = 1;

    public Player Player => player;

    public override Role Role => player.Role;

    public override Outbox? Client => IsPlaying ? player.Outbox : null;

    /// <summary>A player can't be attacked behind a loading screen.</summary>
    public override bool IsTargetable => base.IsTargetable && IsPlaying;

    bool IsPlaying => player.Visit is { IsRunning: true } visit && visit.Character == this;

    /// <summary>Takes over from the same role's character on the previous map, so that travelling resets nothing.</summary>
    public void Continue(PlayerCharacter previous)
    {
        Health = previous.Health;
        Mode = previous.Mode;
        Skills.CopyCooldowns(previous.Skills);
    }

    protected override PActorPropSet Properties(Language language)
    {
        var properties = base.Properties(language);
        if (Map.Data.IsDuel) properties.fighterProp!.camp = DuelCamp;
        return properties;
    }
}
