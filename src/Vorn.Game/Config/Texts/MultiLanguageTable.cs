using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The supported languages and their mapping from device languages.</summary>
public static class MultiLanguageTable
{
    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action finish) => Data.Load(_ => finish(), ("multilanguageecont", InfoLoaded));

    public static void InfoLoaded(string name, object? obj) => Data.Store<MultiLanguageECont_Assemble>(name, obj, static table =>
    {
        Data.econtList = table.multiLanguageEContList;
        Data.Request("systemlancodeecont", SystemLanCodeInfoLoaded);
    }, "MultiLanguage数据为空");

    public static void SystemLanCodeInfoLoaded(string name, object? obj) => Data.Store<SystemLanCodeECont_Assemble>(name, obj,
        static table => Data.systemLanCodeDict = table.systemLanCodeEContList.ById(static row => row.id), "SystemLanCode数据为空");

    /// <summary>In file order; null until the table is loaded.</summary>
    public static List<MultiLanguageECont>? GetMultiLanguageInfoList() => Data.econtList;

    public static MultiLanguageECont? GetMultiLanguageInfo(uint id) => Data.econtList?.Find(row => row.id == id);

    /// <returns>-1 if the device's language has no mapping.</returns>
    public static int GetLanguageIdBySystemLanguage() =>
        Data.systemLanCodeDict.Find((uint)App.Current.Device.Language)?.languageId ?? -1;

    sealed class Rows : TableRows
    {
        public List<MultiLanguageECont>? econtList;

        /// <summary>Keyed by <see cref="DeviceLanguage"/>.</summary>
        public OrderedDictionary<uint, SystemLanCodeECont>? systemLanCodeDict;
    }
}
