using System.Globalization;
using System.Numerics;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>Joins each entity's motion timings with the skill tables and the rules.</summary>
/// <param name="findTimings">Returns the JSON that the packer derived from an entity; null if the entity has no skills.</param>
sealed class SkillBook(
    IReadOnlyDictionary<uint, SkillSumEContCS> rows, IReadOnlyDictionary<uint, SkillEffectEContCS> effects, FightRules rules,
    Func<uint, byte[]?> findTimings)
{
    /// <summary>Returns the entity's skills, the basic attack first.</summary>
    public Skill[] OfEntity(uint entity)
    {
        if (findTimings(entity) is not { } json) return [];
        return [.. WorldJson.Read<Group[]>(json).Select(group => Create(group.Id, [.. group.Motions.Select(CreateMotion)]))];
    }

    public Skill[] OfCareer(CharactorBaseInfoECont career) =>
        [.. OfEntity(career.entityID), .. Numbers(career.extraSkill).Select(id => Create((uint)id, []))];

    /// <param name="list">The morph's skills; those that its entity has no motion for are cast without one.</param>
    public Skill[] OfMorph(uint entity, string? list)
    {
        var withMotions = OfEntity(entity);
        return [.. Numbers(list).Select(id => Array.Find(withMotions, skill => skill.Id == (int)id) ?? Create((uint)id, []))];
    }

    /// <summary>Parses a table cell such as "[0,0.2]".</summary>
    static float[] Numbers(string? list) =>
    [
        .. (list ?? "").Split(['[', ',', ']'], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
            .Select(static number => float.Parse(number, CultureInfo.InvariantCulture)),
    ];

    Skill Create(uint id, SkillMotion[] motions) => new(rows[id], motions, rules.Skills.GetValueOrDefault((int)id) ?? new());

    SkillMotion CreateMotion(Motion motion) =>
        new(motion.Length, motion.Key, motion.Warns, [.. motion.Strikes.SelectMany(CreateStrikes)]);

    /// <summary>Each hurt step of each release is one blow, so that every reaction that clients play has its number.</summary>
    IEnumerable<Strike> CreateStrikes(Release release)
    {
        var row = effects[release.Id];
        var offset = Numbers(row.offset) is [var x, _, var z] ? new Vector3(x, 0, z) : default;
        var area = new HitArea((HitShape)row.catchType, row.minDis, row.maxDis, row.width, offset);
        var rule = rules.Strikes.GetValueOrDefault((int)row.id) ?? new();
        for (var i = 0; i < row.atkTimes; i++)
        {
            var time = release.Time + row.atkDelay + (i * row.releaseDT);
            foreach (var step in Numbers(row.hurtDT).DefaultIfEmpty()) yield return new((int)row.id, time += step, area, rule);
        }
    }

    sealed record Group(uint Id, Motion[] Motions);

    sealed record Motion(float Length, float Key, bool Warns, Release[] Strikes);

    sealed record Release(uint Id, float Time);
}
