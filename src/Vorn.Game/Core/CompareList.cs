using System.Runtime.InteropServices;

namespace Vorn.Core;

/// <summary>
/// Compares lists element by element with the default equality comparer. A null list equals an empty one, and NaN
/// equals NaN.
/// </summary>
public static class CompareList<T>
{
    public static bool compare(List<T>? srclist, List<T>? targetList) =>
        CollectionsMarshal.AsSpan(srclist).SequenceEqual(CollectionsMarshal.AsSpan(targetList), comparer: null);

    public static bool compare(T[]? srclist, T[]? targetList) =>
        srclist.AsSpan().SequenceEqual(targetList, comparer: null);
}
