using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>The points between which the automatic battle walks while it finds no enemy.</summary>
public static class PatrolTable
{
    public const string patroleInfoPath = "patrolecont";

    const int None = -1;

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (patroleInfoPath, OnPatrolEcontLoaded));

    public static void OnPatrolEcontLoaded(string name, object? oj) => Own.Take<PatrolECont_Assemble>(name, oj,
        static table => Own.patroleInfoList = table.patrolEContList, "patrolecont为空", isError: true);

    /// <summary>The player enters a dungeon.</summary>
    public static List<PatrolECont> SetCurDupPartrol(int dupId) // sic
    {
        Own.curPatrolIdx = None;
        Own.curDupPatrolEconts.Clear();
        if (Own.patroleInfoList != null) Own.curDupPatrolEconts.AddRange(Own.patroleInfoList.Where(row => row.mapId == dupId));
        return Own.curDupPatrolEconts;
    }

    public static List<PatrolECont> GetCurDupPartrol(int dupId) => // sic
        Own.curDupPatrolEconts.Exists(row => row.mapId != dupId) ? SetCurDupPartrol(dupId) : Own.curDupPatrolEconts;

    public static bool CheckCanPatrol() => GetCurDupPartrol(LevelManager.Instance.CurrentDupID).Count > 0;

    /// <summary>The place of any point but the last one; zero when the dungeon has none.</summary>
    public static Vector3 GetNextPatrolPoint()
    {
        var points = GetCurDupPartrol(LevelManager.Instance.CurrentDupID);
        if (points.Count == 0) return Vector3.Zero;
        int[] choice = [.. Enumerable.Range(0, points.Count).Where(place => points.Count == 1 || place != Own.curPatrolIdx)];
        Own.curPatrolIdx = choice[new Random((int)TimeManager.Instance.NowTime).Next(choice.Length)];
        return DupDataManager.Instance.GetPosByID((int)points[Own.curPatrolIdx].virtualPointId);
    }

    sealed class Rows : TableRows
    {
        public List<PatrolECont>? patroleInfoList;
        public readonly List<PatrolECont> curDupPatrolEconts = [];

        /// <summary>The point that was given last.</summary>
        public int curPatrolIdx = None;
    }
}
