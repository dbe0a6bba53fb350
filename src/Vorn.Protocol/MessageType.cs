namespace Vorn.Protocol;

/// <summary>Describes one generated class. <see cref="MessageTypes.All"/> lists them all.</summary>
public sealed class MessageType
{
    readonly Func<Message> constructor;

    internal MessageType(int index, string name, Func<Message> constructor)
    {
        Index = index;
        Name = name;
        this.constructor = constructor;
    }

    /// <summary>Index in <see cref="MessageTypes.All"/>. Indices are contiguous, so they can index an array.</summary>
    public int Index { get; }

    public string Name { get; }

    public static MessageType Of<T>() where T : Message, new() => Cache<T>.Type;

    public Message Create() => constructor();

    public override string ToString() => Name;

    static class Cache<T> where T : Message, new()
    {
        public static readonly MessageType Type = new T().MessageType;
    }
}
