using CusProtobuf;

namespace Vorn.Server;

/// <summary>The properties of a creature that change during a fight.</summary>
readonly record struct CreatureStatus(long Health, long MaxHealth, bool IsStunned, int Level)
{
    public static CreatureStatus Of(Creature creature) =>
        new(creature.Health, creature.MaxHealth, creature.Buffs.IsStunned, creature.Level);

    /// <summary>For clients, a "dizzy" of -1 is free and 0 is stunned.</summary>
    public PFighterProp ToProperties() => new() { hp = (ulong)Health, hpmax = (ulong)MaxHealth, dizzy = IsStunned ? 0 : -1 };

    /// <param name="withLevel">Only for a character.</param>
    public PActorPropUpdate ToUpdate(Creature creature, bool withLevel = false) => new()
    {
        uid = creature.Uid,
        props = new PActorPropSet { fighterProp = ToProperties(), playerProp = withLevel ? new() { level = Level } : null },
    };
}
