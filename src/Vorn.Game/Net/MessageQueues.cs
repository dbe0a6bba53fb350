namespace Vorn.Net;

/// <summary>First in, first out, for any thread.</summary>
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

    /// <summary>The oldest item, or the default when there is none: somebody else may have taken it.</summary>
    public T? Dequeue()
    {
        lock (locker) return queue.TryDequeue(out var item) ? item : default;
    }

    public void Clear()
    {
        lock (locker) queue.Clear();
    }
}
