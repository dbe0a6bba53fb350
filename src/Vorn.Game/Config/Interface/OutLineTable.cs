using CusProtobuf;

namespace Vorn.Core;

/// <summary>The outlines of texts.</summary>
public static class OutLineTable
{
    public const string outlineEcontPath = "outlineecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (outlineEcontPath, OutLineEcontLoaded));

    public static void OutLineEcontLoaded(string name, object? oj) => Own.Take<OutlineECont_Assemble>(name, oj,
        static table => Own.outLineEcontDict = table.outlineEContList.LastById(static row => row.id), "描边表为空", isError: true);

    public static OutlineECont? GetOutLineEcont(uint id) => Own.outLineEcontDict.Find(id);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, OutlineECont>? outLineEcontDict;
    }
}
