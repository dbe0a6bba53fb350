/*
 * Keeps the area rows of one table file in a shared holder and filters them by map. LoadData
 * registers GradeRangeLoaded, whose lambda fills the list that the lookup reads.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Map areas and the player levels that their monsters suit.</summary>
public static class GradeRangeTable
{
    public const string gradeInfoPath = "graderangeecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (gradeInfoPath, GradeRangeLoaded));

    /// <summary>Null before the table is loaded.</summary>
    public static List<GradeRangeECont>? GetGradeRangeListByMapID(int mapid) =>
        Data.gradeRangeEContList?.FindAll(row => row.mapId == mapid);

    static void GradeRangeLoaded(string name, object? content) => Data.Store<GradeRangeECont_Assemble>(name, content,
        static table => Data.gradeRangeEContList = table.gradeRangeEContList, "graderangeecont为空");

    sealed class Rows : TableRows
    {
        /// <summary>
        /// Stays a list because several rows can share a mapId; the lookup scans it each time and
        /// returns a new list, empty if no row matches.
        /// </summary>
        public List<GradeRangeECont>? gradeRangeEContList;
    }
}
