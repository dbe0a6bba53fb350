namespace Vorn.Protocol;

/// <summary>Idle messages, for each class in the order in which they came back. Belongs to one thread.</summary>
public sealed class MessagePool
{
    readonly Ring[] idle = new Ring[MessageTypes.Count];

    /// <summary>The oldest idle message of the class, or a new one.</summary>
    public Message Take(MessageType type)
    {
        ref var ring = ref idle[type.Index];
        if (ring.Count == 0) return type.Create();
        var message = ring.Take();
        message.IsIdle = false;
        return message;
    }

    /// <summary>
    /// Brings the message and the records in it back to their first state and keeps them all. One that is idle already
    /// stays as it is: what is returned twice, or held by two others, must never be handed out twice.
    /// </summary>
    public void Return(Message message) => Return(message, message.MessageType);

    /// <param name="type">The message's own; generated code knows it without asking.</param>
    internal void Return(Message message, MessageType type)
    {
        if (message.IsIdle) return;
        message.IsIdle = true;
        message.Reset(this);
        idle[type.Index].Add(message);
    }

    /// <summary>Keeps a message in the state in which it is.</summary>
    public void Add(Message message)
    {
        if (message.IsIdle) return;
        message.IsIdle = true;
        idle[message.MessageType.Index].Add(message);
    }

    public int CountIdle(MessageType type) => idle[type.Index].Count;

    /// <summary>A queue in an array whose length is a power of two.</summary>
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

    /// <summary>An array of structures is filled without the type check that an array of a class needs.</summary>
    struct Slot
    {
        public Message Message;
    }
}
