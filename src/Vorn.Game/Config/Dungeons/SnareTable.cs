using CusProtobuf;

namespace Vorn.Core;

/// <summary>Traps: how far they reach and what shows them.</summary>
public static class SnareTable
{
    public const string snareInfoPath = "snareecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (snareInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Own.Take<SnareECont_Assemble>(name, oj,
        static table => Own.snareDict = table.snareEContList.ById(static row => row.id));

    public static SnareECont? GetSnareByID(int snareid) => Own.snareDict.Find((uint)snareid);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, SnareECont>? snareDict;
    }
}
