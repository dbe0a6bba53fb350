/*
 * Loads two files one after the other: the list of languages, then the mapping from device
 * language to language id. InfoLoaded stores the first and requests the second, whose handler
 * stores the mapping and invokes the callback that LoadData kept. The callback can therefore rely
 * on both.
 */
using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The languages of the game, and which of them suits a device.</summary>
public static class MultiLanguageTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action finish)
    {
        Own.onFinish = finish;
        TableFile.Request("multilanguageecont", InfoLoaded);
    }

    public static void InfoLoaded(string name, object? obj)
    {
        if (TableFile.Read<MultiLanguageECont_Assemble>(name, obj, "MultiLanguage数据为空", InfoLoaded) is not { } table) return;
        Own.econtList = table.multiLanguageEContList;
        // Requested only now, so a failed first file also holds back the second and the callback.
        TableFile.Request("systemlancodeecont", SystemLanCodeInfoLoaded);
    }

    public static void SystemLanCodeInfoLoaded(string name, object? obj)
    {
        var table = TableFile.Read<SystemLanCodeECont_Assemble>(name, obj, "SystemLanCode数据为空", SystemLanCodeInfoLoaded);
        // Leaves the earlier mapping as it was and skips the callback.
        if (table == null) return;
        Own.systemLanCodeDict = TableFile.ByKey(table.systemLanCodeEContList, static row => row.id);
        Own.onFinish?.Invoke();
    }

    /// <summary>In the order of the file; null before it is loaded.</summary>
    public static List<MultiLanguageECont>? GetMultiLanguageInfoList() => Own.econtList;

    /// <summary>
    /// Null for an unknown id and before the list is loaded.
    /// </summary>
    public static MultiLanguageECont? GetMultiLanguageInfo(uint id) => Own.econtList?.Find(row => row.id == id);

    /// <returns>-1 when no language suits the device.</returns>
    public static int GetLanguageIdBySystemLanguage() =>
        Own.systemLanCodeDict.TryGetValue((uint)App.Current.Device.Language, out var row) ? row.languageId : -1;

    sealed class Rows
    {
        public Action? onFinish;
        public List<MultiLanguageECont>? econtList;

        /// <summary>By <see cref="DeviceLanguage"/>.</summary>
        public Dictionary<uint, SystemLanCodeECont> systemLanCodeDict = [];
    }
}
