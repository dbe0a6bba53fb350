namespace Vorn.Core;

/// <summary>A wish for an asset of a cache.</summary>
public sealed record ResRequest(string ResName = "", LoadResFinishDelegate? CallBack = null, bool IsDependenceRes = false);

/// <summary>Requests that wait for their turn, in a ring that never grows.</summary>
/// <param name="count">How many it can hold.</param>
public sealed class ResRequestQueue(int count)
{
    readonly ResRequest?[] resRequestArray = new ResRequest?[count];
    int startIndex;

    public int Count { get; private set; }

    /// <summary>A request that there is no room for is lost.</summary>
    public void Enqueue(ResRequest req)
    {
        if (Count == count)
        {
            CustomDebug.LogError($"[资源] 资源请求过多 - 长度:{count} 请求:{req.ResName}");
            return;
        }
        resRequestArray[(startIndex + Count++) % count] = req;
    }

    /// <summary>The oldest request; an empty one when there is none.</summary>
    public ResRequest Dequeue()
    {
        if (Count == 0) return new ResRequest();
        var oldest = resRequestArray[startIndex]!;
        resRequestArray[startIndex] = null;
        (startIndex, Count) = ((startIndex + 1) % count, Count - 1);
        return oldest;
    }
}
