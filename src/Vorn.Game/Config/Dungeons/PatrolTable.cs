using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Waypoints that auto-battle patrols while it finds no enemy.</summary>
public static class PatrolTable
{
    public const string patroleInfoPath = "patrolecont";

    const int None = -1;

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (patroleInfoPath, OnPatrolEcontLoaded));

    public static void OnPatrolEcontLoaded(string name, object? oj) => Data.Store<PatrolECont_Assemble>(name, oj,
        static table => Data.patrolInfoList = table.patrolEContList, "patrolecont为空", isError: true);

    /// <summary>Selects a dungeon's waypoints. Called when the player enters it.</summary>
    public static List<PatrolECont> SetCurDupPartrol(int dupId) // sic
    {
        Data.curPatrolIdx = None;
        Data.curDupPatrolEconts.Clear();
        if (Data.patrolInfoList != null) Data.curDupPatrolEconts.AddRange(Data.patrolInfoList.Where(row => row.mapId == dupId));
        return Data.curDupPatrolEconts;
    }

    public static List<PatrolECont> GetCurDupPartrol(int dupId) => // sic
        Data.curDupPatrolEconts.Exists(row => row.mapId != dupId) ? SetCurDupPartrol(dupId) : Data.curDupPatrolEconts;

    public static bool CheckCanPatrol() => GetCurDupPartrol(LevelManager.Instance.CurrentDupID).Count > 0;

    /// <summary>The position of a random waypoint other than the previous one; zero if the dungeon has none.</summary>
    public static Vector3 GetNextPatrolPoint()
    {
        var points = GetCurDupPartrol(LevelManager.Instance.CurrentDupID);
        if (points.Count == 0) return Vector3.Zero;
        int[] candidates = [.. Enumerable.Range(0, points.Count).Where(index => points.Count == 1 || index != Data.curPatrolIdx)];
        Data.curPatrolIdx = candidates[new Random((int)TimeManager.Instance.NowTime).Next(candidates.Length)];
        return DupDataManager.Instance.GetPosByID((int)points[Data.curPatrolIdx].virtualPointId);
    }

    sealed class Rows : TableRows
    {
        public List<PatrolECont>? patrolInfoList;
        public readonly List<PatrolECont> curDupPatrolEconts = [];

        /// <summary>Index of the waypoint returned last.</summary>
        public int curPatrolIdx = None;
    }
}
