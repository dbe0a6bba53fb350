using Vorn.Script;

namespace Vorn.Core;

/// <summary>The buffs that one message changed. One instance serves all notices, so it is valid only during the post.</summary>
public sealed class BuffChanges
{
    BuffInfo[] slots = new BuffInfo[4];

    [ForScripts] public int count { get; private set; }

    [ForScripts] public int maxCount => slots.Length;

    /// <summary>Only the first <see cref="count"/> entries are valid.</summary>
    [ForScripts] public BuffInfo[] changes => slots;

    [ForScripts]
    public void Add(BuffInfo record)
    {
        if (count == maxCount) Array.Resize(ref slots, count * 2);
        slots[count++] = record;
    }

    [ForScripts] public void Clear() => count = 0;
}
