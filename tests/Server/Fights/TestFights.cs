/*
 * Holds the small, fixed set of fight data that the server tests run on. The parts refer to each
 * other by number: a skill in Tables has its motions in Timings, each strike there has its shape
 * in an Effect of the same id, and Rules adds buffs, knocks and follow-up skills under those ids.
 * Change an id in all of these places together. The tests also rely on the exact times, reaches
 * and amounts, so tune them with care.
 */
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Server.Tests;

/// <summary>The skills, monsters and rules of the <see cref="TestWorld"/>.</summary>
static class TestFights
{
    /// <summary>A timid monster; one that bites and charges; a boss that stamps and roars.</summary>
    public const uint Hare = 7, Boar = 8, Lion = 9;

    /// <summary>Two cuts in a fan, a burning circle, a leap that stuns, and a heal without a motion.</summary>
    public const int Combo = 11, Fire = 12, Leap = 13, Heal = 14;

    /// <summary>
    /// Timings gives the first three to the boar and the last two to the lion. The hare has no
    /// entry there, so it has no motion to attack with.
    /// </summary>
    public const int Bite = 21, Charge = 22, Gallop = 23, Stamp = 24, Roar = 25;

    /// <summary>
    /// These match the keys under "buffs" in the rules. Healing restores a tenth of the full life
    /// per second: with 100 life, one dose gives 30 over its 3 s.
    /// </summary>
    public const int Healing = 1, Burning = 2, Stunned = 3, Shielded = 4;

    /// <summary>
    /// Pills stack, while a sword fills a slot alone. The bag tests need one of each kind.
    /// </summary>
    public const int Pills = 2001, Sword = 1001;

    /// <summary>
    /// The keys are the ids used above and in the tables. Strikes 1 and 4 have no entry and
    /// therefore only wound. Both drops of the hare have a chance of 1, so each kill leaves exactly
    /// two and the tests need no luck.
    /// </summary>
    public const string Rules = """
        {
          "careers": {
            "1": { "life": { "first": 100, "perLevel": 50 }, "attack": { "first": 10, "perLevel": 5 } },
            "2": { "life": { "first": 100 }, "attack": { "first": 10 } }
          },
          "monsters": {
            "7": { "life": { "first": 18 }, "exp": 15, "timid": true,
                   "drops": [{ "item": 2001, "chance": 1, "count": 2 }, { "item": 1001, "chance": 1, "count": 1 }] },
            "8": { "life": { "first": 500 }, "attack": { "first": 5 }, "exp": 60 },
            "9": { "life": { "first": 5000 }, "attack": { "first": 10 } }
          },
          "strikes": { "2": { "buff": 2 }, "3": { "buff": 3 }, "5": { "knock": 0.5 }, "6": { "buff": 3 } },
          "skills": { "14": { "buff": 1 }, "22": { "then": 23 } },
          "buffs": {
            "1": { "lasts": 3, "heal": 0.1 }, "2": { "lasts": 4, "damage": 1, "stacks": 2 },
            "3": { "lasts": 1.5, "stuns": true }, "4": { "lasts": 5, "shields": true }
          },
          "herbs": { "1": { "item": 2001 } }
        }
        """;

    /// <summary>
    /// Times are in seconds from the start of a motion. Entities 8 and 9 are the boar and the lion,
    /// and entity 1 carries the player's skills. Heal has no motion, so it is missing here. Strike
    /// 1 serves both Combo and Bite, so changing its effect changes both.
    /// </summary>
    public static readonly (int Entity, string Json)[] Timings =
    [
        (1, """
            [{ "id": 11, "motions": [{ "length": 0.6, "key": 0.4, "strikes": [{ "id": 1, "time": 0.2 }] },
                                     { "length": 0.6, "key": 0.4, "strikes": [{ "id": 1, "time": 0.2 }] }] },
             { "id": 12, "motions": [{ "length": 0.6, "key": 0.4, "strikes": [{ "id": 2, "time": 0.2 }] }] },
             { "id": 13, "motions": [{ "length": 0.8, "key": 0.6, "strikes": [{ "id": 3, "time": 0.5 }] }] }]
            """),
        (8, """
            [{ "id": 21, "motions": [{ "length": 0.6, "key": 0.4, "strikes": [{ "id": 1, "time": 0.3 }] }] },
             { "id": 22, "motions": [{ "length": 1.3, "key": 1.25, "warns": true, "strikes": [{ "id": 4, "time": 1.2 }] }] },
             { "id": 23, "motions": [{ "length": 0.5, "key": 0.5, "strikes": [] }] }]
            """),
        (9, """
            [{ "id": 24, "motions": [{ "length": 2, "key": 1.8, "warns": true, "strikes": [{ "id": 5, "time": 1.2 }] }] },
             { "id": 25, "motions": [{ "length": 2, "key": 1.8, "warns": true, "strikes": [{ "id": 6, "time": 1.2 }] }] }]
            """),
    ];

    /// <summary>
    /// The experience needed is counted per level and not as a running total: 60 points use up 20
    /// and then 30, which leaves 10 at level 3.
    /// </summary>
    public static Message[] Tables() =>
    [
        new CharactorExpECont_Assemble
        {
            charactorExpEContList =
                { new() { lvl = 1, expmax = 20 }, new() { lvl = 2, expmax = 30 }, new() { lvl = 3, expmax = 99 } },
        },
        new MonsterEContCS_Assemble
        {
            monsterEContCSList =
            {
                new() { id = Hare, entityID = Hare, model = 2, level = 3 },
                new() { id = Boar, entityID = Boar, model = 2, level = 3 },
                new() { id = Lion, entityID = Lion, model = 2, level = 8, type = 3 },
            },
        },
        new SkillSumEContCS_Assemble
        {
            skillSumEContCSList =
            {
                new() { id = Combo, castDist = 2 },
                new() { id = Fire, cd = 1, castDist = 2 },
                new() { id = Leap, cd = 8, dashspeed = 1200, dashdist = 6 },
                new() { id = Heal, cd = 12 },
                new() { id = Bite, cd = 2, castDist = 1.5f },
                new() { id = Charge, cd = 8, castDist = 4 },
                new() { id = Gallop, dashspeed = 1500, dashdist = 6 },
                new() { id = Stamp, cd = 5, castDist = 4 },
                new() { id = Roar, cd = 7, castDist = 4 },
            },
        },
        new SkillEffectEContCS_Assemble
        {
            skillEffectEContCSList =
            {
                Effect(1, HitShape.Fan, 2.5f, 140), Effect(2, HitShape.Circle, 3), Effect(3, HitShape.Circle, 1),
                Effect(4, HitShape.Rectangle, 6, 2), Effect(5, HitShape.Circle, 4), Effect(6, HitShape.Fan, 6, 90),
            },
        },
    ];

    /// <summary>
    /// A rectangle starts at the attacker and reaches only forward, so a target 0.1 m behind is
    /// missed. Circles and fans get a negative near edge instead; for a circle of 4 m this includes
    /// a target 3.95 m behind. The width is metres across for a rectangle and degrees for a fan,
    /// and a circle leaves it at 0.
    /// </summary>
    static SkillEffectEContCS Effect(uint id, HitShape shape, float reach, float width = 0) => new()
    {
        id = id,
        catchType = (uint)shape,
        minDis = shape == HitShape.Rectangle ? 0 : -reach,
        maxDis = reach,
        width = width,
        atkTimes = 1,
    };
}
