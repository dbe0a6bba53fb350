using System.Numerics;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// Handles the moves that clients report. A client moves its character without waiting for the server, which checks the move
/// and either relays it or puts the character back. The mover is always the sender, whatever uid a message names.
/// </summary>
sealed class Movement
{
    /// <summary>In metres. A rush only closes in on a target nearby.</summary>
    const float MaxRush = 15;

    readonly Action<string> log;

    public Movement(Routes routes, Action<string> log)
    {
        this.log = log;
        routes.On<StartMoveReq>(Walk);
        routes.On<StopMoveReq>(Stop);
        routes.On<RushReq>(Rush);
        // Which players a client hides makes no difference: a hidden player's name still moves.
        routes.On(static (Player _, ClientViewListReq _) => { });
    }

    void Walk(Player player, StartMoveReq message)
    {
        if (player.Visit is not { IsRunning: true } visit) return;
        if (Check(player, visit, message.pos.ToVector(), message.des.ToVector()) is not { } from) return;
        // A client that is steered by stick reports a point straight ahead, even inside a rock.
        var goal = visit.Map.Ground.Slide(from, message.des.ToVector());
        visit.Moves.Expect(message.des.ToVector(), visit.Character.Speed);
        visit.Character.Walk(from, goal);
    }

    void Stop(Player player, StopMoveReq message)
    {
        if (player.Visit is not { IsRunning: true } visit) return;
        var position = message.pos.ToVector();
        if (Check(player, visit, position, position) is { } accepted) visit.Character.StopAt(accepted);
    }

    void Rush(Player player, RushReq message)
    {
        if (player.Visit is not { IsRunning: true } visit) return;
        if (Check(player, visit, message.pos.ToVector(), message.des.ToVector(), MaxRush) is not { } from) return;
        var goal = visit.Map.Ground.Slide(from, message.des.ToVector());
        visit.Moves.Expect(goal, visit.Character.RushSpeed);
        visit.Character.Rush(from, goal, visit.Character.RushSpeed);
    }

    /// <returns>The accepted position; null if the character has been put back.</returns>
    Vector3? Check(Player player, Visit visit, Vector3 position, Vector3 goal, float maxLength = float.MaxValue)
    {
        // The comparison is false for NaN and infinity.
        if (position.DistanceTo(goal) <= maxLength && visit.Moves.Accept(position) is { } accepted) return accepted;
        var character = visit.Character;
        log($"Role {player.Role.Id} can't move from {position} to {goal}; it is put back to {character.Position}.");
        character.StopAt(character.Position);
        visit.Moves.Restart();
        player.Send(new SetIdleRsp { uid = character.Uid, pos = character.Position.ToMessage() });
        return null;
    }
}
