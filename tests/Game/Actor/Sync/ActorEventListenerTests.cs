/*
 * Tests how server messages and notices change actors, the own player and the stored user data.
 * The constructor places one other player at Home. Deliver serialises a message and runs the
 * registered network callback at once; the motion tests then step the stage and compare positions
 * or states. East gives a position on the x axis relative to Home, so the numbers in a test are
 * metres from where the actor starts. The managers are singletons shared with the stage, which is
 * built anew for each test and disposed after it.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.Protocol;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Game.Tests;

public sealed class ActorEventListenerTests : IDisposable
{
    const uint Other = 200, Unknown = 999;
    const int LeapID = 1009;

    static readonly Vector3 Home = new(-8, 1, 8);

    /// <summary>
    /// LeapID gets a dash speed here, which makes its caster travel. The test of casts that are not
    /// shown relies on that.
    /// </summary>
    readonly ControlStage stage =
        new(new SkillSumEContCS_Assemble { skillSumEContCSList = { new() { id = LeapID, dashspeed = 1000 } } });
    readonly Actor other;

    public ActorEventListenerTests()
    {
        other = stage.AddOtherPlayer(Other, Home);
        stage.Step();
    }

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(7.9f, true, 0)]
    [InlineData(8, true, 8)]
    [InlineData(2, false, 2)]
    public void Move_starts_where_the_actor_is_unless_the_server_disagrees_too_much(float error, bool smooth, float jump)
    {
        // With smoothing on, an error of 7.9 m leaves the actor at Home, and one of 8 m moves it
        // to the server's start position. With smoothing off, even 2 m is corrected at once. All
        // three cases end at the same destination, 12 m east.
        ActorManager.enableSmoothMovement = smooth;
        Deliver(new StartMoveRsp { uid = Other, pos = East(error), des = East(12) });
        stage.Step();
        other.AssertAt(Home + new Vector3(jump, 0, 0), 0.2f);
        Assert.True(other.IsStartMove);
        stage.Step(3);
        other.AssertAt(Home + new Vector3(12, 0, 0));
    }

    [Theory]
    [InlineData(0.49f, IdleState)]
    [InlineData(0.5f, MoveState)]
    public void Stop_snaps_a_short_way_and_walks_a_longer_one(float error, ECharactorStateECont expected)
    {
        // Set by hand, so that the check below proves that the stop message clears the flag even
        // when the actor still has to walk the last 0.5 m.
        other.IsStartMove = true;
        Deliver(new StopMoveRsp { uid = Other, pos = East(error) });
        stage.Step();
        Assert.Equal((expected, false), (other.State(), other.IsStartMove));
        stage.Step(1);
        other.AssertAt(Home + new Vector3(error, 0, 0));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Rush_moves_a_monster_at_the_given_speed(bool hasModel)
    {
        var monster = ActorManager.Instance.CreateMonster(Other + 1, null, Home, 0);
        ActorManager.Instance.RemoveEntityCreateRequest(monster);
        var onlyRuns = MotionContent.EntityWith(MoveState, MotionContent.Group(0, 2, MotionContent.Motion("run", 2, 2)));
        if (hasModel) MotionContent.GiveModel(monster, onlyRuns);

        Deliver(new SyncRushRsp { uid = monster.GUID, pos = East(0), des = East(9), speed = 10 });
        // At speed 10 the 9 m take 0.9 s. Below 6 the monster would still be on its way after 1.5
        // s.
        stage.Step(1.5f);

        monster.AssertAt(Home + new Vector3(9, 0, 0));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Walk_ends_without_a_stop_message(bool hasModel)
    {
        if (!hasModel) RemoveModel();
        Deliver(new StartMoveRsp { uid = Other, pos = East(0), des = East(3) });
        stage.Step(0.3f);
        Assert.True(other.IsStartMove);
        stage.Step(2);
        Assert.False(other.IsStartMove);
        other.AssertAt(Home + new Vector3(3, 0, 0));
    }

    [Fact]
    public void Walk_stop_and_rush_end_a_cast_that_still_plays()
    {
        // Relies on the order in Motions: the first three are the walk, the stop and the rush, all
        // ending 3 m east. Each round first casts again, so that there is a running skill to
        // interrupt.
        foreach (var motion in Motions(Other, East(3))[..3])
        {
            Deliver(new SyncCastSkillRsp { uid = Other, pos = East(0), dir = East(0), skillId = MotionContent.SkillID });
            stage.Step(0.1f);
            Assert.Equal(SkillState, other.State());
            Deliver(motion);
            stage.Step(1);
            other.AssertAt(Home + new Vector3(3, 0, 0));
        }
    }

    [Theory]
    [InlineData(true, LeapID, 5)]
    [InlineData(false, LeapID, 5)]
    [InlineData(true, MotionContent.SkillID, 1)]
    public void Player_whose_cast_is_not_shown_stands_where_it_ends(bool hasModel, int skill, float expected)
    {
        other.IsHideModel = hasModel;
        if (!hasModel) RemoveModel();
        Deliver(new StartMoveRsp { uid = Other, pos = East(0), des = East(9) });
        stage.Step(0.1f);
        // An offset, not a position, so Home is not added. The leap starts at 1 and ends at 1 + 4
        // = 5, while the other skill leaves the player at the cast position, 1. Neither case
        // reaches 9, so the cast also ends the walk.
        var leap = ProtobufTool.ChangeVector3ToPVector3(new Vector3(4, 0, 0));
        Deliver(new SyncCastSkillRsp { uid = Other, pos = East(1), dir = leap, skillId = skill });
        stage.Step(2);
        other.AssertAt(Home + new Vector3(expected, 0, 0));
    }

    [Fact]
    public void Own_player_ignores_echoes_but_is_put_back_by_the_server()
    {
        // The slice takes the walk, stop, rush and cast. SetIdleRsp is the fifth entry of Motions,
        // and unlike those four it moves the own player.
        foreach (var echo in Motions(MapStage.PlayerUid, East(1))[..4]) Deliver(echo);
        Assert.True(stage.Player.ActKeyFrameQueue.IsEmpty);
        Deliver(new SetIdleRsp { uid = MapStage.PlayerUid, pos = East(1) });
        stage.Step();
        stage.Player.AssertAt(Home + Vector3.UnitX);
    }

    [Theory]
    [InlineData(Unknown, 1, 0)]
    [InlineData(Other, float.NaN, 1)]
    [InlineData(Other, float.PositiveInfinity, 1)]
    public void Unknown_actors_and_broken_positions_do_no_harm(uint uid, float x, int errorsPerMessage)
    {
        foreach (var message in Motions(uid, East(x)))
        {
            // Clearing the log makes the count apply to one message. The rush and the cast carry
            // the broken value in two fields and still log one error, and an unknown uid logs
            // none.
            stage.Maps.Game.Stage.Lines.Clear();
            Deliver(message);
            Assert.Equal(errorsPerMessage, stage.Maps.Game.Stage.Errors.Count());
            stage.Step(0.2f);
            other.AssertAt(Home);
        }
    }

    [Fact]
    public void Death_and_revival_are_announced_for_the_own_player_only()
    {
        stage.Maps.Game.Watch(NoticeCommand.PlayerDie, NoticeCommand.PlayerRelive);
        stage.Maps.Game.Commands.Clear();
        foreach (var actor in (Actor[])[other, stage.Player])
        {
            var pos = actor.Pos;
            // The position in the death message is not applied, and the revival has none, so the
            // actor stays at pos throughout.
            stage.Maps.Receive(new SyncActorDieRsp { uid = actor.GUID, pos = East(3) });
            Assert.Equal(DieState, actor.State());
            stage.Maps.Receive(new SyncActorReliveRsp { uid = actor.GUID });
            Assert.Equal(IdleState, actor.State());
            actor.AssertAt(pos);
        }
        Assert.Equal([NoticeCommand.PlayerDie, NoticeCommand.PlayerRelive], stage.Maps.Game.Commands);
    }

    [Theory]
    [InlineData(5, false, true)]
    [InlineData(0, false, false)]
    [InlineData(5, true, false)]
    public void Only_real_damage_to_a_standing_player_queues_a_hurt(long damage, bool isMoving, bool flinches)
    {
        stage.Player.IsStartMove = isMoving;
        var message = new SyncActorDamageRsp();
        // The unknown uid comes first, so the test also fails if a missing actor stops the rest of
        // the list from being handled.
        message.actorDamages.AddRange(new[] { Unknown, Other, MapStage.PlayerUid }
            .Select(uid => new PActorDamageList { uid = uid, damageList = { new() { damage = damage } } }));
        Deliver(message);
        Assert.Equal((flinches, true), (!stage.Player.ActKeyFrameQueue.IsEmpty, other.ActKeyFrameQueue.IsEmpty));
    }

    [Theory]
    [InlineData(EdupTypeECont.Outdoor, true)]
    [InlineData(EdupTypeECont.Robot, false)]
    public void Property_update_reaches_the_actor_except_in_a_robot_fight(EdupTypeECont map, bool applied)
    {
        LevelManager.Instance.CurDupType = map;
        var message = new SyncActorPropRsp();
        var props = new PActorPropSet { fighterProp = new PFighterProp { mountId = 3 } };
        message.updateList.AddRange(new[] { Unknown, Other }.Select(uid => new PActorPropUpdate { uid = uid, props = props }));
        Deliver(message);
        Assert.Equal(applied, other.IsOnRider);
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(5, 0)]
    public void Only_a_granted_mount_request_changes_the_riding_flag(int errCode, int granted)
    {
        // Granted (0): mounting turns 0 into 1, and dismounting turns 1 into 0. Refused (5): the
        // flag keeps its 0, and later the 1 set by hand, which is 1 - granted.
        Deliver(new RideMountRsp { errCode = errCode });
        Assert.Equal(granted, GameSetting.GetRideState());
        GameSetting.SetRideState(1);
        Deliver(new DownMountRsp { errCode = errCode });
        Assert.Equal(1 - granted, GameSetting.GetRideState());
    }

    [Fact]
    public void Role_changes_are_stored_and_announced_once()
    {
        string[] expected = [NoticeCommand.PlayerLevelUp, NoticeCommand.PlayerTitleUp, NoticeCommand.PlayerSexChange];
        stage.Maps.Game.Watch([.. expected, NoticeCommand.PlayerNameChange]);
        stage.Maps.Game.Commands.Clear();
        // The second round repeats the same values, so it must announce nothing. PlayerNameChange
        // is watched but not expected, because the refused name must leave no trace.
        for (var i = 0; i < 2; i++)
        {
            Deliver(new AddExpRsp { level = 12, exp = 40 });
            Deliver(new TitleUpLevelRsp { titleId = 3 });
            Deliver(new RoleSexChangedRsp { sex = 2 });
            Deliver(new ChangeNameRsp { errCode = 1, nowName = "refused" });
        }
        var user = UserDataManager.Instance;
        Assert.Equal((12, 40, 3, 2), (user.Level, user.Exp, user.title, user.Sex));
        Assert.NotEqual("refused", user.NickName);
        Assert.Equal(expected, stage.Maps.Game.Commands);
    }

    [Fact]
    public void Vip_notices_claim_the_free_honour_and_survive_a_broken_level()
    {
        stage.Player.ActData.vipLevel = 10;
        NotificationManager.Instance.PostMessage(ENotificationInfo.FirstRechargeStatusRsp, "0");
        NotificationManager.Instance.PostMessage(ENotificationInfo.SVipInfoChangeRsp, "4");
        // Text that is not a number must leave the level at 4. The three notices together send a
        // single honour request.
        NotificationManager.Instance.PostMessage(ENotificationInfo.SVipInfoChangeRsp, "four");

        Assert.Equal(Config.specialTitleId, Assert.Single(ActorManager.Instance.FreeVipHonorList!).honorId);
        Assert.Single(stage.Sent<AddHonorRecordReq>());
        Assert.Equal(4, ActorManager.Instance.PlayerSvipLvl);
    }

    [Fact]
    public void Destroy_removes_only_the_listeners_own_handlers()
    {
        var posts = 0;
        NotificationManager.Instance.AddMessage(ENotificationInfo.DupPropCount, (_, _) => posts++);
        // Shares the managers with the listener that is already registered. A count of 1 shows
        // that the second listener no longer posts, and IsBagFull shows that the first still
        // reacts.
        var second = new ActorEventListener();
        second.Init();
        second.Destroy();
        Deliver(new DupPropUpdateRsp { prop = new PDupProp() });
        NotificationManager.Instance.PostCommand(NoticeCommand.BAG_FULL);
        Assert.Equal((1, true), (posts, stage.Player.IsBagFull));
    }

    static PVector3 East(float metres) => ProtobufTool.ChangeVector3ToPVector3(Home + new Vector3(metres, 0, 0));

    /// <summary>Every message that carries a position. The first four echo what a player predicts.</summary>
    static Message[] Motions(uint uid, PVector3 pos) =>
    [
        new StartMoveRsp { uid = uid, pos = East(0), des = pos },
        new StopMoveRsp { uid = uid, pos = pos },
        new SyncRushRsp { uid = uid, pos = pos, des = pos },
        new SyncCastSkillRsp { uid = uid, pos = pos, dir = pos, skillId = MotionContent.SkillID },
        new SetIdleRsp { uid = uid, pos = pos },
        new StartStandRsp { uid = uid, pos = pos },
        new StartKnockRsp { uid = uid, pos = East(0), dir = East(0), endPos = pos },
        new SyncActorReliveRsp { uid = uid, pos = pos },
    ];

    /// <summary>
    /// The name of the message class must equal an EProtocol member, because Enum.Parse finds the
    /// id by it and throws otherwise.
    /// </summary>
    static void Deliver(Message message) => NetworkEventManager.Instance.InvokeCallBack(
        (int)Enum.Parse<EProtocol>(message.GetType().Name), ProtobufTool.PSerialize(message));

    void RemoveModel()
    {
        other.IsEntityCreated = false;
        other.ActStateControl = null;
    }
}
