/*
 * Loads the character table and finds its rows by id. LoadData keeps the callback in the shared
 * Rows object, and BaseInfoLoaded invokes it after the rows are in place.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>All characters that the texts need, so that fonts can be made ready for them. Row 1 has them.</summary>
public static class LangAllTextTable
{
    public const string configInfoPath = "langalltextecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool> finish)
    {
        // Set before the request because BaseInfoLoaded takes it from here; a second call replaces
        // the first callback.
        Own.onFinish = finish;
        TableFile.Request(configInfoPath, BaseInfoLoaded);
    }

    public static void BaseInfoLoaded(string name, object? obj)
    {
        // Without a table, the earlier rows stay.
        if (TableFile.Read<LangAllTextECont_Assemble>(name, obj, "langalltextecont为空", BaseInfoLoaded) is not { } table) return;
        Own.langEntityDict = TableFile.ByKey(table.langAllTextEContList, static row => (int)row.id);
        Own.onFinish?.Invoke(true);
    }

    public static LangAllTextECont? GetConfigByID(int id) => Own.langEntityDict.GetValueOrDefault(id);

    sealed class Rows
    {
        public Action<bool>? onFinish;
        public Dictionary<int, LangAllTextECont> langEntityDict = [];
    }
}
