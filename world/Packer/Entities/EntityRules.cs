using Vorn.Core;

namespace Vorn.Packing;

/// <summary>The character states, in the order of <see cref="EntityVO.groupsInStateArray"/>.</summary>
enum EntityState { Born, Idle, Move, Hit, Dizzy, Skill, Story, Die, Cheer, Fun, Knock, Stand }

/// <summary>How the game uses an entity, which decides the states that it must have.</summary>
enum EntityRole { Player, Monster, Companion, Dragon, Npc, Model }

/// <summary>A group interrupts a motion if <paramref name="Group"/> is at least the motion's current level.</summary>
readonly record struct Levels(int Group, int Before, int After);

/// <summary>What the state machine expects of an entity. At run time, breaking these rules freezes a pose silently.</summary>
static class EntityRules
{
    const int KnockPhases = 3, AirbornePhase = 1;

    /// <summary>The seconds for which a killed body is flung; it only flies while its motion plays.</summary>
    const float FlingTime = 0.4f;

    // The game picks idle and move groups by index: on foot, riding, winged and so on.
    static readonly Dictionary<EntityRole, (EntityState State, int Groups)[]> Required = new()
    {
        [EntityRole.Player] =
        [
            (EntityState.Idle, 8), (EntityState.Move, 4), (EntityState.Hit, 1), (EntityState.Skill, 1), (EntityState.Die, 1),
            (EntityState.Knock, KnockPhases),
        ],
        [EntityRole.Monster] =
            [(EntityState.Idle, 1), (EntityState.Move, 1), (EntityState.Hit, 1), (EntityState.Skill, 1), (EntityState.Die, 1)],
        [EntityRole.Companion] = [(EntityState.Idle, 1), (EntityState.Move, 1), (EntityState.Skill, 1)],
        [EntityRole.Dragon] = [(EntityState.Idle, 1), (EntityState.Skill, 1)],
        [EntityRole.Npc] = [(EntityState.Idle, 1), (EntityState.Move, 1)],
        [EntityRole.Model] = [],
    };

    public static Levels DefaultLevels(EntityState state) => state switch
    {
        EntityState.Idle => new(2, 0, 0),
        EntityState.Move => new(2, 2, 2),
        // Lower than Move: a simulated hit must not halt an actor that the server keeps moving.
        EntityState.Hit => new(1, 1, 1),
        EntityState.Skill => new(3, 4, 2),
        EntityState.Dizzy or EntityState.Knock or EntityState.Stand => new(5, 5, 5),
        EntityState.Die => new(9, 9, 9),
        _ => new(2, 1, 1),
    };

    /// <param name="index">The group's index in its state.</param>
    public static void CheckMotion(Statement at, EntityState state, int index, Levels levels, BaseMotionData motion)
    {
        var waitsForEnd = state is EntityState.Hit or EntityState.Skill or EntityState.Stand
            || (state == EntityState.Knock && index != AirbornePhase);
        if (waitsForEnd && motion.Loops)
        {
            throw at.Error($"The game loops '{motion.aniName}' because of its name, so this state would never end.");
        }
        if (state == EntityState.Skill && levels.Before <= levels.Group)
        {
            throw at.Error("The level before the key frame must exceed the group's, or each skill cuts off the previous one.");
        }
        if (state == EntityState.Die && motion.aniTime < FlingTime)
        {
            throw at.Error($"'{motion.aniName}' must last at least {FlingTime} s, or a flung body stops in the air.");
        }
    }

    public static void CheckEntity(Statement at, EntityRole role, EntityVO entity, SkeletonOutline skeleton)
    {
        foreach (var (state, groups) in Required[role]) Expect(state, groups, $"The role {role}");
        if (Count(EntityState.Knock) > 0)
        {
            Expect(EntityState.Knock, KnockPhases, "Being knocked up");
            Expect(EntityState.Stand, 1, "Being knocked up");
        }
        if (Count(EntityState.Hit) > 0 && !skeleton.Bones.Contains(BindArtEffectVO.DefaultBone))
        {
            throw at.Error($"Skeleton '{skeleton.Name}' has no bone '{BindArtEffectVO.DefaultBone}' for hit effects.");
        }
        if (entity.partNames is not { Count: > 0 }) throw at.Error("An entity needs 'parts'.");
        var cameras = entity.previewCamArray!.Length;
        if (cameras != 2 && (cameras != 0 || role == EntityRole.Player))
        {
            throw at.Error("Previews need two cameras, the near one first.");
        }

        int Count(EntityState state) => entity.groupsInStateArray![(int)state].groupInGroupsArray!.Count;

        void Expect(EntityState state, int groups, string subject)
        {
            if (Count(state) >= groups) return;
            throw at.Error($"{subject} needs {groups} '{state.ToString().ToLowerInvariant()}', found {Count(state)}.");
        }
    }
}
