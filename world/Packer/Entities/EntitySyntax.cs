/*
 * Builds an EntityVO from one entity statement, whose own line gives id, role and skeleton. Each
 * child adds to the part list, the cameras or the groups of a state, and the finished object takes
 * over those collections, so an instance is good for one Read. Motions are read by MotionSyntax
 * and checked one at a time, while EntityRules checks the entity as a whole at the end, when the
 * groups can be counted.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Reads one "entity" statement.</summary>
sealed class EntitySyntax(EntityContent content)
{
    const float DefaultFieldOfView = 30;

    readonly List<string> parts = [];
    readonly List<PreviewCamData> cameras = [];
    /// <summary>
    /// Has one entry per state, empty ones included, because EntityRules and the skill checks index
    /// this array by the enum's value.
    /// </summary>
    readonly GroupsInState[] states = Array.ConvertAll(
        Enum.GetValues<EntityState>(), static state => new GroupsInState { groupType = (int)state, groupInGroupsArray = [] });

    /// <param name="body">The statement's children, with shared blocks expanded.</param>
    public EntityVO Read(Statement statement, IEnumerable<Statement> body)
    {
        var words = statement.Arguments();
        // Tuple elements are evaluated from left to right, so their order here is the order of the
        // words in the source.
        var (id, role, skeleton) = (words.Integer(min: 1), words.Choice<EntityRole>(), content.ReadSkeleton(words));
        words.ExpectEnd();
        foreach (var child in body)
        {
            // Any keyword other than these two is taken for the name of a state.
            if (child.Keyword == "parts") ReadParts(child.Arguments(), skeleton);
            else if (child.Keyword == "camera") cameras.Add(ReadCamera(child.Arguments()));
            else ReadGroup(child, skeleton);
        }
        var entity = new EntityVO
        {
            entityID = id,
            boneName = skeleton.Name,
            partNames = parts,
            previewCamArray = [.. cameras],
            groupsInStateArray = states,
        };
        EntityRules.CheckEntity(statement, role, entity, skeleton);
        return entity;
    }

    static PreviewCamData ReadCamera(WordReader words)
    {
        var position = words.Vector3();
        // Without "look" the camera looks level at the vertical axis: from (0, 1.5, 3) the target
        // is (0, 1.5, 0). With "look 1" it is (0, 1, 0), so the camera tilts down.
        var target = words.Accept("look") ? new Vector3(0, words.Number(), 0) : position with { X = 0, Z = 0 };
        var fov = words.NumberAfter("fov", DefaultFieldOfView);
        words.ExpectEnd();
        return new PreviewCamData { offsetPos = position, dir = Rotation.Look(target - position).ToEuler(), camFOV = fov };
    }

    void ReadParts(WordReader words, SkeletonOutline skeleton)
    {
        while (!words.AtEnd)
        {
            var part = content.ReadPart(words);
            var fits = part.Contains(skeleton.Name, StringComparison.Ordinal);
            if (!fits) throw words.Error($"The game only puts parts with '{skeleton.Name}' in their name on this skeleton.");
            // The list spans all "parts" lines of the entity, so this concerns only the very first
            // part.
            if (parts.Count == 0 && !part.EndsWith('0')) throw words.Error("The body comes first, and its name ends in 0.");
            parts.Add(part);
        }
    }

    void ReadGroup(Statement statement, SkeletonOutline skeleton)
    {
        var words = statement.Words();
        var state = words.Choice<EntityState>();
        var groups = states[(int)state].groupInGroupsArray!;
        // A skill group must name a key of the skill table. For other states the number is
        // optional, and 0 means none, which is why several groups may have the id 0.
        var id = state == EntityState.Skill ? content.ReadSkill(words) : words.AtNumber ? words.Integer(min: 1) : 0;
        if (id != 0 && groups.Exists(group => group.groupID == id)) throw words.Error($"This state has a group {id} already.");
        var levels = words.Accept("levels")
            ? new Levels(words.Integer(), words.Integer(), words.Integer())
            : EntityRules.DefaultLevels(state);
        // A group of one motion names its clip on the same line.
        var lines = words.AtEnd ? statement.Children.Select(MotionLine).ToList() : [(statement, words)];
        if (lines.Count == 0) throw words.Error("Expected a clip after this, or 'motion' lines below.");
        var motions = new List<MotionInGroup>();
        foreach (var (at, motionWords) in lines)
        {
            // The count before adding is the motion's index: of three lines, the one read at count
            // 2 is the last.
            var slot = new MotionSlot(id, motions.Count, IsLast: motions.Count == lines.Count - 1, levels);
            motions.Add(new MotionSyntax(content, skeleton, slot).Read(at, motionWords));
            // The group is added only after this loop, so the count is still its own index, by
            // which the airborne phase of a knock is recognized.
            EntityRules.CheckMotion(at, state, groups.Count, levels, motions[^1].currentMotionData);
        }
        groups.Add(new GroupInGroups { groupID = id, groupLevel = levels.Group, motionInGroupList = motions });

        static (Statement, WordReader) MotionLine(Statement line) =>
            line.Keyword == "motion" ? (line, line.Arguments()) : throw line.UnknownKeyword();
    }
}
