/*
 * Runs once all entities are compiled, and adds a problem to the sources for each table row in
 * which it finds a mistake. Check passes each table to Report together with a method that returns
 * the row's first mistake, or null. Strikes are judged by their own row alone. Skills are also
 * compared with the motions of the entities that use them, and the automatic lists with the
 * careers and their entities.
 */
using System.Globalization;
using Vorn.Core;

namespace Vorn.Packing;

/// <summary>
/// Checks the fight tables against each other and against the entities. The game logs none of these mistakes: the player
/// only sees strokes at the air, a combo that breaks off, or a warning that lies. A few keep the server from starting.
/// </summary>
sealed class SkillRules(SourceSet sources, Dictionary<int, EntityVO> entities)
{
    const int Circle = 1, Fan = 2, Rectangle = 3;
    const int HighestRoll = 20000;
    const int EnemyCamp = 2, DoubleTapSkill = 2, TargetRequired = 1, TravelDistanceConstant = 50956;

    /// <summary>In degrees; the warning of a narrower fan has no segment.</summary>
    const float NarrowestFan = 5;

    /// <summary>In seconds; the game releases a strike up to two frames after its time.</summary>
    const float StrikeDelay = 0.15f;

    readonly List<TableRow> careers = sources.Tables.Rows("charactorbaseinfoecont");
    readonly List<TableRow> skills = sources.Tables.Rows("skillsumecontcs");
    readonly List<TableRow> strikes = sources.Tables.Rows("skilleffectecontcs");

    public void Check()
    {
        // Without a career there are no fights.
        if (careers.Count == 0) return;
        // These lists belong to careers by id, so they are checked from both sides: each career
        // needs a list, and each list must hold suitable skills.
        var autoLists = sources.Tables.Rows("autofightecont");
        // If the constant is missing, the limit is 0, and skills that require a target are
        // reported even with a 'castDist' of 0.
        var travelDistance = sources.Tables.Rows("constecont")
            .Find(static row => row.Id == TravelDistanceConstant)?.Number("content") ?? 0;
        Report(strikes, StrikeMistake);
        Report(skills, skill => SkillMistake(skill, travelDistance));
        Report(careers, career => autoLists.Exists(list => list.Id == career.Id) ? null : "'autofightecont' needs a row for it.");
        Report(autoLists, AutoListMistake);
        var monsters = sources.Tables.Rows("monsterecontcs");
        Report(monsters, MonsterMistake);
        Report([.. careers, .. monsters], static row => row.Number("model") == 0 ? "It needs a 'model'." : null);
        Report([.. careers, .. sources.Tables.Rows("morphskillecont")], static row =>
            row.Ids("extraSkill").Concat(row.Ids("skill")).Contains(0) ? "There is no skill 0." : null);
    }

    static string? StrikeMistake(TableRow row)
    {
        var (shape, width) = (row.Number("catchType"), row.Number("width"));
        var (near, far) = (row.Number("minDis"), row.Number("maxDis"));
        if (shape is not (Circle or Fan or Rectangle)) return "'catchType' must be 1, 2 or 3; any other shape hits nothing.";
        // A fan's width is its angle in degrees and a rectangle's a length, while a circle's is
        // ignored. The far distance must be positive even if the near one is negative.
        if (far <= Math.Max(near, 0) || (shape == Fan && width < NarrowestFan) || (shape == Rectangle && width <= 0))
        {
            return "The shape has no area.";
        }
        // A circle or fan with 'maxDis' 5 thus needs 'minDis' -5.
        if (shape != Rectangle && near != -far) return "'minDis' must be -maxDis, or the warning and the hit differ in size.";
        // An empty cell passes, as it yields no numbers. Text that is no number reads as NaN,
        // which differs from 0 and is reported.
        if (Numbers(row.Text("offset")).Any(static number => number != 0)) return "An 'offset' does not turn with the caster.";
        if (row.Number("targetCamp") != EnemyCamp) return "'targetCamp' must be 2, or no target flinches.";
        if (row.Number("atkTimes") != 1) return "'atkTimes' must be 1: the game squares it. List further blows in 'hurtDT'.";
        // The default of -1 makes an empty list fail, and NaN fails the comparison too: "[0,0.2]"
        // passes, "[]" does not.
        if (!Numbers(row.Text("hurtDT")).DefaultIfEmpty(-1).All(static time => time >= 0))
        {
            return "'hurtDT' needs at least one time, as in [0,0.2].";
        }
        if (row.Number("atkDelay") != 0) return "An 'atkDelay' hits after the warning has ended; move the strike instead.";
        return row.Number("chance") < HighestRoll ? $"A 'chance' below {HighestRoll} delays the strike by random frames." : null;
    }

    /// <summary>Reads a list such as "[0,0.2]". Whatever is no number reads as NaN.</summary>
    static IEnumerable<float> Numbers(string cell) => cell.Split(['[', ',', ']'], StringSplitOptions.RemoveEmptyEntries)
        .Select(static part => float.TryParse(part, CultureInfo.InvariantCulture, out var number) ? number : float.NaN);

    /// <summary>Returns whether the shape covers all targets up to this many metres straight ahead.</summary>
    static bool Reaches(TableRow strike, float distance) => distance <= strike.Number("maxDis") && strike.Number("minDis") <= 0;

