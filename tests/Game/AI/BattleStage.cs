using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Protocol;
using static Vorn.Game.Tests.MotionContent;

namespace Vorn.Game.Tests;

/// <summary>A <see cref="ControlStage"/> whose player has an AI agent and four skills. The server never responds.</summary>
sealed class BattleStage : IDisposable
{
    /// <summary>A combo of two blows, an area skill with a cooldown, a heal without a motion, and a dash.</summary>
    public const int Cut = 1001, Whirl = 1004, Heal = 1003, Leap = 1002;

    public const int CutSlot = 0, WhirlSlot = 1, HealSlot = 2, EmptySlot = 3;
    public const float Reach = 2, WhirlCooldown = 6, LeapDistance = 3;

    const uint Career = 1, TravelDistanceConstant = 50956;

    readonly ControlStage control;
    uint nextUid = 200;

    /// <param name="autoSkills">The automatic battle's priority list.</param>
    /// <param name="travelDistance">A cast at a monster farther than this many metres starts a travel.</param>
    /// <param name="patrols">The map has one patrol point, at the control stage's node.</param>
    public BattleStage(string autoSkills = "[[1001]]", int travelDistance = 12, bool patrols = false)
    {
        var patrol = new PatrolECont { id = 1, mapId = MapStage.Valley, virtualPointId = ControlStage.Node };
        control = new ControlStage(
            SkillRows(),
            new AutoFightECont_Assemble { autoFightEContList = { new() { id = Career, skillIndex = autoSkills } } },
            new CharactorBaseInfoECont_Assemble
            {
                charactorBaseInfoEContList = { new() { id = Career, entityID = Career, extraSkill = $"[{Heal}]" } },
            },
            new ConstECont_Assemble { constEContList = { new() { id = TravelDistanceConstant, content = $"{travelDistance}" } } },
            patrols ? new PatrolECont_Assemble { patrolEContList = { patrol } } : new PatrolECont_Assemble());
        Shared.Of<ScriptTables>().Text = (_, id) =>
        {
            ShownTexts.Add(id);
            return "";
        };

        Player.ActData.TypeID = (int)Career;
        Player.ActData.EntityID = Career;
        UserDataManager.Instance.roleType = (int)Career;
        GiveModel(Player, Fighter());
        var skills = SkillsOnPlayerManager.Instance;
        skills.UpdateUnlockSkills([Cut, Whirl, Heal, Leap]);
        skills.SetSingleSkillID(WhirlSlot, Whirl);
        skills.SetSingleSkillID(HealSlot, Heal);
        Player.aiAgent = Agent = new PlayerAIAgent(Player);
        Input.ChangeModel(EPlayerInputModel.OnLineBattle);
        NotificationManager.Instance.PostMessage(ENotificationInfo.atkmodechange, (double)EAttackPolicy.peace);
        Step();
    }

    public MapStage Maps => control.Maps;

    public Actor Player => control.Player;

    public PlayerAIAgent Agent { get; }

    public PlayerIToAController Input => PlayerIToAController.Instance;

    /// <summary>The ids of the texts that were looked up, which is how a warning shows here.</summary>
    public List<int> ShownTexts { get; } = [];

    public CastSkillReq[] Casts => Sent<CastSkillReq>();

    /// <summary>Returns the point that many metres north of the player's start; the way there is free.</summary>
    public static Vector3 Ahead(float distance) => ControlStage.Start + (Vector3.UnitZ * distance);

    public Actor AddMonster(Vector3 pos)
    {
        var monster = Embody(ActorManager.Instance.CreateMonster(nextUid++, null, pos, 0));
        Step();
        return monster;
    }

    public Actor AddOtherPlayer(Vector3 pos) => control.AddOtherPlayer(nextUid++, pos);

    /// <summary>Rebuilds the player as a morph whose model has only the basic attack, or in its own shape.</summary>
    public void Morph(bool isMorphed)
    {
        var task = Player.transTask ??= new TransformTask();
        task.SetTargetID(Career);
        task.state = isMorphed ? TransformTask.ETransTaskState.TransFinish : TransformTask.ETransTaskState.Wait;
        var fox = EntityWith(ECharactorStateECont.SkillState, Group(Cut, 3, Motion("bite", 4, 2)));
        GiveModel(Player, isMorphed ? fox : Fighter());
        Agent.UpdateData(Player);
        if (isMorphed) SkillsOnPlayerManager.Instance.UpdateSkillsInTransState();
    }

    /// <param name="dropper">The item flies from this actor; null for an item that already lies there.</param>
    public Actor AddDrop(Vector3 pos, Actor? dropper = null)
    {
        var drop = ActorManager.Instance.CreateItem(nextUid++, null, pos, 0);
        ActorManager.Instance.RemoveEntityCreateRequest(drop);
        var item = App.Current.World.Create("drop").Add<ItemStateControl>();
        drop.ActData.DroperUid = dropper?.GUID ?? 0;
        drop.ActStateControl = item;
        drop.IsEntityCreated = true;
        if (dropper != null) item.ItemBorn(drop);
        else item.ItemStatic(drop);
        return drop;
    }

    public void Step(float seconds = 1 / 60f) => control.Step(seconds);

    public void StepUntil(Func<bool> condition) => control.StepUntil(condition);

    public T[] Sent<T>(EProtocol? id = null) where T : Message, new() => control.Sent<T>(id);

    public void Dispose() => control.Dispose();

    static EntityVO Fighter()
    {
        var followUp = new MotionLogicPair
        {
            condition = new MotionCondition { conditionType = EMotionConditionType.Normal, parm = [0.15f, 0.15f] },
            cause = new MotionCause { toPlayGroupID = Cut, toPlaySkillID = 2, motionCauseTime = EMotionCauseTime.AfterKeyTime },
        };
        var skills = State(ECharactorStateECont.SkillState,
            Group(Cut, 3, Motion("cut", 4, 2, id: 1) with { logicPair = [followUp] }, Motion("chop", 4, 2, id: 2)),
            Group(Whirl, 3, Motion("whirl", 4, 2)),
            Group(Leap, 3, Motion("leap", 4, 4)));
        var others = Entity(without: ECharactorStateECont.SkillState).groupsInStateArray!;
        return new EntityVO { entityID = 2, groupsInStateArray = [.. others, skills] };
    }

    static SkillSumEContCS_Assemble SkillRows() => new()
    {
        skillSumEContCSList =
        {
            new() { id = Cut, type = 1, castDist = Reach, needTarget = 1 },
            new() { id = Whirl, type = 1, castDist = Reach, needTarget = 1, cd = WhirlCooldown },
            new() { id = Heal, type = 1, needTarget = 2 },
            new() { id = Leap, type = 2, entityID = Career, cd = 8, dashspeed = 1000, dashdist = LeapDistance },
        },
    };
}
