using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// Leads each role through the chain of tasks, one at a time. The step to the next task is stored in one transaction with the
/// reward, so a reward is given exactly once.
/// </summary>
sealed class Tasks
{
    /// <summary>In metres. Clients stop much nearer, but the server only estimates a runner's position.</summary>
    const float GoalDistance = 4, TalkDistance = 8;

    /// <summary>The error code for a reward that doesn't fit into the bag.</summary>
    public const EProtoErrorCode BagFull = EProtoErrorCode.ItemNotEnough;

    readonly IReadOnlyList<TaskRule> rules;
    readonly Database database;
    readonly Table<TaskLog> logs;
    readonly Bags bags;
    readonly Experience experience;

    public Tasks(Lobby lobby, IReadOnlyList<TaskRule> rules, Experience experience)
    {
        this.rules = rules;
        this.experience = experience;
        database = lobby.Database;
        bags = lobby.Bags;
        logs = lobby.Roles.OpenTable<TaskLog>("tasks");
        lobby.Entrance.Entered += SendAll;
        lobby.Sessions.Resumed += SendAll;
        lobby.Routes.On<AcceptTaskReq>(Accept);
        lobby.Routes.On<FinishTaskReq>(Finish);
    }

    /// <summary>Raised inside the transaction that stores a task's reward.</summary>
    public event Action<Player, TaskRule>? Finishing;

    public bool IsFinished(Player player, int task) => task < LogOf(player).Task;

    /// <summary>Counts a kill, a victory or an arrival, if it is the goal of the task in progress.</summary>
    /// <param name="target">The monster or the map; 0 for the other kinds.</param>
    public void Count(Player player, GoalKind kind, int target = 0)
    {
        if (GoalOf(player) is not { } goal || (goal.Kind, goal.Target) != (kind, target)) return;
        var log = LogOf(player);
        log = log with { Progress = log.Progress + 1, State = log.Progress + 1 < goal.Count ? log.State : TaskState.Reached };
        logs.Put(player.Role.Id, log);
        SendUpdate(player, log);
    }

    /// <summary>Checks the goals that are reached by walking.</summary>
    public void Tick(PlayerCharacter character)
    {
        if (GoalOf(character.Player) is { Kind: GoalKind.Reach or GoalKind.Lead } goal
            && goal.Place!.IsNear(character, GoalDistance))
        {
            Count(character.Player, goal.Kind);
        }
    }

    static void SendUpdate(Player player, TaskLog log) => player.Send(new UpdateTaskRsp { taskList = { log.ToMessage() } });

    static bool CanTalk(Player player, TaskNpc npc) =>
        player.Visit is { IsRunning: true, Character: { IsDead: false } character } && npc.Place.IsNear(character, TalkDistance);

    TaskRule? Find(int task) => rules.ElementAtOrDefault(task - 1);

    TaskLog Begin(int task) => new(task, Find(task) is { From: null } ? TaskState.InProgress : TaskState.Offered);

    TaskLog LogOf(Player player) => logs.Find(player.Role.Id) ?? Begin(1);

    TaskGoal? GoalOf(Player player) => LogOf(player) is { State: TaskState.InProgress } log ? Find(log.Task)?.Goal : null;

    /// <returns>The task, if it is the player's current one and in that state.</returns>
    TaskRule? FindInState(Player player, int task, TaskState state) =>
        LogOf(player) is var log && (log.Task, log.State) == (task, state) ? Find(task) : null;

    void SendAll(Player player)
    {
        var (log, all) = (LogOf(player), new TaskInitRsp());
        all.finishList.AddRange(Enumerable.Range(1, log.Task - 1));
        if (log.State != TaskState.Offered) all.doingList.Add(log.ToMessage());
        player.Send(all);
    }

    void Accept(Player player, AcceptTaskReq message)
    {
        if (FindInState(player, message.taskId, TaskState.Offered) is not { } task
            || (task.From is { } giver && !CanTalk(player, giver)))
        {
            player.Send(new AcceptTaskRsp { errCode = (int)EProtoErrorCode.TaskUnacceptable });
            return;
        }
        var log = new TaskLog(task.Id, TaskState.InProgress);
        logs.Put(player.Role.Id, log);
        player.Send(new AcceptTaskRsp { task = log.ToMessage() });
    }

    void Finish(Player player, FinishTaskReq message)
    {
        var error = FindInState(player, message.taskId, TaskState.Reached) is { } task && CanTalk(player, task.To)
            ? Reward(player, task)
            : EProtoErrorCode.TaskUnfinishable;
        player.Send(new FinishTaskRsp { taskId = message.taskId, errCode = (int)error });
        if (error == EProtoErrorCode.Success && LogOf(player) is { State: TaskState.InProgress } next) SendUpdate(player, next);
    }

    EProtoErrorCode Reward(Player player, TaskRule task)
    {
        var fits = false;
        database.Transaction(() =>
        {
            fits = bags.TryGiveAll(player, task.Items, task.Coins);
            if (!fits) return;
            logs.Put(player.Role.Id, Begin(task.Id + 1));
            if (task.Exp > 0) experience.Give(player, task.Exp);
            Finishing?.Invoke(player, task);
        });
        return fits ? EProtoErrorCode.Success : BagFull;
    }
}
