using System.Diagnostics.CodeAnalysis;

namespace Vorn.Net;

/// <summary>A thread-safe FIFO queue.</summary>
public sealed class MessageQueues<T>
{
    readonly Lock locker = new();
    readonly Queue<T> queue = new();

    public int Count
    {
        get
        {
            lock (locker) return queue.Count;
        }
    }

    public void Enqueue(T item)
    {
        lock (locker) queue.Enqueue(item);
    }

    public T Dequeue()
    {
        lock (locker) return queue.Dequeue();
    }

    /// <summary>Use this where another thread may have emptied the queue.</summary>
    internal bool TryDequeue([MaybeNullWhen(false)] out T item)
    {
        lock (locker) return queue.TryDequeue(out item);
    }

    public void Clear()
    {
        lock (locker) queue.Clear();
    }
}
