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

    /// <summary>The place in <see cref="MessageTypes.All"/>: small and without gaps, so that it can index an array.</summary>
    public int Index { get; }

    public string Name { get; }

    public static MessageType Of<T>() where T : Message, new() => Known<T>.Type;

    public Message Create() => constructor();

    public override string ToString() => Name;

    static class Known<T> where T : Message, new()
    {
        public static readonly MessageType Type = new T().MessageType;
    }
}
