namespace Vorn.Protocol;

/// <summary>The raw bytes of fields that the schema doesn't declare, in the order received.</summary>
public sealed class UnknownFields
{
    const int MaxTagLength = 5;

    byte[] buffer = [];
    int used;

    public ReadOnlySpan<byte> Bytes => buffer.AsSpan(0, used);

    internal void Append(uint tag, ReadOnlySpan<byte> value)
    {
        int needed = used + MaxTagLength + value.Length;
        if (needed > buffer.Length) Array.Resize(ref buffer, Math.Max(needed, 2 * used));
        for (; tag >= 0x80; tag >>= 7) buffer[used++] = (byte)(tag | 0x80);
        buffer[used++] = (byte)tag;
        value.CopyTo(buffer.AsSpan(used));
        used += value.Length;
    }
}
