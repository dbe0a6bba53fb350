using System.Runtime.InteropServices;

namespace Vorn.Core;

/// <summary>
/// Compares lists element by element, in order, by the elements' own equality. A missing list equals an empty one, and
/// two floats that are no number are equal.
/// </summary>
public static class CompareList<T>
{
    public static bool compare(List<T>? srclist, List<T>? targetlist) =>
        CollectionsMarshal.AsSpan(srclist).SequenceEqual(CollectionsMarshal.AsSpan(targetlist), comparer: null);

    public static bool compare(T[]? srclist, T[]? targetlist) =>
        srclist.AsSpan().SequenceEqual(targetlist, comparer: null);
}
