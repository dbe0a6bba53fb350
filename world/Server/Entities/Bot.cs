using System.Numerics;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>A character that the server plays. Clients take it for another player, with a name in their own language.</summary>
sealed class Bot(uint uid, MapInstance map, MapPoint start, Role role, Career career, string chineseName)
    : Character(uid, map, start, career)
{
    /// <summary>Bots have high levels for show; at full strength they would overwhelm a new player.</summary>
    const float Restraint = 0.3f;

    public override Role Role => role;

    public override float Attack => base.Attack * Restraint;

    /// <summary>Where the bot hunts, and where it is revived.</summary>
    public Vector3 Home { get; init; } = start.Position;

    public Renown? Renown { get; init; }

    protected override double KnockTime => 2.5;

    public override string NameIn(Language language) => language == Language.English ? Role.Name : chineseName;

    public override void Tick()
    {
        if (CanMount) SetRiding(true);
        base.Tick();
    }

    protected override PActorPropSet Properties(Language language)
    {
        var properties = base.Properties(language);
        if (Renown is null) return properties;
        var player = properties.playerProp!;
        (player.guildId, player.guildName, player.guildJob) = (Renown.Guild.Id, Renown.Guild.Name.In(language), Renown.GuildJob);
        return properties;
    }
}
