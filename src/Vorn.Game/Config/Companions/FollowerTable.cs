using CusProtobuf;

namespace Vorn.Core;

/// <summary>Followers: how near they keep, from the first row of a file, and their stages, which the scripts keep.</summary>
public static class FollowerTable
{
    static readonly HeldTable stages = new(19);

    static Rows Own => Shared.Of<Rows>();

    static FollowerBaseECont? Base => Own.rows is [var first, ..] ? first : null;

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, ("followerbaseecont", FollowerBaseInfoLoaded));

    public static void FollowerBaseInfoLoaded(string name, object? content) => Own.Take<FollowerBaseECont_Assemble>(name, content,
        static table => Own.rows = table.followerBaseEContList, "followerbaseecont为空");

    public static bool IsContainBaseFollowData() => Base != null;

    /// <param name="fieldName">"idlerange" or "followrange" in metres, "atktime" in seconds.</param>
    public static float GetBaseFollowerFloat(string fieldName) => fieldName switch
    {
        "idlerange" => Base?.idlerange ?? 0,
        "followrange" => Base?.followrange ?? 0,
        "atktime" => Base?.atktime ?? 0,
        _ => 0,
    };

    /// <param name="fieldName">"walkgap": two numbers between a comma.</param>
    public static string GetBaseFollowerString(string fieldName) => fieldName == "walkgap" ? Base?.walkgap ?? "" : "";

    /// <summary>Whether there are stages at all.</summary>
    public static bool IsContainFollowerStageData() => stages.Has(1);

    public static uint GetFollowerStageUIntByID(int id, string fieldName) => stages.UInt(id, fieldName);

    sealed class Rows : TableRows
    {
        public List<FollowerBaseECont>? rows;
    }
}

/// <summary>What followers say, and for how many seconds. The scripts keep it.</summary>
public static class FollowerTalkTable
{
    static readonly HeldTable talks = new(38);

    public static uint GetFollowerTalkTableEContByID(int id, string fieldName) => talks.UInt(id, fieldName);
}
