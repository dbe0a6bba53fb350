namespace Vorn.Protocol;

/// <summary>
/// The base of every generated message, record and table row. The three members that read, write and reset the
/// declared members are generated; nothing here looks at types at run time.
/// </summary>
public abstract class Message
{
    UnknownFields? unknown;

    public abstract MessageType MessageType { get; }

    /// <summary>Whether a <see cref="MessagePool"/> keeps it.</summary>
    internal bool IsIdle { get; set; }

    /// <summary>The fields whose numbers the class does not declare; null while there are none and none are asked for.</summary>
    public UnknownFields? GetExtensionObject(bool createIfMissing) =>
        createIfMissing ? unknown ??= new UnknownFields() : unknown;

    /// <summary>Brings the message back to its state after construction and gives the records in it to the pool.</summary>
    public void Reset(MessagePool pool)
    {
        unknown = null;
        ResetMembers(pool);
    }

    protected internal abstract int ReadMembers(ref MessageReader reader, int at);

    /// <summary>Writes the members from the last to the first: see <see cref="MessageWriter"/>.</summary>
    protected internal abstract void WriteMembers(ref MessageWriter writer);

    protected abstract void ResetMembers(MessagePool pool);

    private protected static void Return<T>(List<T> records, MessageType type, MessagePool pool) where T : Message
    {
        for (int i = records.Count - 1; i >= 0; i--) pool.Return(records[i], type);
        records.Clear();
    }
}
