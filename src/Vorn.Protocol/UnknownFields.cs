namespace Vorn.Protocol;

/// <summary>Encoded fields that a class does not declare, in the order in which they came.</summary>
public sealed class UnknownFields
{
    byte[] _bytes = [];
    int _length;

    public ReadOnlySpan<byte> Bytes => _bytes.AsSpan(0, _length);

    internal void Append(uint tag, ReadOnlySpan<byte> value)
    {
        int length = _length + value.Length + 5;
        if (length > _bytes.Length) Array.Resize(ref _bytes, Math.Max(length, 2 * _length));
        for (; tag >= 0x80; tag >>= 7) _bytes[_length++] = (byte)(tag | 0x80);
        _bytes[_length++] = (byte)tag;
        value.CopyTo(_bytes.AsSpan(_length));
        _length += value.Length;
    }
}
