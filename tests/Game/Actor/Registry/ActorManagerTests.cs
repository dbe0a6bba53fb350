/*
 * Tests the actor registry and ServerActors, which turns server view lists into registered actors.
 * Most tests create actors through the stage, advance time with stage.Step and then look at the
 * registry's list, at the queue of model requests or at callbacks. Expected counts depend on the
 * frame length and number of frames given to Step, so changing either means working them out
 * again. Where a test needs an actor with a model, it sets IsEntityCreated itself instead of
 * loading one.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Game.Tests;

public sealed class ActorManagerTests : IDisposable
{
    const uint PlayerUid = ActorStage.PlayerUid;

    readonly ActorStage stage = new();

    ActorManager Registry => stage.Registry;

    IEnumerable<uint> Uids => Registry.GetAllActor().Select(actor => actor.GUID);

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The custom text repeats x, which shows whether a second announcement refreshed the
    /// properties as well as the position. The direction (0, 0, -1) corresponds to a facing angle
    /// of 90.
    /// </summary>
    static PActor Describe(uint uid, EActorType type, float x = 5) => new()
    {
        uid = uid,
        actorType = (int)type,
        pos = new PVector3 { x = x },
        dir = new PVector3 { z = -1 },
        props = new PActorPropSet { custom = $"at {x}" },
    };

    /// <summary>
    /// The registry returns the place in the queue, and a negative number for an actor without a
    /// request.
    /// </summary>
    bool IsQueued(Actor actor) => Registry.GetEntityCreateRequest(actor) >= 0;

    /// <summary>
    /// The heading is measured from +z towards +x, so +x has heading 90 and angle 0. The last row
    /// has no horizontal direction and must give 0 rather than -90.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 0, 0)]
    [InlineData(0, 0, 1, -90)]
    [InlineData(-1, 0, 0, 180)]
    [InlineData(0, 0, -1, 90)]
    [InlineData(0, 5, 0, 0)]
    public void Facing_angle_is_the_heading_minus_90(float x, float y, float z, float angle) =>
        Assert.Equal(angle, ServerActors.FacingAngle(new Vector3(x, y, z)), 0.001);

    [Fact]
    public void View_lists_create_move_and_remove_actors_and_skip_bad_entries()
    {
        // The NPC is skipped silently, while the NaN position is reported. This is why exactly one
        // error is expected at the end.
        ServerActors.EnterView(
            [Describe(1, EActorType.Monster), Describe(2, EActorType.Npc), Describe(3, EActorType.Monster, float.NaN)]);
        var monster = Assert.Single(Registry.GetAllActor());
        // The second announcement of actor 1 must update the existing object. The summon is filed
        // under the online players.
        ServerActors.EnterView([Describe(1, EActorType.Monster, 8), Describe(4, EActorType.Summon)]);

        Assert.Same(monster, Registry.GetActorByUID(1));
        Assert.Equal((8, "at 8"), (monster.Pos.X, monster.ActData.CusJsonString));
        Assert.Equal(90, monster.Rotation.ToEuler().Y, 0.01);
        Assert.Equal(4u, Assert.Single(Registry.GetActorsByType(EActorType.OnLinePlayer)).GUID);

        ServerActors.LeaveView([1, 99]);
        Assert.Equal([4u], Uids);
        Assert.True(monster.IsDestroy && !IsQueued(monster));
        Assert.StartsWith("Ignored actor 3", Assert.Single(stage.Game.Errors));
    }

    [Fact]
    public void Only_a_limited_number_of_actors_enters_the_view()
    {
        ServerActors.EnterView([.. Enumerable.Range(1, 10_000).Select(static uid => Describe((uint)uid, EActorType.Snare))]);
        var count = Registry.GetAllActor().Count;
        // Only the order of magnitude is fixed, so the exact limit can be tuned without touching
        // this test.
        Assert.InRange(count, 1000, 9000);
        // With the registry full, a known actor is still updated and only the new uid is turned
        // away.
        ServerActors.EnterView([Describe(1, EActorType.Snare, 8), Describe(10_001, EActorType.Snare)]);
        Assert.Equal((count, 8), (Registry.GetAllActor().Count, Registry.GetActorByUID(1)!.Pos.X));
    }

    [Fact]
    public void Reentry_keeps_announced_actors_and_gives_the_player_its_new_uid()
    {
        var player = stage.AddPlayer();
        var (mount, wing) = (Registry.CreateMount(PlayerUid, 1)!, Registry.CreateWing(PlayerUid, 1)!);
        var previewWing = Registry.CreateWing(stage.Game.App.World.Create("preview"), 1)!;
        var (stays, monster) = (stage.AddOtherPlayer(1), stage.AddMonster(4));
        stage.AddOtherPlayer(2);
        stage.AddOtherPlayer(3);
        player.IsDead = true;

        Registry.OnReenter();
        Assert.True(monster.IsDestroy);
        // The player comes back with uid 3, which another player still holds. That one must give
        // way, and the mount and wing must follow their owner to the new uid.
        Assert.True(ServerActors.EnterPlayer(Describe(3, EActorType.OnLinePlayer)));
        Registry.OnReenter();
        ServerActors.EnterView([Describe(1, EActorType.OnLinePlayer)]);

        // Player 2 was not announced again and is gone. The player now stands last, behind actors
        // that were created after it, so code must not count on finding it first.
        Assert.Equal([mount, wing, previewWing, stays, player], Registry.GetAllActor());
        Assert.Equal((player, mount, wing), (Registry.Player, Registry.GetMountByBelonger(3), Registry.GetWingByBelonger(3)));
        Assert.Equal((3u, 5, false), (player.ActData.GUID, player.Pos.X, player.IsDead));
        Assert.DoesNotContain(Registry.GetAllActor(), actor => actor.IsUnused);
    }

    [Fact]
    public void Player_that_the_server_forgets_to_announce_is_kept()
    {
        stage.AddPlayer();
        Registry.OnReenter();
        // This call removes actors that were not announced since the re-entry. The local player is
        // exempt, and the log mentions it.
        Registry.DestroyUnusedActors();

        Assert.Equal([PlayerUid], Uids);
        Assert.Contains(stage.Game.Lines, line => line.Text.StartsWith("Player is not reusing correctly"));
    }

    [Fact]
    public void Exit_destroys_everything_but_the_wings_of_previews_and_stale_references_do_no_harm()
    {
        var old = stage.AddMonster(1);
        var previewWing = Registry.CreateWing(stage.Game.App.World.Create("preview"), 1)!;
        Registry.OnExit("CHANGE_DUP");
        // The preview's wing leaves the list too, but it is not destroyed, because its scene
        // object is still using it.
        Assert.Empty(Uids);
        Assert.Equal((true, false), (old.IsDestroy, previewWing.IsDestroy));

        var successor = stage.AddMonster(1);
        // The old reference carries the same uid as its successor. Removing by uid alone would
        // take the new monster and its request away.
        Registry.DestroyActor(old);
        Assert.True(Registry.GetActorByUID(1) == successor && IsQueued(successor));
    }

    [Fact]
    public void Loading_waits_for_the_listed_models()
    {
        Registry.StartLoadingCheck();
        var (built, gone) = (stage.AddMonster(1), stage.AddMonster(2));
        // A repeated actor and null must both be accepted without upsetting the progress.
        foreach (var actor in new[] { built, built, gone, null }) Registry.AppendToLoadingCheckList(actor);
        Assert.False(ServerActors.EnterPlayer(Describe(9, EActorType.OnLinePlayer, float.PositiveInfinity)));
        Assert.Equal(0, Registry.CheckLoading());

        ServerActors.EnterPlayer(Describe(9, EActorType.OnLinePlayer));
        // Once the player has entered, the list is closed and later actors no longer extend the
        // loading.
        Assert.False(Registry.AppendToLoadingCheckList(stage.AddMonster(3)));
        built.IsEntityCreated = true;
        Registry.DestroyActor(gone);
        // One listed model is built and the other listed actor is destroyed, which must not block
        // progress. The player still lacks its model, so the result stays below 1.
        Assert.Equal(0.75f, Registry.CheckLoading());
        Registry.StopLoadingCheck();
        Assert.Equal(1, Registry.CheckLoading());
    }

    [Fact]
    public void Queue_starts_one_model_per_interval_and_rotates_refused_requests()
    {
        Registry.SetDisplayEnemies(true);
        Actor[] actors = [Registry.CreateHero(1, null, ActorStage.Center, 0), stage.AddMonster(2), stage.AddMonster(3)];
        actors = [.. actors, stage.AddPlayer()];

        // Select is lazy: the six steps run when ToArray enumerates it below, and a second
        // enumeration would step the game again.
        var queues = Enumerable.Range(0, 6).Select(_ =>
        {
            stage.Step(0.04);
            return string.Join(" ", actors.Where(IsQueued).OrderBy(Registry.GetEntityCreateRequest).Select(actor => actor.GUID));
        });

        // The player was added last but is served first, so it is missing from the start. At 0.12
        // s request 1 is refused and moves to the back, and 2 is started one frame later. Number 3
        // follows after another two frames, at 0.24 s. A refusal therefore does not use up the
        // interval.
        Assert.Equal(["1 2 3", "1 2 3", "2 3 1", "3 1", "3 1", "1"], queues.ToArray());
    }

    [Fact]
    public void Dropped_companion_gets_its_model_back_with_its_owner_but_a_dragon_does_not()
    {
        stage.AddPlayer();
        var owner = stage.AddOtherPlayer(1);
        Actor[] companions =
        [
            Registry.CreatePet(1, 1)!, Registry.CreateFollower(2, 1, null, ActorStage.Center, 0),
            Registry.CreateDragon(3, 1, 1, new Vector3(50), 0),
        ];
        foreach (var companion in companions)
        {
            // Makes each companion look as if it had been built earlier. Its owner has no model,
            // so the update drops the companion's model and must decide whether to ask for a new
            // one.
            Registry.RemoveEntityCreateRequest(companion);
            companion.IsEntityCreated = true;
        }

        stage.Step(1.2);

        Assert.False(owner.IsEntityCreated);
        Assert.Equal([true, true, false], companions.Select(IsQueued));
    }

    [Fact]
    public void Actors_take_turns_even_if_the_player_is_last_in_the_list()
    {
        var updated = new List<int>();
        for (var i = 0; i < 50; i++)
        {
            // The lambda needs its own copy of the index, since a for loop shares one variable
            // among all its rounds.
            var (index, monster) = (i, stage.AddMonster(1000 + (uint)i));
            monster.IsEntityCreated = true;
            monster.aiAgent = new Spy(() => updated.Add(index));
        }
        stage.AddPlayer();

        // At most 20 monsters are updated per frame. The third frame stops at the end of the list
        // with the remaining 10, and the fourth begins again at 0.
        foreach (var (first, count) in new[] { (0, 20), (20, 20), (40, 10), (0, 20) })
        {
            updated.Clear();
            stage.Step();
            Assert.Equal(Enumerable.Range(first, count), updated);
        }
    }

    [Fact]
    public void Actor_without_a_model_updates_twice_a_second_and_only_the_player_reports_idleness()
    {
        var (updates, idleReports) = (0, 0);
        NotificationManager.Instance.AddCommand(NoticeCommand.NOTMOVE_FOR_A_LONGTIME, _ => idleReports++);
        stage.AddMonster(1).aiAgent = new Spy(() => updates++);
        stage.AddPlayer();

        stage.Step(0.13, frames: 500);

        // Half a second takes four frames of 0.13 s, and 500 / 4 = 125 updates. The 65 seconds
        // yield two idle reports from the player; the monster, which does not move either, adds
        // none.
        Assert.Equal((125, 2), (updates, idleReports));
    }

    [Fact]
    public void Steady_frames_allocate_nothing()
    {
        stage.AddCamera();
        stage.AddPlayer();
        Registry.SetDisplayOtherPlayer(true);
        Registry.CreateCountDownActor(1, new Vector3(50), 0, "", int.MaxValue);
        for (uint uid = 1000; uid < 1200; uid += 2) _ = (stage.AddMonster(uid, 50), stage.AddOtherPlayer(uid + 1, 50));
        // Lets lists and caches grow to their working size, so that only steady behaviour is
        // measured.
        stage.Step(frames: 300);

        var allocated = 0L;
        for (var frame = 0; frame < 100; frame++)
        {
            // The engine's own step is kept outside the measurement. Only the registry's two
            // update methods have to run without allocating.
            stage.Game.Step(0.1);
            var before = GC.GetAllocatedBytesForCurrentThread();
            Registry.Update();
            Registry.LateUpdate();
            allocated += GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Assert.Equal(0, allocated);
    }

    [Fact]
    public void Count_down_ends_at_its_server_time()
    {
        // The division drops the fraction of a second, so the end lies more than 2 and at most 3
        // seconds ahead. The frame counts below leave room for that.
        var end = (int)(TimeManager.Instance.NowTime / 1000) + 3;
        var marker = Registry.CreateCountDownActor(1, ActorStage.Center, 0, "Lion", end);
        stage.Step(frames: 19);
        Assert.False(marker.IsDestroy);
        stage.Step(frames: 15);
        Assert.True(marker.IsDestroy);
    }

    [Fact]
    public void Client_uids_wrap_and_skip_those_in_use()
    {
        stage.AddMonster(10000);
        var npcs = Enumerable.Range(0, 500).Select(_ => ActorUIDCreator.GetNPCID()).ToArray();
        // The monster occupies 10000, so counting starts at 10001. The 499th id is 10499, and the
        // next one wraps, skips 10000 again and returns 10001.
        Assert.Equal((10001u, 10499u, 10001u), (npcs[0], npcs[498], npcs[499]));

        // Uses up 499 story ids so that the actor below gets the 500th. LastStoryActor must still
        // find it at that point.
        for (var i = 0; i < 499; i++) ActorUIDCreator.GetStoryActorID();
        Assert.Same(Registry.CreateStroyActor(1), Registry.LastStoryActor);
    }

    [Fact]
    public void Pets_appear_behind_and_in_front_of_a_visible_owner()
    {
        var owner = stage.AddPlayer();
        // The length of 5 does not matter: the pets stand 2 behind and 2 in front, so only the
        // direction counts.
        owner.ToFaceDir = new Vector3(0, 0, 5);
        Assert.Equal((-2, 2), (Registry.CreatePet(PlayerUid, 1)!.Pos.Z, Registry.CreatePet2(PlayerUid, 1)!.Pos.Z));

        owner.IsHideModel = true;
        Assert.Equal((null, null), (Registry.CreatePet(PlayerUid, 1), Registry.CreateWing(5u, 1)));
    }

    [Fact]
    public void Destroyed_owner_dismisses_its_companions_while_it_can_still_be_found()
    {
        var owner = stage.AddOtherPlayer(1);
        owner.ActData.FollowerID = 3;
        owner.dragon = Registry.CreateDragon(2, 1, 1, ActorStage.Center, 0);
        int? seenByHandler = null;
        // Looks the owner up while the message is being handled. The expected -1 means that it is
        // still registered and its follower id is already reset; null would mean that it was
        // removed too early.
        NotificationManager.Instance.AddMessage(ENotificationInfo.FollowerStateChange,
            (_, uid) => seenByHandler = Registry.GetActorByUID((uint)uid!)?.ActData.FollowerID);

        Registry.DestroyActor(owner);

        Assert.Equal(-1, seenByHandler);
        Assert.Empty(Uids);
    }

    [Fact]
    public void Position_moves_the_model_and_rotation_is_read_from_it()
    {
        var actor = stage.AddMonster(1);
        var model = (actor.ActEntity = stage.Game.App.World.Create("model")).Transform;
        actor.Pos = Vector3.One;
        // The zero vector is taken as "no position" and ignored, so actor and model both stay at
        // (1, 1, 1).
        actor.Pos = Vector3.Zero;
        model.Rotation = Rotation.FromYaw(30);

        Assert.Equal((Vector3.One, Vector3.One, model.Rotation), (actor.Pos, model.Position, actor.Rotation));
    }

    [Fact]
    public void Players_on_screen_beyond_the_limit_are_hidden_until_there_is_room()
    {
        stage.AddCamera();
        Registry.UpdateActorModelMaxShowCount(3);
        Actor[] players = [stage.AddPlayer(), stage.AddOtherPlayer(1, 500), .. new uint[] { 2, 3, 4, 5 }.Select(Near)];

        stage.Step();
        // The player, 2 and 3 fill the three places. Player 1 is 500 away, off the screen, and
        // takes no place although it comes earlier in the list.
        Assert.Equal([4u, 5u], Hidden());
        Registry.DestroyActor(2u);
        // The freed place is handed out after a while, not necessarily in the next frame, so the
        // test waits 31 frames.
        stage.Step(frames: 31);
        Assert.Equal([5u], Hidden());

        Actor Near(uint uid) => stage.AddOtherPlayer(uid);
        IEnumerable<uint> Hidden() => players.Where(player => player.IsHideModel).Select(player => player.GUID);
    }

    /// <summary>
    /// Set as an actor's aiAgent, it runs the callback each time the actor is processed, which lets
    /// tests count updates and record their order.
    /// </summary>
    sealed class Spy(Action onUpdate) : AIAgent
    {
        public override void OnProcess() => onUpdate();
    }
}
