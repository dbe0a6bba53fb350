/*
 * Consumes a byte span from front to back, copying structs out as they lie in memory.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Navigation;

/// <summary>Reads what a <see cref="StructWriter"/> wrote. Checks each count before it allocates.</summary>
ref struct StructReader(ReadOnlySpan<byte> data)
{
    ReadOnlySpan<byte> rest = data;

    public T Read<T>() where T : unmanaged => MemoryMarshal.Read<T>(Take(Unsafe.SizeOf<T>()));

    public T[] Read<T>(long count) where T : unmanaged => MemoryMarshal.Cast<byte, T>(Take(count * Unsafe.SizeOf<T>())).ToArray();

    ReadOnlySpan<byte> Take(long length)
    {
        // As a long, an int count times the struct size can't wrap into range; a negative count
        // fails here too.
        if (length < 0 || length > rest.Length) throw new InvalidDataException("the navigation data ends too soon");
        var taken = rest[..(int)length];
        rest = rest[(int)length..];
        return taken;
    }
}
