using Microsoft.Win32.SafeHandles;

namespace Vorn.Engine;

/// <summary>
/// The bytes of a bundle, in memory or in an open file of which only what is asked for gets read. Any thread may read.
/// A file is closed when its bundle and all that still read from it have released it.
/// </summary>
sealed class BundleData
{
    readonly SafeFileHandle? file;
    readonly ReadOnlyMemory<byte> memory;
    readonly long start;
    int holders = 1;

    public BundleData(ReadOnlyMemory<byte> memory, int skip)
    {
        this.memory = memory[Math.Min(skip, memory.Length)..];
        Length = this.memory.Length;
    }

    public BundleData(string path, int skip)
    {
        // A newer file may take its place on the disk while this one is open.
        file = File.OpenHandle(path, share: FileShare.Read | FileShare.Delete);
        start = skip;
        Length = Math.Max(0, RandomAccess.GetLength(file) - skip);
    }

    public long Length { get; }

    public void Read(long offset, Span<byte> into)
    {
        if (offset < 0 || offset > Length - into.Length) throw new EndOfStreamException("the file ends too soon");
        if (file == null)
        {
            memory.Span.Slice((int)offset, into.Length).CopyTo(into);
            return;
        }
        while (into.Length > 0)
        {
            var count = RandomAccess.Read(file, into, start + offset);
            if (count == 0) throw new EndOfStreamException("the file ends too soon");
            into = into[count..];
            offset += count;
        }
    }

    public void Hold() => Interlocked.Increment(ref holders);

    public void Release()
    {
        if (Interlocked.Decrement(ref holders) == 0) file?.Dispose();
    }
}
