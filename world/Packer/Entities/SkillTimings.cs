/*
 * Converts the skill groups of a finished entity to JSON for the server, nested as groups, motions
 * and strikes. Times are copied in seconds from the same objects that go into the game's record,
 * so both sides work with the same numbers.
 */
using System.Text.Json.Nodes;
using Vorn.Core;

namespace Vorn.Packing;

/// <summary>Derives what the server must know about an entity's skills: when each motion strikes, and when it ends.</summary>
static class SkillTimings
{
    public static void Emit(SourceSet sources, Source origin, EntityVO entity)
    {
        // An entity without skill groups gets no server file.
        if (entity.groupsInStateArray![(int)EntityState.Skill].groupInGroupsArray is not [_, ..] groups) return;
        sources.EmitForServer($"skills/{entity.entityID}", origin, ToArray(groups, Group));
    }

    static JsonObject Group(GroupInGroups group) =>
        new() { ["id"] = group.groupID, ["motions"] = ToArray(group.motionInGroupList, Motion) };

    static JsonObject Motion(MotionInGroup motion) => new()
    {
        ["length"] = motion.currentMotionData.aniTime,
        ["key"] = motion.currentMotionData.keyFrameTime,
        ["warns"] = motion.needShowAlarm,
        ["strikes"] = ToArray(motion.rangevoList, Strike),
    };

    static JsonObject Strike(SkillRangeVO range) => new() { ["id"] = range.skillRangeVOID, ["time"] = range.castTime };

    /// <summary>
    /// A missing list becomes an empty array, so a motion without strikes still has its "strikes"
    /// entry.
    /// </summary>
    static JsonArray ToArray<T>(List<T>? items, Func<T, JsonObject> convert) => [.. (items ?? []).Select(convert)];
}
