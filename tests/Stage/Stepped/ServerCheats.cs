using System.Numerics;
using CusProtobuf;
using Vorn.Server;

namespace Vorn.World.Tests;

/// <summary>Shortcuts to states that a player would need minutes to reach.</summary>
static class ServerCheats
{
    /// <summary>Moves a character on the server, and on every client that sees it.</summary>
    public static void Relocate(this Character character, Vector3 position)
    {
        character.Displace(position);
        character.AnnounceMotion(new SetIdleRsp { uid = character.Uid, pos = position.ToMessage() });
    }

    /// <summary>Finishes all earlier tasks without their rewards. The client learns of it when it reconnects.</summary>
    public static void SkipToTask(this Simulation simulation, Player player, int task) =>
        PrivateField.Of<Table<TaskLog>>(simulation.Tasks).Put(player.Role.Id, new TaskLog(task, TaskState.Offered));
}
