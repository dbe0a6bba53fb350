namespace Vorn.Protocol;

/// <summary>
/// Base class of every generated message, record (nested message) and table row. The methods that read, write and reset
/// the fields are generated, so no reflection is used.
/// </summary>
public abstract class Message
{
    UnknownFields? unknown;

    public abstract MessageType MessageType { get; }

    /// <summary>True while the message is stored in a <see cref="MessagePool"/>.</summary>
    internal bool IsIdle { get; set; }

    /// <summary>Returns the fields that the schema doesn't declare, or null if there are none and none are created.</summary>
    public UnknownFields? GetExtensionObject(bool createIfMissing) =>
        createIfMissing ? unknown ??= new UnknownFields() : unknown;

    /// <summary>Restores the default values and returns nested records to the pool.</summary>
    public void Reset(MessagePool pool)
    {
        unknown = null;
        ResetMembers(pool);
    }

    protected internal abstract int ReadMembers(ref MessageReader reader, int offset);

    /// <summary>Writes the fields in reverse order; see <see cref="MessageWriter"/>.</summary>
    protected internal abstract void WriteMembers(ref MessageWriter writer);

    protected abstract void ResetMembers(MessagePool pool);

    private protected static void Return<T>(List<T> records, MessageType type, MessagePool pool) where T : Message
    {
        for (int i = records.Count - 1; i >= 0; i--) pool.Return(records[i], type);
        records.Clear();
    }
}
