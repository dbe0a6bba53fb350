namespace Vorn.Core;

/// <summary>A request for a cached asset.</summary>
public sealed record ResRequest(string ResName = "", LoadResFinishDelegate? CallBack = null, bool IsDependenceRes = false);

/// <summary>A fixed-size ring buffer of pending requests.</summary>
/// <param name="count">The capacity.</param>
public sealed class ResRequestQueue(int count)
{
    readonly ResRequest?[] resRequestArray = new ResRequest?[count];
    int startIndex;

    public int Count { get; private set; }

    /// <summary>Logs an error and drops the request if the queue is full.</summary>
    public void Enqueue(ResRequest req)
    {
        if (Count == count)
        {
            CustomDebug.LogError($"[资源] 资源请求过多 - 长度:{count} 请求:{req.ResName}");
            return;
        }
        resRequestArray[(startIndex + Count++) % count] = req;
    }

    /// <summary>Returns an empty request if the queue is empty.</summary>
    public ResRequest Dequeue()
    {
        if (Count == 0) return new ResRequest();
        var oldest = resRequestArray[startIndex]!;
        resRequestArray[startIndex] = null;
        startIndex = (startIndex + 1) % count;
        Count--;
        return oldest;
    }
}
