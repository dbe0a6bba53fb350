/*
 * Holds the rows that pair a file name with its comma-separated language ids;
 * MultiLanguageManager.SetDiffResInfo builds its lookup from them, so a load that comes later
 * leaves that lookup empty.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Lists the resource files that have localised versions.</summary>
public static class DiffLanguageResTable
{
    static Rows Data => Shared.Of<Rows>();

    /// <summary>
    /// The load's result is discarded, so finish can't tell whether the rows arrived.
    /// </summary>
    public static void LoadData(Action finish) => Data.Load(_ => finish(), ("difflanguageresecont", InfoLoaded));

    public static void InfoLoaded(string name, object? obj) => Data.Store<DiffLanguageResECont_Assemble>(name, obj,
        static table => Data.econtList = table.diffLanguageResEContList, "DiffLanguageRes数据为空");

    /// <summary>Null before the file is loaded.</summary>
    public static List<DiffLanguageResECont>? GetDiffLanguageResInfoList() => Data.econtList;

    sealed class Rows : TableRows
    {
        public List<DiffLanguageResECont>? econtList;
    }
}
