using CusProtobuf;

namespace Vorn.Server;

/// <summary>Stores the tutorial steps that a role has completed. The client decides when a step is complete.</summary>
sealed class Tutorial
{
    readonly Database database;
    readonly Table<int[]> completed;
    readonly Functions functions;
    readonly IReadOnlyList<int> steps;

    /// <param name="isEnabled">False skips the tutorial for every role that enters.</param>
    public Tutorial(Lobby lobby, Functions functions, IReadOnlyList<int> steps, bool isEnabled)
    {
        database = lobby.Database;
        this.functions = functions;
        this.steps = steps;
        completed = lobby.Roles.OpenTable<int[]>("tutorials");
        if (!isEnabled) lobby.Entrance.Entering += Skip;
        // After a reconnect the client still has its steps, and repeats the reports that were not confirmed.
        lobby.Entrance.Entered += SendAll;
        lobby.Routes.On<GuideCompleteReq>(Complete);
    }

    /// <summary>Completes all steps and opens all functions, for a role that is not in the game yet.</summary>
    public void Skip(long role) => database.Transaction(() =>
    {
        completed.Put(role, [.. steps]);
        functions.OpenAll(role);
    });

    int[] CompletedBy(Player player) => completed.Find(player.Role.Id) ?? [];

    void SendAll(Player player)
    {
        var all = new GuideInitRsp();
        all.guideComplete.AddRange(CompletedBy(player));
        player.Send(all);
    }

    /// <summary>Also confirms a repeated report. An unknown step is not stored, so a client can't make the record grow.</summary>
    void Complete(Player player, GuideCompleteReq message)
    {
        var (step, isKnown) = (message.guideId, steps.Contains(message.guideId));
        if (isKnown && !CompletedBy(player).Contains(step)) completed.Put(player.Role.Id, [.. CompletedBy(player), step]);
        player.Send(new GuideCompleteRsp { guideId = step, errCode = ErrorCodes.RefusedUnless(isKnown) });
    }
}
