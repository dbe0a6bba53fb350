using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The languages of the game, and which of them suits a device.</summary>
public static class MultiLanguageTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action finish) => Own.Load(_ => finish(), ("multilanguageecont", InfoLoaded));

    public static void InfoLoaded(string name, object? obj) => Own.Take<MultiLanguageECont_Assemble>(name, obj, static table =>
    {
        Own.econtList = table.multiLanguageEContList;
        Own.Request("systemlancodeecont", SystemLanCodeInfoLoaded);
    }, "MultiLanguage数据为空");

    public static void SystemLanCodeInfoLoaded(string name, object? obj) => Own.Take<SystemLanCodeECont_Assemble>(name, obj,
        static table => Own.systemLanCodeDict = table.systemLanCodeEContList.ById(static row => row.id), "SystemLanCode数据为空");

    /// <summary>In the order of the file; null before it is loaded.</summary>
    public static List<MultiLanguageECont>? GetMultiLanguageInfoList() => Own.econtList;

    public static MultiLanguageECont? GetMultiLanguageInfo(uint id) => Own.econtList?.Find(row => row.id == id);

    /// <returns>-1 when no language suits the device.</returns>
    public static int GetLanguageIdBySystemLanguage() =>
        Own.systemLanCodeDict.Find((uint)App.Current.Device.Language)?.languageId ?? -1;

    sealed class Rows : TableRows
    {
        public List<MultiLanguageECont>? econtList;

        /// <summary>By <see cref="DeviceLanguage"/>.</summary>
        public OrderedDictionary<uint, SystemLanCodeECont>? systemLanCodeDict;
    }
}
