/*
 * Keeps the outfit rows keyed by lookingId: LoadData passes BaseInfoLoaded as the handler for the
 * table, and that fills the dictionary that GetBelongsByID searches.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Preset outfits for NPCs and costumes: clothes, weapon, wings and mount.</summary>
public static class BelongingTable
{
    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, ("belongingsecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Data.Store<BelongingsECont_Assemble>(name, oj,
        static table => Data.belongDict = table.belongingsEContList.LastById(static row => row.lookingId));

    public static BelongingsECont? GetBelongsByID(uint id) => Data.belongDict.Find(id);

    sealed class Rows : TableRows
    {
        /// <summary>
        /// Null until BaseInfoLoaded has stored a table, so lookups need the load first.
        /// </summary>
        public OrderedDictionary<uint, BelongingsECont>? belongDict;
    }
}
