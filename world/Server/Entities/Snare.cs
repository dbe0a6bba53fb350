using CusProtobuf;

namespace Vorn.Server;

/// <summary>A patch of thorns that pricks the players who are in it.</summary>
sealed class Snare(uint uid, MapInstance map, SnareNode node) : Entity(uid, map, new MapPoint(node.Id, node.Position, 0))
{
    /// <summary>Of the full life, per second.</summary>
    const float Harm = 0.02f;

    protected override ActorKind ActorKind => ActorKind.Snare;

    public override void Tick()
    {
        if (!Map.IsFullSecond) return;
        foreach (var character in Map.Entities.OfType<PlayerCharacter>().Where(player => node.Contains(player.Position)))
            Damage.DealNonLethal(character, (long)(character.MaxHealth * Harm));
    }

    protected override PActorPropSet Properties(Language language) =>
        new() { snareProp = new() { snareId = node.SnareId, nodeId = node.Id } };
}
