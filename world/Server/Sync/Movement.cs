using System.Numerics;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// Handles the moves that clients report. A client moves its character without waiting for the server, which checks the move
/// and either relays it or puts the character back. The mover is always the sender, whatever uid a message names.
/// </summary>
sealed class Movement
{
    readonly Action<string> log;

    public Movement(Routes routes, Action<string> log)
    {
        this.log = log;
        routes.On<StartMoveReq>((player, message) => Walk(player, message.pos.ToVector(), message.des.ToVector()));
        routes.On<StopMoveReq>(Stop);
        routes.On<RushReq>(Rush);
        // Which players a client hides makes no difference: a hidden player's name still moves.
        routes.On(static (Player _, ClientViewListReq _) => { });
    }

    /// <summary>Raised when a rush has been accepted, before it begins.</summary>
    public event Action<Character>? Rushing;

    /// <returns>The accepted position; null if the character has been put back.</returns>
    public Vector3? Check(Visit visit, Vector3 position, Vector3 goal)
    {
        if (float.IsFinite(position.DistanceTo(goal)) && visit.Moves.Accept(position) is { } accepted) return accepted;
        var character = visit.Character;
        log($"Role {character.Role.Id} can't move from {position} to {goal}; it is put back to {character.Position}.");
        character.StopAt(character.Position);
        visit.Moves.Restart();
        character.Player.Send(new SetIdleRsp { uid = character.Uid, pos = character.Position.ToMessage() });
        return null;
    }

    /// <summary>Reports that were on their way when the character died, or was stunned or thrown, are ignored.</summary>
    static Visit? FreeToMove(Player player) => player.Visit is { IsRunning: true, Character.CanAct: true } visit ? visit : null;

    void Walk(Player player, Vector3 position, Vector3 goal)
    {
        if (FreeToMove(player) is not { } visit || Check(visit, position, goal) is not { } from) return;
        visit.Moves.Expect(goal, visit.Character.Speed);
        // A client that is steered by stick reports a point straight ahead, even inside a rock.
        visit.Character.Walk(from, visit.Map.Ground.Slide(from, goal));
    }

    void Stop(Player player, StopMoveReq message)
    {
        var position = message.pos.ToVector();
        if (FreeToMove(player) is { } visit && Check(visit, position, position) is { } accepted) visit.Character.StopAt(accepted);
    }

    /// <summary>A rush beyond the budget counts as a walk, so a client that keeps rushing is soon put back.</summary>
    void Rush(Player player, RushReq message)
    {
        var (position, target) = (message.pos.ToVector(), message.des.ToVector());
        if (FreeToMove(player) is not { } visit) return;
        if (!visit.Rushes.TrySpend(position.DistanceTo(target), visit.Map.Now))
        {
            Walk(player, position, target);
            return;
        }
        if (Check(visit, position, target) is not { } from) return;
        Rushing?.Invoke(visit.Character);
        var (goal, speed) = (visit.Map.Ground.FindLanding(from, target), visit.Character.Kind.RushSpeed);
        visit.Moves.ExpectDash(goal, speed);
        visit.Character.Rush(from, goal, speed);
    }
}
