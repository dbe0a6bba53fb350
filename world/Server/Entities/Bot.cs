using System.Numerics;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>A character that the server plays. Clients take it for another player, with a name in their own language.</summary>
sealed class Bot(uint uid, MapInstance map, MapPoint start, Role role, Career career, Phrase name)
    : Character(uid, map, start, career)
{
    /// <summary>Bots have high levels for show; at full strength they would overwhelm a new player.</summary>
    const float Restraint = 0.3f;

    public override Role Role => role;

    public override float Attack => base.Attack * Restraint;

    /// <summary>Where the bot hunts, and where it is revived.</summary>
    public Vector3 Home { get; init; } = start.Position;

    public Membership? Membership { get; init; }

    protected override double KnockTime => 2.5;

    public override string NameIn(Language language) => name.In(language);

    public override void Tick()
    {
        if (CanMount) SetRiding(true);
        base.Tick();
    }

    protected override PActorPropSet Properties(Language language)
    {
        var properties = base.Properties(language);
        if (Membership is null) return properties;
        var (player, (guild, job)) = (properties.playerProp!, Membership);
        player.guildId = guild.Id;
        player.guildName = guild.Name.In(language);
        player.guildJob = job;
        return properties;
    }
}
