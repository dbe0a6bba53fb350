using CusProtobuf;

namespace Vorn.Core;

/// <summary>The resource files that some languages have versions of their own of.</summary>
public static class DiffLanguageResTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action finish)
    {
        Own.onfinish = finish;
        TableFile.Request("difflanguageresecont", InfoLoaded);
    }

    public static void InfoLoaded(string name, object? obj)
    {
        var table = TableFile.Read<DiffLanguageResECont_Assemble>(name, obj, "DiffLanguageRes数据为空", InfoLoaded);
        if (table == null) return;
        Own.econtList = table.diffLanguageResEContList;
        Own.onfinish?.Invoke();
    }

    /// <summary>Null before the file is loaded.</summary>
    public static List<DiffLanguageResECont>? GetDiffLanguageResInfoList() => Own.econtList;

    sealed class Rows
    {
        public Action? onfinish;
        public List<DiffLanguageResECont>? econtList;
    }
}
