/*
 * Looks up text outline rows by id. LoadData names OutLineEcontLoaded as the handler of its file,
 * and that handler builds the id index in the shared Rows object from which GetOutLineEcont reads.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Text outline styles.</summary>
public static class OutLineTable
{
    public const string outlineEcontPath = "outlineecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (outlineEcontPath, OutLineEcontLoaded));

    public static void OutLineEcontLoaded(string name, object? oj) => Data.Store<OutlineECont_Assemble>(name, oj,
        static table => Data.outLineEcontDict = table.outlineEContList.LastById(static row => row.id), "描边表为空", isError: true);

    public static OutlineECont? GetOutLineEcont(uint id) => Data.outLineEcontDict.Find(id);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, OutlineECont>? outLineEcontDict;
    }
}
