using CusProtobuf;

namespace Vorn.Core;

/// <summary>The titles of the game's functions.</summary>
public static class FuncTable
{
    public const string baseInfoPath = "funcecontcs";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (baseInfoPath, FuncInfoLoaded));

    public static void FuncInfoLoaded(string name, object? content) => Own.Take<FuncEContCS_Assemble>(name, content,
        static table => Own.funcDict = table.funcEContCSList.LastById(static row => row.id));

    public static FuncEContCS? GetFuncConfigByID(uint id) => Own.funcDict.Find(id);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, FuncEContCS>? funcDict;
    }
}
