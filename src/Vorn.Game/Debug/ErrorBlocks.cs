using System.Text;

namespace Vorn.Core;

/// <summary>A ring of text blocks holding recent errors. When it is full, the oldest block is discarded whole.</summary>
sealed class ErrorBlocks(int maxLength, int maxBlock)
{
    readonly Queue<StringBuilder> stringQueue = [];
    StringBuilder? netStringBuilder;

    /// <summary>Entries are never split, so a block may exceed the maximum length.</summary>
    public void Add(string entry)
    {
        if (netStringBuilder == null || netStringBuilder.Length > maxLength)
        {
            netStringBuilder = stringQueue.Count < maxBlock ? new StringBuilder() : stringQueue.Dequeue().Clear();
            stringQueue.Enqueue(netStringBuilder);
        }
        netStringBuilder.Append(entry);
    }

    /// <summary>Returns all text, oldest first, and clears the buffer.</summary>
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
