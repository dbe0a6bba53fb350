/*
 * Lends out MaterialValues objects that stay in the list and are reused after Clear, which resets
 * only the count. CopyOf repeats its last copy where it can, while CopyFor rents one on each call.
 */
namespace Vorn.Engine;

/// <summary>Pools short-lived copies of material values to avoid allocations.</summary>
sealed class MaterialValuesPool
{
    readonly List<MaterialValues> copies = [];
    int used;
    MaterialValues? lastOriginal, lastCopy;
    int lastStamp;

    /// <summary>Consecutive calls for the same unchanged values share one copy.</summary>
    public MaterialValues CopyOf(MaterialValues original)
    {
        if (lastCopy != null && original == lastOriginal && original.Version == lastStamp) return lastCopy;
        lastOriginal = original;
        lastStamp = original.Version;
        lastCopy = Rent();
        lastCopy.CopyFrom(original);
        return lastCopy;
    }

    public MaterialValues CopyFor(Shader shader, MaterialValues original)
    {
        var copy = Rent();
        copy.CopyByName(shader, original);
        return copy;
    }

    public void Clear()
    {
        used = 0;
        // Without this, CopyOf could return an object that has since been rented for other values.
        lastOriginal = null;
        lastCopy = null;
    }

    MaterialValues Rent()
    {
        if (used == copies.Count) copies.Add(new MaterialValues());
        return copies[used++];
    }
}
