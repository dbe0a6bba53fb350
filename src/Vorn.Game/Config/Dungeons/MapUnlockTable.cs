using CusProtobuf;

namespace Vorn.Core;

/// <summary>What opens the maps of the world, in the order of the world map.</summary>
public static class MapUnlockTable
{
    public const string gradeInfoPath = "mapunlockecont";

    /// <summary>Null before it is loaded.</summary>
    public static List<MapUnlockECont>? MapUnlockEContList => Own.list;

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (gradeInfoPath, MapUnlockLoaded));

    public static MapUnlockECont? GetMapUnlockByID(int mapid) => Own.list?.Find(row => row.id == mapid);

    static void MapUnlockLoaded(string name, object? content) => Own.Take<MapUnlockECont_Assemble>(name, content,
        static table => Own.list = table.mapUnlockEContList, "mapunlockecont为空");

    sealed class Rows : TableRows
    {
        public List<MapUnlockECont>? list;
    }
}
