/*
 * Checks which actor the target manager locks, selects or offers as the player acts and as scripts
 * and the server send messages. The constructor initialises the manager, adds the player and posts
 * attack mode 1, in which monsters are targets and other players are not. Input then comes through
 * direct calls, posted notifications or serialized network messages, and Update lets the manager
 * choose by itself. The manager is a singleton, so the tests reach it through one static property,
 * while the stage owns the actors and is disposed after each test.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>Taps, the tab key, and the messages of the scripts and the server, on a real registry.</summary>
public sealed class BattleTargetManagerTests : IDisposable
{
    readonly ActorStage stage = new();

    public BattleTargetManagerTests()
    {
        Targets.Init();
        stage.AddPlayer();
        Post(ENotificationInfo.atkmodechange, 1.0);
    }

    static BattleTargetManager Targets => BattleTargetManager.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Tab_visits_bosses_then_monsters_by_distance_and_starts_over()
    {
        AddMonsters(1, 2, 3);
        // Before the first Update there is nothing to move on from, and tab locks nothing.
        Targets.TabChangeLockedTarget();
        Assert.Null(Targets.GetTarget());
        // The first tab leaves the head of the ring, which Update has already taken. Monster 1
        // therefore comes third, and the fourth press wraps round to 2.
        Assert.Equal([2, 3, 1, 2], Tab(4));

        Targets.ClearSelectTarget();
        ((OnLineMonsterData)stage.AddMonster(9, 9).ActData).MonsterType = 3;
        // Monster 9 is the farthest but is a boss, so it heads the ring. The first tab leaves it
        // for 1, and it returns after 3.
        Assert.Equal([1, 2, 3, 9], Tab(4));
    }

    [Fact]
    public void Tab_forgets_old_visits_and_a_dead_hand_pick()
    {
        AddMonsters(1, 2, 3);
        Assert.Equal([2], Tab(1));
        // 51 frames of 0.1 s make 5.1 s, just over the default tab lock time of 5. The visit to 2
        // is then forgotten, and tab goes back to 1 instead of on to 3.
        stage.Game.Step(0.1, frames: 51);
        Assert.Equal([1], Tab(1));

        // The ring has moved on to monster 2 by itself, so tab has to leave that one.
        Targets.ClearSelectTarget();
        Targets.HandSelectLockedTarget(1);
        Targets.GetTarget()!.IsDead = true;
        Assert.Equal([3], Tab(1));
    }

    [Fact]
    public void Tap_locks_enemies_and_only_selects_others()
    {
        var (hare, stranger) = (stage.AddMonster(1), stage.AddOtherPlayer(2));
        var npc = stage.Registry.CreateNPCFL(3, null, ActorStage.Center, 0);
        Assert.Empty(Tap(hare));
        // No actor has this uid. The call must leave the hare locked, which the check after the
        // next tap confirms.
        Targets.HandSelectLockedTarget(404);
        Assert.Equal(["ClickActor2Lua 1|2|1|0"], Tap(stranger));
        // A harmless tap leaves two answers side by side: the hare stays the locked enemy, while
        // the sorted target is the selected stranger.
        Assert.Equal((hare, stranger, stranger), (Targets.LockedTarget, Targets.GetTargetBySort(), Targets.HarmlessTarget));

        Assert.Equal([$"ClickNpc {npc.ActData}"], Tap(npc));
        // Unlike the tap on the stranger, the tap on the NPC also drops the locked enemy.
        Assert.Equal((null, npc), (Targets.GetTarget(), Targets.GetTargetBySort()));

        ((OnLineMonsterData)hare.ActData).MonsterType = 3;
        hare.ActData.MonsterID = 77;
        Assert.Equal(["ClickActor2Lua 3|77"], Tap(hare));
        // Destroying the locked actor has to release it, or the manager would keep a target that
        // is no longer registered.
        stage.Registry.DestroyActor(hare);
        Assert.Null(Targets.GetTarget());

        string[] Tap(Actor actor) => stage.Posts(() =>
        {
            Targets.HandSelectLockedTarget(actor);
            Targets.HandSelectLockedTargetMsg(actor);
        });
    }

    [Fact]
    public void Scripts_change_policy_order_and_mode()
    {
        var (hare, stranger) = (stage.AddMonster(1), stage.AddOtherPlayer(2));
        // The mode arrives as a boxed number, here a long and below a double, and both must be
        // understood. Mode 1 locks the monster and mode 2 the other player.
        Assert.Same(hare, LockAfter(ENotificationInfo.atkmodechange, 1L));
        Assert.Same(stranger, LockAfter(ENotificationInfo.atkmodechange, 2.0));
        // The unreadable x is skipped, and the rest of the list puts the monster first although
        // mode 2 is still on. An empty list brings back the mode's own order.
        Assert.Same(hare, LockAfter(ENotificationInfo.atkPolicychange, "[x, 1, 3]"));
        Assert.Same(stranger, LockAfter(ENotificationInfo.atkPolicychange, "[]"));
        Assert.Same(stranger, LockAfter(ENotificationInfo.atkmodechange, "peace"));
        // The five messages log one error between them, and a mode that is not a number leaves the
        // former mode in force.
        Assert.Single(stage.Game.Errors);

        Post(ENotificationInfo.atkmodechange, 0.0);
        Assert.Null(Targets.GetTargetBySort());
        Post(ENotificationInfo.atkmodechange, 2.0);
        AddMonsters(5, 6);
        // Monsters 1, 5 and 6 are present by now, which agrees with the posted count of 3.
        Assert.Contains("ClickCount2Lua 3", stage.Posts(static () => Post(ENotificationInfo.changeTargetType, 2.0)));
        Targets.Update();
        Assert.Same(hare, Targets.GetTarget());

        static Actor? LockAfter(ENotificationInfo message, object content)
        {
            // Without the clear, a lock left by the previous message could pass for the result of
            // this one.
            Targets.ClearSelectTarget();
            Post(message, content);
            Targets.SetLocketTarget();
            return Targets.LockedTarget;
        }
    }

    [Fact]
    public void Fixed_target_mode_lasts_until_the_role_signs_out()
    {
        var hare = stage.AddMonster(1);
        Post(ENotificationInfo.atkmodechange, (double)EAttackPolicy.force);
        Post(ENotificationInfo.changeTargetType, (double)BattleTargetManager.EFixedTargetType.player);
        // Leaving the scene keeps the fixed type, so the monster is still passed over. ResetRole
        // lifts it, and the next Update picks the monster.
        Targets.LeaveScene();
        Targets.Update();
        Assert.Null(Targets.GetTarget());

        Targets.ResetRole();
        Targets.Update();
        Assert.Same(hare, Targets.GetTarget());
    }

    [Fact]
    public void Constants_replace_the_default_times()
    {
        Assert.Equal((5, 2), (Config.tabLockTime, Config.aiFightChangeTarget));
        stage.SetConstants((83801, "1.5"));
        // The constants are read when this command arrives, so they have to be in place before it.
        // One constant sets both times.
        NotificationManager.Instance.PostCommand(NoticeCommand.LuaTableAllLoaded);
        Assert.Equal((1.5f, 1.5f), (Config.tabLockTime, Config.aiFightChangeTarget));
    }

    [Fact]
    public void New_malice_entries_are_logged_once_and_a_name_cannot_forge_fields()
    {
        var bandit = stage.AddOtherPlayer(2);
        bandit.ActData.PlayerID = 42;
        var entry = new MaliceEle { playerId = 42, nick = "a|1|2", endTime = 5 };
        var push = new AtkMaliceListPush { maliceList = { entry } };
        // The bar separates the fields of the log message, so a bar inside a nick is replaced by
        // its full-width form.
        Assert.Equal(["BattleLog 1|a｜1｜2|5|42"], Receive(EProtocol.AtkMaliceListPush, push));
        // The push already listed this player as an attacker, so the reply adds no log line. The
        // defence list is separate and logs the same player once more below.
        Assert.Empty(Receive(EProtocol.AddAtkMaliceRsp, new AddAtkMaliceRsp { data = entry }));
        Assert.Equal(["BattleLog 0|a｜1｜2|5|42"], Receive(EProtocol.AddDefMaliceRsp, new AddDefMaliceRsp { data = entry }));
        entry.endTime = int.MaxValue;
        Assert.Empty(Receive(EProtocol.AddDefMaliceRsp, new AddDefMaliceRsp { data = entry }));
        Assert.Empty(Receive(EProtocol.AddDefMaliceRsp, new AddDefMaliceRsp()));
        Targets.Update();
        Targets.LeaveScene();
        Targets.Update();
        // In mode 1 a player is no target by himself. It is the malice entry that makes the bandit
        // one, and it outlasts the change of scene.
        Assert.Same(bandit, Targets.GetTarget());

        // An empty push replaces the defence list, and the bandit stops being a target.
        Assert.Empty(Receive(EProtocol.DefMaliceListPush, new DefMaliceListPush()));
        Targets.Update();
        Assert.Null(Targets.GetTarget());

        string[] Receive(EProtocol id, Message message) =>
            stage.Posts(() => NetworkEventManager.Instance.InvokeCallBack((int)id, ProtobufTool.PSerialize(message)));
    }

    [Fact]
    public void Steady_frame_allocates_nothing()
    {
        AddMonsters(1, 2, 3);
        stage.AddOtherPlayer(4);
        Targets.HandSelectLockedTarget(2);
        // Two frames run before the measurement, so that buffers that grow on first use and
        // delegates that are cached do not count.
        RunFrame();
        RunFrame();
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        RunFrame();
        Assert.Equal(allocated, GC.GetAllocatedBytesForCurrentThread());

        static void RunFrame()
        {
            Targets.Update();
            Targets.FindClosestEnemysToPlayer();
        }
    }

    static void Post(ENotificationInfo message, object content) => NotificationManager.Instance.PostMessage(message, content);

    /// <summary>Presses tab once a frame and returns the uids that get locked.</summary>
    static int[] Tab(int presses) => [.. Enumerable.Range(0, presses).Select(static _ =>
    {
        // Update runs before each press, so that tab works from the current target and ring. A
        // press that locks nothing makes the helper throw.
        Targets.Update();
        Targets.TabChangeLockedTarget();
        return (int)Targets.LockedTarget!.GUID;
    })];

    /// <summary>Each monster's uid is also its distance.</summary>
    void AddMonsters(params uint[] uids) => Array.ForEach(uids, uid => stage.AddMonster(uid, uid));
}
