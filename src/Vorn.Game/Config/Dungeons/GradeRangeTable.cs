using CusProtobuf;

namespace Vorn.Core;

/// <summary>The areas of the maps, and for whom their monsters are right.</summary>
public static class GradeRangeTable
{
    public const string gradeInfoPath = "graderangeecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (gradeInfoPath, GradeRangeLoaded));

    /// <summary>Null before the table is loaded.</summary>
    public static List<GradeRangeECont>? GetGradeRangeListByMapID(int mapid) =>
        Own.gradeRangeEContList?.FindAll(row => row.mapId == mapid);

    static void GradeRangeLoaded(string name, object? content) => Own.Take<GradeRangeECont_Assemble>(name, content,
        static table => Own.gradeRangeEContList = table.gradeRangeEContList, "graderangeecont为空");

    sealed class Rows : TableRows
    {
        public List<GradeRangeECont>? gradeRangeEContList;
    }
}
