using CusProtobuf;

namespace Vorn.Server;

/// <summary>The client's EHurtType values that the server sends.</summary>
enum HurtKind
{
    Normal = 0,
    Critical = 1,
    Dodged = 2,
    Shielded = 3,
}

/// <summary>Damage before its random variation. The ids tell clients how to show the number and how to fling a corpse.</summary>
readonly record struct Blow(float Power, int SkillId = 0, int EffectId = 0, int BuffId = 0, bool IsAssist = false);

/// <summary>The only way by which creatures lose life and die.</summary>
sealed class Damage(Random random)
{
    /// <summary>Damage varies by this fraction in both directions.</summary>
    const float Spread = 0.1f;

    const float CriticalChance = 0.15f, CriticalFactor = 1.6f;

    /// <summary>Raised with the attacker and the target, after a blow has taken life and before the target dies of it.</summary>
    public event Action<Creature, Creature, Blow>? Dealt;

    /// <summary>Raised with the killer and the victim.</summary>
    public event Action<Creature, Creature>? Killed;

    public static void Heal(Creature target, long amount)
    {
        amount = Math.Min(amount, target.MaxHealth - target.Health);
        if (amount <= 0 || target.IsDead) return;
        target.Health += amount;
        // Clients show negative damage as healing.
        Show(target, target, new PActorDamageInfo { damage = -amount });
    }

    /// <summary>Harm without an attacker, which never kills.</summary>
    public static void DealNonLethal(Creature target, long amount)
    {
        amount = Math.Min(amount, target.Health - 1);
        if (amount <= 0 || !target.IsTargetable || target.Buffs.IsShielded) return;
        target.Health -= amount;
        target.LastFightTime = target.Map.Now;
        Show(target, target, new PActorDamageInfo { damage = amount });
    }

    /// <summary>Hurts the target in the attacker's name, at any distance. A follower's blow is dealt by its owner.</summary>
    /// <returns>False if the blow had no effect.</returns>
    public bool Deal(Creature attacker, Creature target, Blow blow)
    {
        if (!target.IsTargetable) return false;
        var (kind, amount) = Roll(attacker, target, blow);
        var number = new PActorDamageInfo
        {
            damage = amount,
            damageType = (int)kind,
            skillId = blow.SkillId,
            effectId = blow.EffectId,
            buffId = blow.BuffId,
        };
        // A client shows every number on another actor as its own player's blow, so bystanders get none.
        Show(attacker, target, number);
        Show(target, target, number);
        if (amount == 0) return false;
        target.Threats.Add(attacker, Math.Min(amount, target.Health));
        attacker.LastFightTime = target.LastFightTime = target.Map.Now;
        target.Health -= amount;
        Dealt?.Invoke(attacker, target, blow);
        if (target.IsDead) Kill(attacker, target, blow);
        return true;
    }

    static void Show(Creature viewer, Creature target, PActorDamageInfo number)
    {
        if (viewer.Client?.Batch<SyncActorDamageRsp>().actorDamages is not { } lists) return;
        if (lists.Find(list => list.uid == target.Uid) is not { } list) lists.Add(list = new() { uid = target.Uid });
        list.damageList.Add(number);
    }

    (HurtKind Kind, long Amount) Roll(Creature attacker, Creature target, Blow blow)
    {
        if (target.Buffs.IsShielded) return (HurtKind.Shielded, 0);
        if (target.IsEvading) return (HurtKind.Dodged, 0);
        var isCritical = attacker is Character && blow is { BuffId: 0, IsAssist: false } && random.NextSingle() < CriticalChance;
        var amount = blow.Power * float.Lerp(1 - Spread, 1 + Spread, random.NextSingle()) * (isCritical ? CriticalFactor : 1);
        return (isCritical ? HurtKind.Critical : HurtKind.Normal, Math.Max(1, (long)MathF.Round(amount)));
    }

    void Kill(Creature killer, Creature victim, Blow blow)
    {
        victim.Halt();
        victim.Buffs.Clear();
        victim.AnnounceDeath(new SyncActorDieRsp
        {
            uid = victim.Uid,
            killerId = killer.Uid,
            pos = victim.Position.ToMessage(),
            effectId = blow.EffectId,
        });
        Killed?.Invoke(killer, victim);
    }
}
