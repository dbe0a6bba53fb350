namespace Vorn.Protocol;

/// <summary>A pool of messages with one FIFO queue per message type. Not thread-safe.</summary>
public sealed class MessagePool
{
    readonly Ring[] idle = new Ring[MessageTypes.Count];

    /// <summary>Returns the oldest pooled message of the type, or a new message.</summary>
    public Message Take(MessageType type)
    {
        ref var ring = ref idle[type.Index];
        if (ring.Count == 0) return type.Create();
        var message = ring.Take();
        message.IsIdle = false;
        return message;
    }

    /// <summary>
    /// Resets the message and pools it together with its nested records. Does nothing if the message is already pooled,
    /// so a message that is returned twice, or shared by two parents, is never handed out twice.
    /// </summary>
    public void Return(Message message) => Return(message, message.MessageType);

    /// <param name="type">The type of the message. Generated code passes it to avoid a virtual call.</param>
    internal void Return(Message message, MessageType type)
    {
        if (message.IsIdle) return;
        message.IsIdle = true;
        message.Reset(this);
        idle[type.Index].Add(message);
    }

    /// <summary>Pools a message without resetting it.</summary>
    public void Add(Message message)
    {
        if (message.IsIdle) return;
        message.IsIdle = true;
        idle[message.MessageType.Index].Add(message);
    }

    public int CountIdle(MessageType type) => idle[type.Index].Count;

    /// <summary>A ring buffer whose capacity is a power of two.</summary>
    struct Ring
    {
        Slot[]? slots;
        int first;

        public int Count { get; private set; }

        public Message Take()
        {
            ref var slot = ref slots![first++ & slots.Length - 1];
            var message = slot.Message;
            slot.Message = null!;
            Count--;
            return message;
        }

        public void Add(Message message)
        {
            if (slots is null || Count == slots.Length) Grow();
            slots![first + Count++ & slots.Length - 1].Message = message;
        }

        void Grow()
        {
            var larger = new Slot[Math.Max(4, 2 * Count)];
            for (int i = 0; i < Count; i++) larger[i] = slots![first + i & slots.Length - 1];
            slots = larger;
            first = 0;
        }
    }

    /// <summary>Wrapping the reference in a struct avoids the array covariance check on each store.</summary>
    struct Slot
    {
        public Message Message;
    }
}
