using CusProtobuf;

namespace Vorn.Core;

/// <summary>Outfits that no player has put together: clothes, weapon, wing and mount of NPCs and costumes.</summary>
public static class BelongingTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, ("belongingsecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Own.Take<BelongingsECont_Assemble>(name, oj,
        static table => Own.belongDict = table.belongingsEContList.LastById(static row => row.lookingId));

    public static BelongingsECont? GetBelongsByID(uint id) => Own.belongDict.Find(id);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, BelongingsECont>? belongDict;
    }
}
