namespace Vorn.Protocol;

public sealed class MessagePool
{
    readonly Ring[] _idle = new Ring[MessageTypes.Count];

    public Message Take(MessageType type)
    {
        ref var ring = ref _idle[type.Index];
        if (ring.Count == 0) return type.Create();
        ring.Count--;
        var slots = ring.Slots;
        ref var slot = ref slots[ring.First++ & slots.Length - 1];
        var message = slot.Message;
        slot.Message = null!;
        return message;
    }

    public void Return(Message message) => Return(message, message.MessageType);

    public void Return(Message message, MessageType type)
    {
        message.Reset(this);
        Add(message, type);
    }

    public void Add(Message message, MessageType type)
    {
        ref var ring = ref _idle[type.Index];
        if (ring.Slots is null || ring.Count == ring.Slots.Length) Grow(ref ring);
        var slots = ring.Slots!;
        slots[ring.First + ring.Count++ & slots.Length - 1].Message = message;
    }

    void Grow(ref Ring ring)
    {
        var slots = new Slot[Math.Max(4, ring.Count * 2)];
        for (int i = 0; i < ring.Count; i++) slots[i] = ring.Slots![ring.First + i & ring.Slots.Length - 1];
        ring.Slots = slots; ring.First = 0;
    }

    struct Ring { public Slot[] Slots; public int First, Count; }
    struct Slot { public Message Message; }
}
