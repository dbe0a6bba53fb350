using CusProtobuf;

namespace Vorn.Core;

/// <summary>The resource files that some languages have versions of their own of.</summary>
public static class DiffLanguageResTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action finish) => Own.Load(_ => finish(), ("difflanguageresecont", InfoLoaded));

    public static void InfoLoaded(string name, object? obj) => Own.Take<DiffLanguageResECont_Assemble>(name, obj,
        static table => Own.econtList = table.diffLanguageResEContList, "DiffLanguageRes数据为空");

    /// <summary>Null before the file is loaded.</summary>
    public static List<DiffLanguageResECont>? GetDiffLanguageResInfoList() => Own.econtList;

    sealed class Rows : TableRows
    {
        public List<DiffLanguageResECont>? econtList;
    }
}
