using CusProtobuf;

namespace Vorn.Core;

/// <summary>What becomes of players who kill others.</summary>
public static class PKRuleTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, ("pkruleecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Own.Take<PkRuleECont_Assemble>(name, oj,
        static table => Own.pkList = table.pkRuleEContList);

    /// <summary>Whether a player's name is red for all.</summary>
    public static bool NeedShowRedName(int pkValue) =>
        Own.pkList?.Exists(row => row.redname == 1 && row.gap1 <= pkValue && pkValue <= row.gap2) == true;

    sealed class Rows : TableRows
    {
        public List<PkRuleECont>? pkList;
    }
}
