using CusProtobuf;

namespace Vorn.Core;

/// <summary>Followers: follow distances (first row of the base table file) and stages (stored in Lua).</summary>
public static class FollowerTable
{
    static readonly LuaConfigTable stages = new(19);

    static Rows Data => Shared.Of<Rows>();

    static FollowerBaseECont? Base => Data.rows is [var first, ..] ? first : null;

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, ("followerbaseecont", FollowerBaseInfoLoaded));

    public static void FollowerBaseInfoLoaded(string name, object? content) =>
        Data.Store<FollowerBaseECont_Assemble>(name, content,
            static table => Data.rows = table.followerBaseEContList, "followerbaseecont为空");

    public static bool IsContainBaseFollowData() => Base != null;

    /// <param name="fieldName">"idlerange" or "followrange" in metres, "atktime" in seconds.</param>
    public static float GetBaseFollowerFloat(string fieldName) => fieldName switch
    {
        "idlerange" => Base?.idlerange ?? 0,
        "followrange" => Base?.followrange ?? 0,
        "atktime" => Base?.atktime ?? 0,
        _ => 0,
    };

    /// <param name="fieldName">"walkgap": two comma-separated numbers.</param>
    public static string GetBaseFollowerString(string fieldName) => fieldName == "walkgap" ? Base?.walkgap ?? "" : "";

    /// <summary>Whether the stage table has any data.</summary>
    public static bool IsContainFollowerStageData() => stages.Has(1);

    public static uint GetFollowerStageUIntByID(int id, string fieldName) => stages.UInt(id, fieldName);

    sealed class Rows : TableRows
    {
        public List<FollowerBaseECont>? rows;
    }
}

/// <summary>Followers' speech lines and their durations in seconds. Stored in Lua.</summary>
public static class FollowerTalkTable
{
    static readonly LuaConfigTable talks = new(38);

    public static uint GetFollowerTalkTableEContByID(int id, string fieldName) => talks.UInt(id, fieldName);
}
