using System.Text;

namespace Vorn.Core;

/// <summary>The text of the newest errors, in a few blocks: for a new one, the oldest gives way whole.</summary>
sealed class ErrorBlocks(int maxLength, int maxBlock)
{
    readonly Queue<StringBuilder> stringQueue = [];
    StringBuilder? netStringBuilder;

    /// <summary>An entry is never parted, so a block may end up longer than it should.</summary>
    public void Add(string entry)
    {
        if (netStringBuilder == null || netStringBuilder.Length > maxLength)
        {
            netStringBuilder = stringQueue.Count < maxBlock ? new StringBuilder() : stringQueue.Dequeue().Clear();
            stringQueue.Enqueue(netStringBuilder);
        }
        netStringBuilder.Append(entry);
    }

    /// <summary>All of it, oldest first. It is gone from here then.</summary>
    public string Take()
    {
        var text = string.Concat(stringQueue);
        Clear();
        return text;
    }

    public void Clear()
    {
        stringQueue.Clear();
        netStringBuilder = null;
    }
}