    static List<GroupInGroups> SkillGroups(EntityVO entity) =>
        entity.groupsInStateArray![(int)EntityState.Skill].groupInGroupsArray!;

    /// <summary>
    /// Adds at most one problem per row, so a row with two mistakes shows the second only once the
    /// first is gone.
    /// </summary>
    void Report(List<TableRow> rows, Func<TableRow, string?> findMistake)
    {
        foreach (var row in rows)
        {
            if (findMistake(row) is { } mistake) sources.Problems.Add(row.ToProblem(mistake));
        }
    }

    /// <summary>
    /// Keeps the order of the groups in the entity, on which AutoListMistake relies to find the
    /// basic attack. An unknown entity gives an empty list.
    /// </summary>
    List<int> SkillIdsOf(TableRow row) => entities.TryGetValue((int)row.Number("entityID"), out var entity)
        ? SkillGroups(entity).ConvertAll(static group => group.groupID)
        : [];

    string? SkillMistake(TableRow skill, float travelDistance)
    {
        var (distance, needTarget) = (skill.Number("castDist"), skill.Number("needTarget"));
        // Collects the groups for this skill from all entities, because the table row is shared by
        // them. A skill that no entity has yields no groups, and the checks on motions and strikes
        // then pass.
        var groups = entities.Values.SelectMany(SkillGroups).Where(group => group.groupID == skill.Id).ToList();
        if (skill.Number("cd") > 0 && groups.Exists(static group => group.motionInGroupList!.Count > 1))
        {
            return "A combo must have no 'cd', or its next blow is refused.";
        }
        var ranges = groups.SelectMany(static group => group.motionInGroupList!)
            .SelectMany(static motion => motion.rangevoList ?? []).ToList();
        var (dashSpeed, dashLength) = (skill.Number("dashspeed") / 100, skill.Number("dashdist"));
        // Both must be positive or neither.
        if (dashSpeed > 0 != dashLength > 0) return "A dash needs 'dashspeed' and 'dashdist'.";
        // The dash lasts its distance divided by a hundredth of 'dashspeed': 1200 and 6 give 12
        // per second and thus 0.5 s. A strike at 0.3 s passes, as 0.45 is within that; one at 0.4
        // s fails.
        if (dashSpeed > 0 && ranges.Exists(range => range.castTime + StrikeDelay > dashLength / dashSpeed))
        {
            return $"A skill ends with its dash, which must outlast each strike by {StrikeDelay} s.";
        }
        if (skill.Number("type") == DoubleTapSkill)
        {
            if (needTarget != 0 || distance != 0) return "A double tap casts only with 'needTarget' 0 and 'castDist' 0.";
            if (!SkillIdsOf(skill).Contains(skill.Id)) return "Its 'entityID' must name the entity that has this skill.";
        }
        // The rest concerns the cast distance, which is only checked for skills that require a
        // target.
        if (needTarget != TargetRequired) return null;
        if (distance >= travelDistance)
        {
            return $"'castDist' must be below constant {TravelDistanceConstant}, or each cast starts the automatic battle.";
        }
        // The ids were read as keys of this same strike table, so a row is expected for each. With
        // 'castDist' 5, a strike with 'maxDis' 4 is reported, since a target at 5 would be missed.
        var missing = ranges.Select(range => strikes.Find(row => row.Id == range.skillRangeVOID)!)
            .FirstOrDefault(strike => !Reaches(strike, distance));
        return missing == null ? null : $"Strike {missing.Id} does not cover every target up to 'castDist'.";
    }

    string? AutoListMistake(TableRow list)
    {
        var ids = list.Ids("skillIndex");
        if (ids.Count == 0) return "'skillIndex' lists no skill.";
        // Applies to morphs' lists as well, hence before the career is looked up.
        if (skills.Find(skill => ids.Contains(skill.Id) && skill.Number("needTarget") != TargetRequired) is { } untargeted)
        {
            return $"Skill {untargeted.Id} needs 'needTarget' 1, or the automatic battle casts it at the air.";
        }
        // The other rows belong to morphs.
        if (careers.Find(career => career.Id == list.Id) is not { } career) return null;
        var own = SkillIdsOf(career);
        // Allowed are the skills of the career's entity and those in its 'extraSkill'; the first
        // other one is named.
        if (ids.Except(own).Except(career.Ids("extraSkill")).ToList() is [var foreign, ..])
        {
            return $"Skill {foreign} is neither in the career's entity nor in its 'extraSkill'.";
        }
        // If the entity's skills are 11 and 12 in that order, the list 12, 11 passes and 11, 12
        // does not. An entity without skills fails too.
        return own is [var basic, ..] && ids[^1] == basic ? null : "The last skill must be the basic attack, the entity's first.";
    }

    string? MonsterMistake(TableRow monster)
    {
        // The message shows the cell's text, so that the author sees the value as it was entered.
        if (!entities.ContainsKey((int)monster.Number("entityID"))) return $"There is no entity {monster.Text("entityID")}.";
        return monster.Number("HitEffect") is 1 or 2 or 3 ? null : "'HitEffect' must be 1, 2 or 3, or a hit shows nothing.";
    }
}
