/*
 * Appends structs to one growing buffer, with no lengths between them, so the reader must know the
 * counts.
 */
using System.Buffers;
using System.Runtime.InteropServices;

namespace Vorn.Navigation;

/// <summary>Writes structs as they are in memory.</summary>
sealed class StructWriter
{
    readonly ArrayBufferWriter<byte> buffer = new();

    public void Write<T>(params ReadOnlySpan<T> values) where T : unmanaged => buffer.Write(MemoryMarshal.AsBytes(values));

    public byte[] ToArray() => buffer.WrittenSpan.ToArray();
}
