namespace Vorn.Core;

/// <summary>Portraits: those that players choose, and one for each career and sex. The scripts keep both.</summary>
public static class ProfileTable
{
    static readonly HeldTable chosen = new(33), plain = new(47);

    public static uint GetProfileUIntByID(int id, string fieldName) => chosen.UInt(id, fieldName);

    public static uint GetProfileHeadUIntByID(int id, string fieldName) => plain.UInt(id, fieldName);
}
