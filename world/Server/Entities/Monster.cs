using CusProtobuf;

namespace Vorn.Server;

/// <summary>A beast from the monster table. The model's speed is in hundredths.</summary>
sealed class Monster(uint uid, MapInstance map, MapPoint start, MonsterEContCS row, ModelInfoECont model)
    : Creature(uid, map, start, model.speed / 100f, HealthPerLevel * row.level)
{
    const ulong HealthPerLevel = 100;

    public MonsterEContCS Row => row;

    protected override ActorKind Kind => ActorKind.Monster;

    protected override PActorPropSet Properties(Language language)
    {
        var properties = base.Properties(language);
        properties.monsterProp = new PMonsterProp { monsterId = (int)row.id, level = (int)row.level };
        return properties;
    }
}
