/*
 * Lends a creature the level and client properties of one monster table row; walking, health and
 * fighting come from the base class.
 */
using CusProtobuf;

namespace Vorn.Server;

/// <summary>A beast from the monster table.</summary>
sealed class Monster(uint uid, MapInstance map, MapPoint start, MonsterKind kind) : Creature(uid, map, start)
{
    /// <summary>The node that has placed it.</summary>
    public int SpawnId { get; } = start.Id;

    public override MonsterKind Kind => kind;

    public override int Level => (int)kind.Row.level;

    protected override ActorKind ActorKind => ActorKind.Monster;

    protected override PActorPropSet Properties(Language language)
    {
        // The base call returns a new set with the fighter part filled, so the monster part is
        // added beside it.
        var properties = base.Properties(language);
        properties.monsterProp = new PMonsterProp { monsterId = (int)kind.Row.id, level = Level };
        return properties;
    }
}
