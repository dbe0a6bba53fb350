/*
 * Plays duels of the player and a partner against a rival, with the client and the server in one
 * WorldStage. A test joins as Mira, and Challenge opens the introduction through Lua and hands
 * over to Fight, which fixes the outcome on the server's player before it taps the button. The
 * robots then fight to the end, or Skip or a cut connection stops them. Results are read from the
 * client's static managers and panels, and victories from the server's event. xUnit creates a new
 * instance for each case, so the stage and the counter start fresh.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Server;

namespace Vorn.World.Tests;

/// <summary>The duel in the arena, played by taps against the real server.</summary>
public sealed class DuelTests : IDisposable
{
    /// <summary>
    /// Without bots, the online players on a map are just the player and the fighters of the duel,
    /// which the counts of 1 and 3 rely on.
    /// </summary>
    readonly WorldStage stage = new(static settings => settings with { Bots = 0, CreaturesWander = false });
    int victories;

    /// <summary>
    /// Counts on the server's side, so a victory that is reported twice would show even if the
    /// client's panels look right.
    /// </summary>
    public DuelTests() => stage.Simulation.Arena.Won += _ => victories++;

    /// <summary>The player's, the partner's and the rival's.</summary>
    static double[] Life =>
        [.. StaticModuleFunc.GetRobHpArray().Chunk(2).Take(3).Select(static bar => (double)bar[0] / Math.Max(bar[1], 1))];

    /// <summary>
    /// Includes the player: 3 during a duel, 1 back in the valley.
    /// </summary>
    static int Fighters => ActorManager.Instance.GetActorsByType(EActorType.OnLinePlayer).Count;

    /// <summary>
    /// The server's record, looked up at each use, in contrast to ActorManager's Player, which is
    /// the client's actor.
    /// </summary>
    Player Player => stage.Server.Player("Mira");

    public void Dispose() => stage.Dispose();

    // The robots must reach the drawn outcome by themselves, well within the time limit, whatever the career and frame rate.
    [Theory]
    [InlineData(1, true, 30)]
    [InlineData(2, true, 12)]
    [InlineData(1, false, 12)]
    [InlineData(2, false, 30)]
    public void Robots_fight_a_close_duel_with_the_drawn_outcome(int career, bool wins, int frameRate)
    {
        var client = stage.Join("Mira", career);
        // Must be read before the challenge, because AssertBackInValley expects the player within
        // 0.2 of this place.
        var start = ActorManager.Instance.Player!.Pos;
        stage.FrameLength = 1.0 / frameRate;
        Challenge(client, wins);
        // The life is copied in the handler, at the moment the fight ends, so that nothing that
        // happens to the bars afterwards can blur the result.
        double[]? atEnd = null;
        NotificationManager.Instance.AddCommand(NoticeCommand.ROB_PVP_END, _ => atEnd = Life);

        client.StepUntil(() => atEnd != null, seconds: 25);

        // Index 0 is the player, 1 the partner and 2 the rival. After a victory the only loser is
        // the rival, [2..]; after a defeat both the player and the partner must be at 0, [..2].
        var (winner, losers) = wins ? (atEnd![0], atEnd[2..]) : (atEnd![2], atEnd[..2]);
        // This is what makes the duel close: the winner keeps between 5 % and 50 % of its life.
        Assert.InRange(winner, 0.05, 0.5);
        Assert.All(losers, static life => Assert.Equal(0, life));
        client.WaitForPanel("duel_result");
        Assert.Equal(wins ? "Victory" : "Defeat", Panels.Read("duel_result", "title"));
        Assert.Equal(wins ? 1 : 0, victories);
        Assert.Empty(Panels.OverflowingTexts());
        AssertNobodyFights();

        // The result panel has a different way out for each outcome, "leave" or "give_up", and
        // both must lead back to the valley.
        client.Await<WaitForStartRsp>(() => client.Tap("duel_result", wins ? "leave" : "give_up"));
        AssertBackInValley(client, start);
    }

    [Fact]
    public void Lost_duel_is_tried_again_with_better_chances_and_can_be_skipped()
    {
        var client = stage.Join("Mira");
        Challenge(client, wins: false);
        Skip(client);
        Assert.Equal([0, 0], Life[..2]);
        AssertNobodyFights();
        // Fight has set the count to minus the level, and the defeat adds to it. At level 1 that
        // is -1 + 1 = 0, so a skipped duel counts as a defeat too.
        Assert.Equal(0, Player.DuelsLost);

        // Leads back to the introduction without a new challenge, hence Fight and not Challenge.
        client.Tap("duel_result", "again");
        Fight(client, wins: true);
        // The fighters of the first round must be gone, or there would be more than three.
        Assert.Equal(3, Fighters);
        Skip(client);
        Assert.Equal(0, Life[2]);

        // A second report earns nothing, and the map is not sent again.
        Assert.NotEqual(0, client.Await<DupFinishNodeRsp>(() => client.Send(new DupFinishNodeReq())).errCode);
        Assert.Equal(1, victories);
        Assert.Empty(client.Errors);
        var again = new TransferSceneReq { sceneId = MapIds.Arena };
        Assert.NotEqual(0, client.Await<TransferSceneRsp>(() => client.Send(again)).errCode);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Cut_connection_ends_the_duel_in_the_valley_without_a_result(bool whileLoading)
    {
        var client = stage.Join("Mira");
        var start = ActorManager.Instance.Player!.Pos;
        if (whileLoading)
        {
            // Waits only for the answer to the transfer, so the cut comes before the introduction
            // and the fight.
            client.Await<TransferSceneRsp>(() => StaticModuleFunc.EnterDung(MapIds.Arena));
        }
        else
        {
            Challenge(client, wins: true);
            stage.Wait(3);
        }

        client.CutAndReconnect();

        AssertBackInValley(client, start);
        Assert.Equal(0, victories);
        // At another level, the fighters of the abandoned duel would have the wrong power.
        stage.Simulation.Experience.Give(Player, 2000);
        Challenge(client, wins: true);
        // The array holds pairs of current and greatest life: player at 0 and 1, partner at 2 and
        // 3. The partner has half the player's maximum, such as 500 against 1000, which holds only
        // if it was made for the player's new level.
        var bars = StaticModuleFunc.GetRobHpArray();
        Assert.Equal(0.5, (double)bars[3] / bars[1], tolerance: 0.01);
        Assert.Equal(3, Fighters);
    }

    [Theory]
    [InlineData(Wardrobe.FoxMask)]
    [InlineData(Wardrobe.Costume)]
    public void Disguised_player_fights_in_its_own_shape(int item)
    {
        var client = stage.Join("Mira");
        new Wardrobe(client).Use(item);
        stage.Wait(1);
        Challenge(client, wins: true);

        // No action is passed: the fight runs by itself, and the answer arrives when it is over.
        client.Await<FinishDupRsp>();

        Assert.True(Life[0] > 0);
        Assert.Empty(client.Errors);
    }

    /// <summary>
    /// Shows that the player is not only back but in control again: full life, no clock, and keys
    /// and icons that respond. The position is compared before W is pressed, since the walk changes
    /// it.
    /// </summary>
    static void AssertBackInValley(GameClient client, Vector3 start)
    {
        client.WaitForPanel("skill_bar");
        var player = ActorManager.Instance.Player!;
        Assert.Equal((MapIds.Valley, 1), (LevelManager.Instance.CurrentDupID, Fighters));
        Assert.False(Panels.Shows("duel_view", "clock"));
        Assert.Equal(player.ActData.MaxHP, player.ActData.HP);
        Assert.InRange(Vector3.Distance(start, player.Pos), 0, 0.2);
        client.Press(Engine.Key.W, 0.5);
        Assert.True(player.Pos.Z > start.Z + 1);
        client.TapIcon("bag");
        client.WaitForPanel("bag_view");
        client.Tap("bag_view", "close");
        Assert.Empty(client.Errors);
    }

    /// <summary>
    /// After a second to settle, the dead must lie and the living stand idle; an actor that is
    /// still attacking or running fails.
    /// </summary>
    void AssertNobodyFights()
    {
        stage.Wait(1);
        Assert.All(ActorManager.Instance.GetActorsByType(EActorType.OnLinePlayer), static actor => Assert.Equal(
            actor.ActData.HP == 0 ? ECharactorStateECont.DieState : ECharactorStateECont.IdleState,
            actor.ActStateControl!.currentState));
    }

    void Challenge(GameClient client, bool wins)
    {
        LuaManager.Instance.DoString("require('world/duel').start()");
        Fight(client, wins);
    }

    /// <summary>
    /// Needs the introduction to be open or about to open. The count is set before the tap that
    /// starts the fight: at level 3, a victory needs 10 - 3 = 7 defeats, and a certain defeat needs
    /// -3, which brings the chance to 0.
    /// </summary>
    void Fight(GameClient client, bool wins)
    {
        client.WaitForPanel("duel_intro");
        // Each defeat adds as much to the chance as a level: at 10 it is certain, at 0 there is none.
        Player.DuelsLost = (wins ? 10 : 0) - Player.Role.Level;
        client.Await<WaitForStartRsp>(() => client.Tap("duel_intro", "fight"));
    }

    /// <summary>
    /// Lets the fight run for two seconds first, so that it is skipped midway and not at its start.
    /// </summary>
    void Skip(GameClient client)
    {
        stage.Wait(2);
        client.Tap("duel_view", "skip");
        client.WaitForPanel("duel_result");
    }
}
