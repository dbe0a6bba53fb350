using CusProtobuf;

namespace Vorn.Core;

/// <summary>Penalties for player killing (PK).</summary>
public static class PKRuleTable
{
    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, ("pkruleecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Data.Store<PkRuleECont_Assemble>(name, oj,
        static table => Data.pkList = table.pkRuleEContList);

    /// <summary>Whether a player with this PK value is shown with a red name.</summary>
    public static bool NeedShowRedName(int pkValue) =>
        Data.pkList?.Exists(row => row.redname == 1 && row.gap1 <= pkValue && pkValue <= row.gap2) == true;

    sealed class Rows : TableRows
    {
        public List<PkRuleECont>? pkList;
    }
}
