/*
 * Builds entities in code, from motions through groups to states, and attaches bare models that
 * play them without loading anything. Entity gives the full set, and EntityWith swaps the groups
 * of one state. GiveModel creates a skeleton under a model object, or takes a control that is
 * passed in, links it to the actor and starts its loop. Embody does the same for an actor whose
 * own model is still queued in the registry.
 */
using Vorn.Core;
using Vorn.Engine;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Game.Tests;

/// <summary>An entity with the levels of the sample world, and bare models that play it.</summary>
static class MotionContent
{
    public const int SkillID = 1001, OtherSkillID = 1004, ThinkingID = 200;

    /// <summary>Every motion lasts this many seconds and has its key frame halfway.</summary>
    public const float Length = 0.6f;

    /// <summary>
    /// The levels before and after belong to the two sides of the key frame, which lies at 0.3
    /// seconds. Callers that change aniTime later must mind that keyFrameTime keeps its value.
    /// </summary>
    public static MotionInGroup Motion(string name, int before = 0, int after = 0, int id = 0) => new()
    {
        motionID = id,
        currentMotionData = new BaseMotionData
        {
            aniName = name,
            aniTime = Length,
            keyFrameTime = Length / 2,
            beforeLevel = before,
            afterLevel = after,
        },
    };

    public static GroupInGroups Group(int id, int level, params MotionInGroup[] motions) =>
        new() { groupID = id, groupLevel = level, motionInGroupList = [.. motions] };

    /// <summary>
    /// The group type is stored one lower than the enum value; Entity adds the 1 again when it
    /// filters states.
    /// </summary>
    public static GroupsInState State(ECharactorStateECont state, params GroupInGroups[] groups) =>
        new() { groupType = (int)state - 1, groupInGroupsArray = [.. groups] };

    /// <summary>
    /// States named in the argument are left out, which lets a test see an actor without them.
    /// </summary>
    public static EntityVO Entity(params ECharactorStateECont[] without)
    {
        // This one group object fills the first seven idle places, so changing it changes them
        // all. The sitting group follows at index 7 with its own id.
        var idle = Group(0, 2, Motion("idle"));
        // The three move groups and the three knock groups share group id 0, so only their index
        // tells them apart. The knock groups are also one object repeated.
        GroupsInState[] states =
        [
            State(BornState, Group(0, 2, Motion("born"))),
            State(IdleState, [.. Enumerable.Repeat(idle, 7), Group(ThinkingID, 2, Motion("idle_sit"))]),
            State(MoveState, [.. "run runrider rush".Split(' ').Select(name => Group(0, 2, Motion(name, 2, 2)))]),
            State(HitState, Group(0, 1, Motion("hit", 1, 1))),
            State(SkillState, Group(SkillID, 3, Motion("attack", 4, 2)), Group(OtherSkillID, 3, Motion("whirl", 10, 10))),
            State(DieState, Group(0, 9, Motion("die", 9, 9))),
            State(CheerState, Group(0, 2, Motion("cheer"))),
            State(FunState, Group(0, 2, Motion("fun", 1, 1))),
            State(KnockState, [.. Enumerable.Repeat(Group(0, 5, Motion("knock", 5, 5)), 3)]),
            State(StandState, Group(0, 5, Motion("stand", 5, 5))),
        ];
        var kept = states.Where(state => !without.Contains((ECharactorStateECont)(state.groupType + 1)));
        return new EntityVO { entityID = 1, groupsInStateArray = [.. kept] };
    }

    /// <summary>Returns the <see cref="Entity"/> with other groups for one state.</summary>
    public static EntityVO EntityWith(ECharactorStateECont state, params GroupInGroups[] groups)
    {
        // The state is removed before it is added again, so it occurs once, at the end of the
        // array.
        var entity = Entity(without: state);
        entity.groupsInStateArray = [.. entity.groupsInStateArray!, State(state, groups)];
        return entity;
    }

    /// <summary>Gives a registered actor a bare model instead of the one that the registry has queued.</summary>
    public static Actor Embody(Actor actor, EntityVO? entity = null)
    {
        // Done first, so that no queued build remains that could replace the bare model.
        ActorManager.Instance.RemoveEntityCreateRequest(actor);
        GiveModel(actor, entity);
        return actor;
    }

    /// <param name="pooled">A state control that served another actor before.</param>
    public static ActorStateControl GiveModel(Actor actor, EntityVO? entity = null, ActorStateControl? pooled = null)
    {
        // A control passed in must sit on an object with a parent, because the parent becomes the
        // actor's entity and the control's own object the inner body.
        var control = pooled ?? NewModel();
        actor.ActEntity = control.Transform.Parent!.Object;
        actor.InnerGO = control.Object;
        actor.ActStateControl = control;
        actor.IsEntityCreated = true;
        // Makes the attack speed equal to its base value.
        actor.ActData.AttackSpeed = actor.ActData.BaseAttackSpeed;
        // The actor's links are all set by now, so Init can reach its model through the actor; the
        // loop starts only after that.
        control.Init(actor, entity ?? Entity());
        control.StartLoop();
        return control;
    }

    /// <summary>
    /// Two nested objects are needed so that the inner one can be moved relative to the outer.
    /// </summary>
    static ActorStateControl NewModel()
    {
        var skeleton = App.Current.World.Create("skeleton");
        skeleton.Transform.SetParent(App.Current.World.Create("model").Transform);
        return skeleton.Add<ActorStateControl>();
    }
}
