using CusProtobuf;
using Vorn.Core;
using Vorn.Server;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>A new player plays all tasks, only by touching and typing what the screen asks for.</summary>
public abstract class TaskChainTests(int career, ITestOutputHelper output)
{
    const string Name = "Mira";

    /// <summary>Seconds of play before an interruption: enough to be in the middle of a walk, a fight or a dialogue.</summary>
    const double LeadTime = 2.5;

    readonly SortedSet<int> tutorialGroups = [];
    bool hasSeenFilm;
    double lowestLife = 1;

    [Fact]
    public void New_player_finishes_every_task_and_gets_each_reward_once()
    {
        using var stage = new WorldStage { FrameLength = 1 / 20.0 };
        var world = WorldFile.Read(SampleWorld.WorldFile);
        var tasks = world.Tasks;
        var player = new NewPlayer(stage, Name, career);
        var (shownSteps, finishedSteps) = (new HashSet<uint>(), new HashSet<uint>());
        foreach (var task in tasks)
        {
            Play(task, () => IsAtWork(task));
            var end = stage.Time + LeadTime;
            Play(task, () => stage.Time >= end);
            Interrupt(player);
            Play(task, () => TaskManager.Instance.IsTaskReach((uint)task.Id) && Panels.Shows("dialogue_view", "next"));
            Interrupt(player);
            Play(task, () => TaskManager.Instance.CheckFinishTaskByID(task.Id));
            output.WriteLine($"Task {task.Id} done at {stage.Time:F0} s, level {stage.Server.Player(Name).Role.Level}.");
        }

        player.Client.WaitForPanel("ending_view");
        player.PlayUntil(static () => !Panels.Shows("ending_view", "close"));
        Assert.False(Panels.Shows("task_tracker", "go"));
        output.WriteLine($"Tutorial groups: {string.Join(' ', tutorialGroups)}");
        Assert.True(hasSeenFilm && tutorialGroups.Count > tasks.Count);
        var allGroups = WorldFile.Read(SampleWorld.WorldFile).TutorialSteps.Select(static step => step / 100).Distinct();
        if (this is Undisturbed) Assert.Equal(allGroups, tutorialGroups);
        output.WriteLine($"Lowest life: {lowestLife:P0}");
        // Automatic battle neither dodges nor heals, and must still beat the lion with life to spare.
        if (this is Undisturbed) Assert.InRange(lowestLife, 0.15, 1);
        Assert.Null(NewPlayer.Finger);
        Assert.Empty(player.Errors);
        AssertRewards(player.Client, world);

        void Play(TaskRule task, Func<bool> until) => player.PlayUntil(() =>
        {
            Watch(task);
            return until();
        });
    }

    private protected abstract void Interrupt(NewPlayer player);

    /// <summary>Checks in each frame that no task or tutorial group returns, and that no finger covers a story.</summary>
    void Watch(TaskRule task)
    {
        hasSeenFilm |= Panels.Shows("film_view", "skip");
        if (Panels.Shows("story_view", "top")) Assert.Null(NewPlayer.Finger);
        if (!Panels.Shows("task_tracker", "go")) return;
        if (ActorManager.Instance.Player?.ActData is { MaxHP: > 0 } own)
            lowestLife = Math.Min(lowestLife, (double)own.HP / own.MaxHP);
        Assert.InRange(TaskManager.Instance.FinishList().Length, task.Id - 1, task.Id);
        if (GuideLogicManager.Instance.ShowingGuideId is not { } step) return;
        Assert.True(step / 100 >= tutorialGroups.Max, $"Step {step} of the tutorial has returned.");
        tutorialGroups.Add((int)step / 100);
    }

    /// <summary>A task that takes place on another map is interrupted there.</summary>
    static bool IsAtWork(TaskRule task) => TaskManager.Instance.IsTaskInProgress((uint)task.Id) && LevelManager.Instance.IsRunning
        && (task.Goal.Place != null || LevelManager.Instance.CurrentDupID != task.To.Place.Map);

    /// <summary>Only tasks give coins, and monsters drop none of the items that don't stack.</summary>
    static void AssertRewards(GameClient client, WorldFile world)
    {
        AssetInitRsp assets = null!;
        var bag = client.Await<BagInitRsp>(() => assets = client.Await<AssetInitRsp>(() => client.Network.Cut(true)));
        Assert.Equal(Bag.Initial.Coins + world.Tasks.Sum(static task => task.Coins), assets.assets[0].assetNum);
        var unique = world.Tasks.SelectMany(static task => task.Items).Where(item => world.Bags.Find(item.Kind).Stack == 1);
        Assert.All(unique, reward => Assert.Single(bag.packItemList, item => item.itemId == reward.Kind));
    }

    // Separate classes, because only classes run in parallel.

    public sealed class Undisturbed(ITestOutputHelper output) : TaskChainTests(career: 2, output)
    {
        private protected override void Interrupt(NewPlayer player) { }
    }

    public sealed class WithCutConnections(ITestOutputHelper output) : TaskChainTests(career: 1, output)
    {
        bool serverNotices;

        private protected override void Interrupt(NewPlayer player) =>
            player.Client.CutAndReconnect(serverNotices = !serverNotices);
    }

    public sealed class WithRestarts(ITestOutputHelper output) : TaskChainTests(career: 1, output)
    {
        private protected override void Interrupt(NewPlayer player) => player.Restart();
    }
}
