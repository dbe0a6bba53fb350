using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vorn.Server;

// The statements of Content/tasks/main.tasks that the server acts on; the README beside that file explains each value.

[JsonConverter(typeof(JsonStringEnumConverter<GoalKind>))]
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

    /// <exception cref="InvalidDataException">A task gives an item that doesn't exist.</exception>
    public static TaskRule[] ReadAll(byte[] json)
    {
        var tasks = JsonSerializer.Deserialize<TaskRule[]>(json, JsonSerializerOptions.Web) ?? throw new JsonException();
        var items = tasks.SelectMany(static task => task.Gift is { } gift ? [.. task.Items, gift.Item] : task.Items)
            .Select(static item => item.Kind);
        return items.FirstOrDefault(static item => !ItemKinds.Exists(item)) is not 0 and var unknown
            ? throw new InvalidDataException($"its tasks give the unknown item {unknown}")
            : tasks;
    }
}
