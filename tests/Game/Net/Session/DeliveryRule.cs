using CusProtobuf;

namespace Vorn.Game.Tests;

/// <summary>
/// What the game is to get of the messages that its connections bring: each once and in order, except what still waits when
/// the answer to a resumption comes, damage while the game is paused, and all heart-beat replies but the newest.
/// </summary>
/// <param name="find">Gets what is wrong.</param>
sealed class DeliveryRule(Action<string> find)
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

    public void Delivered(EProtocol id, int number)
    {
        var expected = id == EProtocol.HeartbeatRsp ? newestReply : waiting.TryDequeue(out var next) ? next : -1;
        if (number != expected) find($"{id} brought message {number} in place of {expected}");
        if (id == EProtocol.HeartbeatRsp) newestReply = -1;
    }
}
