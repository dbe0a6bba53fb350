namespace Vorn.Protocol;

/// <summary>Describes one generated class. <see cref="MessageTypes.All"/> lists them all.</summary>
public sealed class MessageType
{
    readonly Func<Message> _create;

    internal MessageType(int index, string name, Func<Message> create)
    {
        Index = index;
        Name = name;
        _create = create;
    }

    /// <summary>The place in <see cref="MessageTypes.All"/>: small and without gaps, so that it can index an array.</summary>
    public int Index { get; }

    public string Name { get; }

    public Message Create() => _create();

    public static MessageType Of<T>() where T : Message, new() => Known<T>.Type;

    public override string ToString() => Name;

    static class Known<T> where T : Message, new()
    {
        public static readonly MessageType Type = new T().MessageType;
    }
}
