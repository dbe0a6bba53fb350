/*
 * Finds feature rows by id in an index that FuncInfoLoaded builds in the shared Rows object when
 * the file requested by LoadData arrives.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>The titles of the game's features ("funcs").</summary>
public static class FuncTable
{
    public const string baseInfoPath = "funcecontcs";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (baseInfoPath, FuncInfoLoaded));

    public static void FuncInfoLoaded(string name, object? content) => Data.Store<FuncEContCS_Assemble>(name, content,
        static table => Data.funcDict = table.funcEContCSList.LastById(static row => row.id));

    /// <summary>
    /// Callers must expect null for an id without a row.
    /// </summary>
    public static FuncEContCS? GetFuncConfigByID(uint id) => Data.funcDict.Find(id);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, FuncEContCS>? funcDict;
    }
}
