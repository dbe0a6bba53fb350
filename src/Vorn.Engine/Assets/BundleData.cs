using Microsoft.Win32.SafeHandles;

namespace Vorn.Engine;

/// <summary>
/// A bundle's bytes, either in memory or in an open file that is read on demand. Thread-safe.
/// The file is reference-counted: it closes once the bundle and all pending reads have released it.
/// </summary>
sealed class BundleData
{
    readonly SafeFileHandle? file;
    readonly ReadOnlyMemory<byte> memory;
    readonly long start;
    int refCount = 1;

    public BundleData(ReadOnlyMemory<byte> memory, int skip)
    {
        this.memory = memory[Math.Min(skip, memory.Length)..];
        Length = this.memory.Length;
    }

    public BundleData(string path, int skip)
    {
        // FileShare.Delete lets an update replace the file while it is open.
        file = File.OpenHandle(path, share: FileShare.Read | FileShare.Delete);
        start = skip;
        Length = Math.Max(0, RandomAccess.GetLength(file) - skip);
    }

    public long Length { get; }

    public void Read(long offset, Span<byte> destination)
    {
        if (offset < 0 || offset > Length - destination.Length) throw new EndOfStreamException("the file ends too soon");
        if (file == null)
        {
            memory.Span.Slice((int)offset, destination.Length).CopyTo(destination);
            return;
        }
        while (destination.Length > 0)
        {
            var count = RandomAccess.Read(file, destination, start + offset);
            if (count == 0) throw new EndOfStreamException("the file ends too soon");
            destination = destination[count..];
            offset += count;
        }
    }

    public void AddRef() => Interlocked.Increment(ref refCount);

    public void Release()
    {
        if (Interlocked.Decrement(ref refCount) == 0) file?.Dispose();
    }
}
