/*
 * Holds the map unlock rows as a list, because their order matters, and finds one by map id once
 * LoadData's callback has stored them.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Unlock conditions of the maps, in world map order.</summary>
public static class MapUnlockTable
{
    public const string gradeInfoPath = "mapunlockecont";

    /// <summary>Null until the table is loaded.</summary>
    public static List<MapUnlockECont>? MapUnlockEContList => Data.list;

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (gradeInfoPath, MapUnlockLoaded));

    /// <summary>
    /// Scans from the start, so the first of any duplicate ids wins. Null means either an unknown
    /// id or a table not yet loaded.
    /// </summary>
    public static MapUnlockECont? GetMapUnlockByID(int mapid) => Data.list?.Find(row => row.id == mapid);

    static void MapUnlockLoaded(string name, object? content) => Data.Store<MapUnlockECont_Assemble>(name, content,
        static table => Data.list = table.mapUnlockEContList, "mapunlockecont为空");

    sealed class Rows : TableRows
    {
        /// <summary>
        /// MapUnlockEContList hands out this very list, so sorting or editing it there also changes
        /// what GetMapUnlockByID sees.
        /// </summary>
        public List<MapUnlockECont>? list;
    }
}
