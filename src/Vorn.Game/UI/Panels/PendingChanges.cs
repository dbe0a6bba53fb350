using Vorn.Core;

namespace Vorn.UI;

/// <summary>The changes that were made to a panel before it had loaded, in order of first occurrence.</summary>
sealed class PendingChanges
{
    readonly List<CompChangeReq> cacheChangeList = [];

    /// <summary>Replaces an earlier change of the same type to the same element.</summary>
    public void Add(CompChangeReq change)
    {
        var index = cacheChangeList.FindIndex(earlier => change.Replaces(earlier));
        if (index >= 0) cacheChangeList[index] = change;
        else cacheChangeList.Add(change);
    }

    /// <summary>Removes and returns all changes.</summary>
    public CompChangeReq[] Take()
    {
        var changes = cacheChangeList.ToArray();
        Clear();
        return changes;
    }

    public void Clear() => cacheChangeList.Clear();
}
