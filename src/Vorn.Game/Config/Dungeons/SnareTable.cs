/*
 * Indexes trap rows by id when their file arrives, so that a lookup needs no scan of the table.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Traps: their range and visuals.</summary>
public static class SnareTable
{
    public const string snareInfoPath = "snareecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (snareInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Data.Store<SnareECont_Assemble>(name, oj,
        static table => Data.snareDict = table.snareEContList.ById(static row => row.id));

    /// <summary>
    /// The cast matches the unsigned key of the index. Without overflow checking, a negative id
    /// wraps: -1 looks up 4294967295.
    /// </summary>
    public static SnareECont? GetSnareByID(int snareID) => Data.snareDict.Find((uint)snareID);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, SnareECont>? snareDict;
    }
}
