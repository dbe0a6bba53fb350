namespace Vorn.Core;

/// <summary>The wings that players wear, which are actors of their own. The scripts keep them.</summary>
public static class WingTable
{
    static readonly HeldTable wings = new(20);

    public static bool IsContainWingEcont(int id) => wings.Has(id);

    public static uint GetWingEcontUIntByID(int id, string fieldName) => wings.UInt(id, fieldName);
}
