using System.Numerics;

namespace Vorn.Server;

// The statements of Content/tasks/main.tasks that the server acts on; the README beside that file explains each value.

enum GoalKind
{
    Reach,
    Lead,
    Kill,
    Clear,
    Duel,
}

sealed record TaskPlace(int Map, float X, float Z)
{
    public bool IsNear(Entity entity, float distance) =>
        entity.Map.Id == Map && entity.Position.DistanceTo(new Vector3(X, 0, Z)) <= distance;
}

sealed record TaskNpc(TaskPlace Place);

/// <param name="Target">The monster to kill, or the map to clear.</param>
sealed record TaskGoal(GoalKind Kind, TaskPlace? Place, int Target, int Count = 1);

/// <param name="Seconds">From the end of the task until the gift can be claimed.</param>
sealed record TaskGift(ItemStack Item, int Seconds);

/// <param name="From">Null for a task that starts by itself.</param>
sealed record TaskRule(int Id, TaskNpc? From, TaskGoal Goal, TaskNpc To, int Exp, int Coins, ItemStack[] Items, TaskGift? Gift)
{
    /// <summary>Function ids.</summary>
    public int[] Opens { get; init; } = [];

    /// <inheritdoc cref="BagRules.Check" path="/exception"/>
    public static TaskRule[] ReadAll(byte[] json, BagRules bags)
    {
        var tasks = WorldJson.Read<TaskRule[]>(json);
        foreach (var task in tasks)
            bags.Check(task.Gift is { } gift ? [.. task.Items, gift.Item] : task.Items, $"task {task.Id}");
        return tasks;
    }
}
