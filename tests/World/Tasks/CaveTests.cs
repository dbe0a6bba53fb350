/*
 * Plays the cave's course and checks it from both sides, with reconnects, a skipped story and a
 * client that stays silent. Enter joins Mira and changes to the cave, and EnterBoarsHall goes on
 * from there to the boars with the creatures' brains removed. Both must run before Client, Visit
 * or Phase is used. Visit and Phase read the server, while Player and HasWall read the client, so
 * a test can see the two disagree while the connection is down. One stage serves a test and is
 * disposed after it.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Server;
using Vorn.UI;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>The cave's course, from the story at its entrance to the way out.</summary>
public sealed class CaveTests : IDisposable
{
    const int StoryNode = 60, WallNode = 61, BoarSpawn = 50, BeforeGate = 3;
    /// <summary>
    /// Ids of the course's phases in the order they are reached. A course starts at 201 and
    /// advances one by one to 208.
    /// </summary>
    const int StoryPhase = 201, BoarPhase = 203, LionPhase = 207, LastPhase = 208;

    readonly WorldStage stage = new(static settings => settings with { Bots = 0 });

    GameClient Client { get; set; } = null!;

    /// <summary>
    /// Looked up at each use, so it follows Mira from one map to the next. Phase also needs the
    /// visit to have a course, as it has in the cave.
    /// </summary>
    Visit Visit => stage.Server.Player("Mira").Visit!;

    int Phase => Visit.Course!.Phase.Id;

    static Actor Player => ActorManager.Instance.Player!;

    static bool HasWall => App.Current.World.Find("BlockWall") != null;

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Automatic_battle_plays_the_whole_course(int career)
    {
        Enter(career);
        var simulation = stage.Simulation;
        var (cleared, phases) = (new List<int>(), new List<int>());
        simulation.Courses.Cleared += (_, map) => cleared.Add(map);
        // Level 3, as after the first tasks. Automatic battle doesn't dodge, so the lion may win a round.
        simulation.Experience.Give(stage.Server.Player("Mira"), 220);
        // Subscribed after entering, so the list of phases begins with 202 and not with the
        // story's 201.
        Visit.Course!.Advanced += () => phases.Add(Phase);

        stage.StepUntil(() => Phase != StoryPhase, seconds: 7);
        stage.Wait(0.3);
        Client.Tap("skill_bar", "auto");
        // Runs until the last phase, and revives the player on the spot after a death. The counter
        // is 0 at the first death, so four deaths are accepted and the fifth fails.
        for (var deaths = 0; ; deaths++)
        {
            stage.StepUntil(() => Phase == LastPhase || Player.IsDead);
            if (Phase == LastPhase) break;
            Assert.InRange(deaths, 0, 3);
            stage.Wait(1.5);
            Client.Await<SyncActorReliveRsp>(() => Client.Tap("revival_view", "here"));
            stage.Wait(0.5);
        }
        Client.WaitForPanel("dungeon_result");

        Assert.Equal([202, 203, 204, 205, 206, 207, 208], phases);
        Assert.EndsWith("Defeated 3", Panels.Read("dungeon_result", "summary"));
        Assert.Equal("2", Panels.Read("dungeon_result", "count_1"));
        Assert.True(Assert.Single(ActorManager.Instance.GetActorsByType(EActorType.CountDown)).IsEntityCreated);
        Assert.InRange(BossManager.Instance.GetRefreshTime(1), 55, 60);

        // One player leaves, and the other is put out when the time is up.
        if (career == 1) Client.Tap("dungeon_result", "leave");
        Client.StepUntil(static () => LevelManager.Instance is { CurrentDupID: Valley, IsRunning: true }, career == 1 ? 5 : 65);
        Assert.Equal([Cave], cleared);
        Assert.False(StaticModuleFunc.IsAIActive());
        Client.StepUntil(static () => Panels.Find("dungeon_result") is null, seconds: 2);
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Skipping_the_story_reports_it_once_and_gives_the_camera_and_the_controls_back()
    {
        Enter();
        stage.Wait(2.5);
        var camera = CamManager.Instance.MainCam!.Transform;
        // While the story plays, the camera stands far ahead of the player instead of behind it,
        // and the W key moves nobody.
        Assert.True(camera.Position.Z > Player.Pos.Z + 10);
        Assert.Equal(0, Walk(Key.W, 0.3), 0.01f);

        var answers = new List<DupFinishNodeRsp>();
        // Collects the answers from before the skip, so that a second report would show up as a
        // second entry.
        Client.On<DupFinishNodeRsp>(answers.Add);
        // The position is noted because the button is gone after the first tap. The later tap then
        // hits the bare spot, where it must neither report again nor make the player walk.
        var (button, start) = (Panels.Bounds("story_view", "skip").Center, Player.Pos);
        Client.Tap(button.X, button.Y);
        Assert.False(StoryManager.Instance.IsPlaying());
        StaticModuleFunc.StopStory();
        stage.Wait(0.2);
        Client.Tap(button.X, button.Y);
        stage.Wait(4);
        Assert.Equal(0, Vector3.Distance(start, Player.Pos), 0.01f);

        // The server refuses a second report.
        Assert.Equal([(StoryNode, 0)], answers.Select(static answer => (answer.nodeId, answer.errCode)));
        Assert.Null(camera.Parent);
        var feet = CamManager.Instance.MainCam.WorldToViewport(Player.Pos);
        Assert.Equal(0, Vector2.Distance(new Vector2(0.5f, 0.43f), feet.Xy()), 0.1f);
        Assert.True(UIRoot.Instance.UICam.Enabled);
        Assert.Empty(ActorManager.Instance.GetActorsByType(EActorType.Story));
        Assert.True(Walk(Key.W, 0.3) > 1);
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Reconnect_during_the_story_leaves_it_its_actors_the_camera_and_the_controls()
    {
        Enter();
        stage.Wait(2.5);
        // The cast is sorted, so a different order of actors after the reconnect doesn't count as
        // a difference.
        var actors = Cast();
        // At once: the story would end before the heartbeat notices a cut.
        Client.Await<WaitForStartRsp>(NetworkStateManager.Instance.TryReconnect);
        stage.Wait(0.5);

        Assert.Equal(actors, Cast());
        Assert.Equal(ECamType.Story, CamManager.Instance.GetCurrentCamType());
        Assert.Equal(0, Walk(Key.W, 0.3), 0.01f);
        stage.StepUntil(() => Phase != StoryPhase, seconds: 4);
        stage.Wait(0.3);
        Assert.Empty(Cast());
        Assert.True(Walk(Key.W, 0.3) > 1);
        Assert.Empty(Client.Errors);

        static (int, bool)[] Cast() => [.. ActorManager.Instance.GetActorsByType(EActorType.Story)
            .Select(static actor => (actor.TypeID, actor.IsEntityCreated)).Order()];
    }

    [Fact]
    public void Course_goes_on_after_20_seconds_if_the_client_never_reports_the_story()
    {
        Enter();
        stage.StepUntil(static () => StoryManager.Instance.IsPlaying(), seconds: 2);
        // Ends the story without a report.
        StoryManager.Instance.Reset();

        // Counted from when the story is seen playing, the phase must hold for 17 s and change
        // within another 3.5 s, which puts the limit of 20 s between the two checks.
        stage.Wait(17);
        Assert.Equal(StoryPhase, Phase);
        stage.StepUntil(() => Phase != StoryPhase, seconds: 3.5);
    }

    [Fact]
    public void Reconnect_keeps_the_wall_standing_and_doubles_no_character()
    {
        EnterBoarsHall();
        var before = DescribeActors();
        Client.CutAndReconnect();
        stage.Wait(1);

        Assert.Equal(before, DescribeActors());
        // Equal lists would also pass if the wall's actor were missing from both, so its presence
        // is checked separately.
        Assert.Single(before, static actor => actor.StartsWith("SceneAI", StringComparison.Ordinal));
        Assert.Equal("0 / 2", Panels.Read("dungeon_card", "progress"));
        // Five seconds are more than the way needs, so the player ends up pressed against the
        // wall, 1 m before its node.
        Walk(Key.W, 5);
        Assert.True(HasWall);
        Assert.Equal(StaticModuleFunc.GetMissionPos(WallNode).Z - 1, Player.Pos.Z, 0.3f);

        // A client that ignores the wall is put back.
        var pos = (Player.Pos + (Vector3.UnitZ * 2)).ToMessage();
        Client.Await<SetIdleRsp>(() => Client.Send(new StopMoveReq { uid = Player.GUID, pos = pos }));
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Wall_that_falls_while_the_connection_is_lost_is_gone_after_the_reconnect()
    {
        EnterBoarsHall();
        // Set before the cut, so that the client can't reconnect while the boars die.
        Client.Network.IsDown = true;
        Client.Network.Cut(serverNotices: false);
        SlayBoars();
        // Moves the character on the server alone. The client hears nothing of it and keeps its
        // wall until it has reconnected.
        Visit.Character.Displace(StaticModuleFunc.GetMissionPos(BeforeGate));
        stage.Wait(2.5);
        Assert.True(HasWall);

        Client.Await<WaitForStartRsp>(() => Client.Network.IsDown = false);
        Walk(Key.W, 1.5);
        Assert.False(HasWall);
        Assert.Equal(LionPhase, Phase);
        Assert.Empty(Client.Errors);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Fox_has_its_own_skill_buttons_and_hands_the_careers_back_before_the_lion(bool reconnects)
    {
        // The constants are skill ids, apart from BreathSlot. Slots count from 0, so slot 4
        // belongs to the fifth button and key D5.
        const int Cut = 1001, Whirl = 1004, Thrust = 1006, Leap = 1002, Breath = 1003, BreathSlot = 4;
        EnterBoarsHall();
        var (character, casts) = (Visit.Character, new List<int>());
        stage.Simulation.Fights.Casting.Started += (caster, skill) =>
        {
            // Cut is left out, so that it can't disturb the expected order of the other skills.
            if (caster == character && skill.Id != Cut) casts.Add(skill.Id);
        };
        SlayBoars();
        character.Relocate(StaticModuleFunc.GetMissionPos(BeforeGate));
        Client.StepUntil(static () => SkillsOnPlayerManager.Instance.IsInTansState);
        if (reconnects)
        {
            Client.CutAndReconnect();
            Client.StepUntil(static () => SkillsOnPlayerManager.Instance.IsInTansState);
        }

        Assert.Equal(2, CountButtons());
        foreach (var key in (Key[])[Key.D3, Key.D2]) Press(key);
        Assert.Equal([Breath], casts);

        // With the boars slain, the lion is the one monster left alive. Single would fail if a
        // boar had survived.
        var lion = Visit.Map.Creatures.OfType<Monster>().Single(static monster => !monster.IsDead);
        character.Relocate(lion.Position - (Vector3.UnitZ * 2.5f));
        stage.Wait(1);
        Assert.Equal((LionPhase, false), (Phase, SkillsOnPlayerManager.Instance.IsInTansState));
        Assert.Equal(5, CountButtons());
        // The breath cast as a fox still cools down in the career's own slot. The 12 s below let
        // it run out, so that D5 can cast again.
        Assert.True(StaticModuleFunc.GetSkillRemainCD(BreathSlot) > 0);
        stage.Wait(12);
        foreach (var key in (Key[])[Key.D2, Key.D3, Key.D4, Key.D5]) Press(key);
        Assert.Equal([Breath, Whirl, Thrust, Leap, Breath], casts);
        Assert.Empty(Client.Errors);

        static int CountButtons() => Enumerable.Range(1, 5).Count(static i => Panels.Shows("skill_bar", $"skill_{i}"));

        void Press(Key key)
        {
            Client.Press(key);
            // Lets one cast end before the next key, which might otherwise be ignored.
            stage.Wait(1.5);
        }
    }

    /// <summary>
    /// Sorted, but with duplicates kept, so a doubled character makes two descriptions differ.
    /// </summary>
    static string[] DescribeActors() =>
        [.. ActorManager.Instance.GetAllActor().Select(static actor => $"{actor.ActData.ActorType} {actor.TypeID}").Order()];

    void Enter(int career = 1)
    {
        Client = stage.Join("Mira", career);
        Client.ChangeMap(Cave);
    }

    /// <summary>The monsters stand still and don't fight.</summary>
    void EnterBoarsHall()
    {
        Enter();
        // Done before the walk, so that no monster attacks or moves while a test stands in the
        // hall.
        foreach (var creature in Visit.Map.Creatures) creature.Brain = null;
        Client.SkipStory();
        Walk(Key.W, 1.6);
        Assert.Equal(BoarPhase, Phase);
    }

    void SlayBoars()
    {
        // Copied to a list first, because a death may change the map's entities while they are
        // being enumerated.
        foreach (var boar in Visit.Map.Entities.OfType<Monster>().Where(static one => one.SpawnId == BoarSpawn).ToList())
            stage.Simulation.Fights.Damage.Deal(Visit.Character, boar, new Blow(10_000));
    }

    /// <returns>The distance covered.</returns>
    float Walk(Key key, double seconds)
    {
        var start = Player.Pos;
        Client.Press(key, seconds);
        // Lets the player come to a stop before measuring. The result is the straight distance
        // from the start, not the length of the path.
        stage.Wait(0.3);
        return Vector3.Distance(start, Player.Pos);
    }
}
