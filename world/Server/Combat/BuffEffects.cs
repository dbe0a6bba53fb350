namespace Vorn.Server;

/// <summary>Applies buffs, lets them heal or burn each second, and ends them.</summary>
sealed class BuffEffects(FightRules rules, Damage damage)
{
    public void Apply(Creature target, int id, Creature source)
    {
        var rule = rules.Buffs[id];
        if (rule.Stuns && target is Monster { Kind.IsBoss: true }) return;
        target.Buffs.Add(id, rule, source, target.Map.Now);
        if (!rule.Stuns) return;
        target.Halt();
        target.StopAt(target.Position);
    }

    /// <summary>Applies the buff of a used item, unless the last one still works or there is nothing to heal.</summary>
    public bool TryApply(Player player, int id)
    {
        if (player.Visit is not { IsRunning: true, Character: { IsDead: false } character }) return false;
        if (Array.Exists(character.Buffs.All, buff => buff.Id == id)) return false;
        if (rules.Buffs[id].Heal > 0 && character.Health == character.MaxHealth) return false;
        Apply(character, id, character);
        return true;
    }

    /// <summary>Applies the buff that protects after a revival, if the world has one.</summary>
    public void Shield(Creature target)
    {
        if (rules.Buffs.FirstOrDefault(static buff => buff.Value.Shields) is (var id, not null)) Apply(target, id, target);
    }

    public void Tick(Creature creature)
    {
        // The margin keeps rounding from costing a buff its last pulse.
        var now = creature.Map.Now + 0.001;
        foreach (var buff in creature.Buffs.All)
        {
            if (creature.Buffs.TakePulse(buff, now)) Pulse(creature, buff);
            if (now >= buff.End) creature.Buffs.Remove(buff);
        }
    }

    void Pulse(Creature creature, Buff buff)
    {
        if (buff.Rule.Heal > 0) Damage.Heal(creature, (long)(creature.MaxHealth * buff.Rule.Heal * buff.Stacks));
        if (buff.Rule.Damage > 0 && Hostility.CanHarm(buff.Source, creature))
            damage.Deal(buff.Source, creature, new Blow(buff.Source.Attack * buff.Rule.Damage * buff.Stacks, BuffId: buff.Id));
    }
}
