using System.Diagnostics.CodeAnalysis;

namespace Vorn.Net;

/// <summary>A thread-safe FIFO queue.</summary>
/// <param name="sizeOf">Returns an item's size, for <see cref="Size"/>.</param>
public sealed class MessageQueues<T>(Func<T, int>? sizeOf = null)
{
    readonly Lock locker = new();
    readonly Queue<T> queue = new();
    long size;

    public int Count
    {
        get
        {
            lock (locker) return queue.Count;
        }
    }

    /// <summary>The total size of the queued items.</summary>
    internal long Size
    {
        get
        {
            lock (locker) return size;
        }
    }

    public void Enqueue(T item)
    {
        lock (locker)
        {
            queue.Enqueue(item);
            size += SizeOf(item);
        }
    }

    public T Dequeue() => TryDequeue(out var item) ? item : throw new InvalidOperationException("The queue is empty.");

    /// <summary>Use this where another thread may have emptied the queue.</summary>
    internal bool TryDequeue([MaybeNullWhen(false)] out T item)
    {
        lock (locker)
        {
            if (!queue.TryDequeue(out item)) return false;
            size -= SizeOf(item);
            return true;
        }
    }

    public void Clear()
    {
        lock (locker)
        {
            queue.Clear();
            size = 0;
        }
    }

    int SizeOf(T item) => sizeOf?.Invoke(item) ?? 0;
}
