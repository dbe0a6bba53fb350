using CusProtobuf;

namespace Vorn.Server;

/// <summary>Stores which functions, the icons of the main screen, a role has opened by finishing tasks.</summary>
sealed class Functions
{
    readonly Database database;
    readonly Table<int[]> opened;
    readonly int[] earned, initial;

    /// <param name="all">Those that no task opens are open from the start.</param>
    public Functions(Lobby lobby, IEnumerable<int> all, IEnumerable<TaskRule> tasks)
    {
        database = lobby.Database;
        opened = lobby.Roles.OpenTable<int[]>("functions");
        earned = [.. tasks.SelectMany(static task => task.Opens)];
        initial = [.. all.Except(earned)];
        lobby.Entrance.Entered += SendAll;
        lobby.Sessions.Resumed += SendAll;
    }

    public void OpenRewards(Player player, TaskRule task)
    {
        foreach (var function in task.Opens.Except(OpenedBy(player.Role.Id)))
        {
            opened.Put(player.Role.Id, [.. OpenedBy(player.Role.Id), function]);
            database.AfterCommit(() => player.Send(new FuncOpenRsp { funcId = function, isNewFunc = 1 }));
        }
    }

    /// <summary>For a role that is not in the game yet.</summary>
    public void OpenAll(long role) => opened.Put(role, earned);

    int[] OpenedBy(long role) => opened.Find(role) ?? [];

    void SendAll(Player player)
    {
        var all = new FuncInitRsp();
        all.openFuncs.AddRange(initial.Union(OpenedBy(player.Role.Id)));
        player.Send(all);
    }
}
