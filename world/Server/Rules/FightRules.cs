namespace Vorn.Server;

// The statements of Content/rules/fights.rules; the README beside that file explains each value.

readonly record struct Growth(float First, float PerLevel)
{
    public float At(int level) => First + (PerLevel * (level - 1));
}

sealed record CareerRule(Growth Life, Growth Attack);

sealed record DropRule(int Item, float Chance, int Count);

sealed record MonsterRule(
    Growth Life, Growth Attack, int Exp, bool Timid, DropRule[]? Drops, float Respawn = Spawner.DefaultDelay);

sealed record StrikeRule(float Damage = 1, int Buff = 0, float Knock = 0);

sealed record SkillRule(int Buff = 0, int Flash = 0, int Then = 0, int Summons = 0);

sealed record BuffRule(float Lasts, float Heal, float Damage, bool Stuns, bool Shields, int Stacks = 1);

sealed record HerbRule(int Item);

/// <summary>The numbers of fights that clients don't know. The packer has checked the references between them.</summary>
sealed class FightRules
{
    public Dictionary<int, CareerRule> Careers { get; init; } = [];

    public Dictionary<uint, MonsterRule> Monsters { get; init; } = [];

    public Dictionary<int, StrikeRule> Strikes { get; init; } = [];

    public Dictionary<int, SkillRule> Skills { get; init; } = [];

    public Dictionary<int, BuffRule> Buffs { get; init; } = [];

    public Dictionary<int, HerbRule> Herbs { get; init; } = [];

    /// <exception cref="InvalidDataException">A monster, a herb or an item gives what doesn't exist.</exception>
    public static FightRules Read(byte[] json, BagRules bags)
    {
        var rules = WorldJson.Read<FightRules>(json);
        var drops = rules.Monsters.Values.SelectMany(static monster => monster.Drops ?? []);
        bags.Check(drops.Select(static drop => new ItemStack(drop.Item, drop.Count)), "a monster");
        bags.Check(rules.Herbs.Values.Select(static herb => new ItemStack(herb.Item, 1)), "a herb");
        if (bags.Buffs.FirstOrDefault(buff => !rules.Buffs.ContainsKey(buff)) is var unknown and not 0)
            throw new InvalidDataException($"an item gives the unknown buff {unknown}");
        return rules;
    }
}
