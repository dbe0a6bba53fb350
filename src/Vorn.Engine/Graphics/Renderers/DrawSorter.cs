using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>
/// Orders the draws of one camera. Opaque draws come first, grouped by pass and then by material, with the groups in the order
/// of their nearest members and each group front to back: few state changes, and most hidden pixels still fail the depth test.
/// Transparent draws follow by sorting order, then back to front. Ties keep the order of submission.
/// </summary>
/// <remarks>
/// The ground's pixels are costly and often covered, so a graphics card draws it after all other opaque surfaces. Under software
/// rendering it comes before figures and outlines: the main thread prepares their vertices while worker threads paint the
/// ground. That took 12 to 20% off a frame.
/// </remarks>
sealed class DrawSorter
{
    const ulong Transparent = 1UL << 63;
    const int SortingOrderLimit = 1 << 30;

    readonly List<DrawKey> keys = [];
    readonly List<(Surface Surface, int PassNumber, bool IsSkinned)> draws = [];
    readonly Dictionary<object, uint> ranks = new(ReferenceEqualityComparer.Instance);
    int opaqueCount;

    public void Clear()
    {
        keys.Clear();
        draws.Clear();
        opaqueCount = 0;
    }

    /// <param name="passNumber">Counts the passes of one draw from 0; they stay in that order.</param>
    public void Add(in Surface surface, int passNumber, bool isSkinned, int sortingOrder, float depth)
    {
        ulong order = Ascending(depth);
        if (surface.Pass.Queue == DrawQueue.Transparent)
        {
            var layer = (ulong)(Math.Clamp(sortingOrder, -SortingOrderLimit, SortingOrderLimit - 1) + SortingOrderLimit);
            order = Transparent | (layer << 32) | ~Ascending(depth);
        }
        else
        {
            opaqueCount++;
        }
        keys.Add(new DrawKey(order, keys.Count));
        draws.Add((surface, passNumber, isSkinned));
    }

    /// <param name="isSoftware">Chooses where the ground is drawn.</param>
    public ReadOnlySpan<DrawKey> Sort(bool isSoftware)
    {
        var sorted = CollectionsMarshal.AsSpan(keys);
        sorted.Sort();
        GroupByMaterial(sorted[..opaqueCount], isSoftware);
        return sorted;
    }

    /// <summary>Remaps a float's bits so that unsigned integer order matches float order.</summary>
    static uint Ascending(float value)
    {
        var bits = BitConverter.SingleToUInt32Bits(value);
        return (bits & 0x80000000) != 0 ? ~bits : bits | 0x80000000;
    }

    void GroupByMaterial(Span<DrawKey> frontToBack, bool isSoftware)
    {
        for (var i = 0; i < frontToBack.Length; i++)
        {
            var index = frontToBack[i].Index;
            var ((pass, values, _), passNumber, isSkinned) = draws[index];
            var stage = pass.Queue == DrawQueue.Ground ? 1 : isSoftware && (isSkinned || passNumber > 0) ? 2 : 0;
            // From the top: 4 bits of stage, 4 of pass number, 16 of pass rank, 20 of material rank, 20 of depth rank.
            var order = ((ulong)stage << 60) | ((ulong)Math.Min(passNumber, 15) << 56)
                | ((ulong)(ushort)RankOf(pass) << 40) | ((ulong)RankOf(values) << 20) | (uint)i;
            frontToBack[i] = new DrawKey(order, index);
        }
        ranks.Clear();
        frontToBack.Sort();
    }

    /// <summary>Numbers passes and materials in the order in which they first occur.</summary>
    uint RankOf(object group)
    {
        ref var rank = ref CollectionsMarshal.GetValueRefOrAddDefault(ranks, group, out var exists);
        return exists ? rank : rank = (uint)ranks.Count;
    }
}

/// <param name="Index">The draw's position in the order of submission.</param>
readonly record struct DrawKey(ulong Order, int Index) : IComparable<DrawKey>
{
    public int CompareTo(DrawKey other) => Order != other.Order ? Order.CompareTo(other.Order) : Index.CompareTo(other.Index);
}
