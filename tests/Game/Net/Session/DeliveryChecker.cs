using CusProtobuf;

namespace Vorn.Game.Tests;

/// <summary>
/// Checks that received messages reach the game exactly once and in order. Dropped by design: messages still queued when a
/// reconnect response arrives or the player signs out, damage while the game is paused, and all but the newest heartbeat
/// response.
/// </summary>
/// <param name="reportFault">Receives a description of each violation.</param>
sealed class DeliveryChecker(Action<string> reportFault)
{
    readonly Queue<int> waiting = new();
    int newestReply = -1;

    public int Waiting => waiting.Count;

    public void Arrived(EProtocol id, int number, bool isPaused)
    {
        switch (id)
        {
            case EProtocol.HeartbeatRsp:
                newestReply = number;
                return;
            case EProtocol.SyncActorDamageRsp when isPaused:
                return;
            case EProtocol.ReconnectRsp:
                waiting.Clear();
                break;
        }
        waiting.Enqueue(number);
    }

    public void SignedOut() => waiting.Clear();

    public void Delivered(EProtocol id, int number)
    {
        var expected = id == EProtocol.HeartbeatRsp ? newestReply : waiting.TryDequeue(out var next) ? next : -1;
        if (number != expected) reportFault($"{id} brought message {number} in place of {expected}");
        if (id == EProtocol.HeartbeatRsp) newestReply = -1;
    }
}
