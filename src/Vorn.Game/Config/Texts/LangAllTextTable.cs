/*
 * Loads the character rows under configInfoPath and indexes them by id, so that GetConfigByID can
 * look one up once LoadData has stored them.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Row 1 lists every character that the game's texts use, so that glyphs can be pre-rendered.</summary>
public static class LangAllTextTable
{
    public const string configInfoPath = "langalltextecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (configInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? obj) => Data.Store<LangAllTextECont_Assemble>(name, obj,
        static table => Data.langEntityDict = table.langAllTextEContList.ById(static row => (int)row.id), "langalltextecont为空");

    public static LangAllTextECont? GetConfigByID(int id) => Data.langEntityDict.Find(id);

    sealed class Rows : TableRows
    {
        /// <summary>
        /// Null until BaseInfoLoaded stores a table. The row's id is cast to int to match the
        /// parameter of GetConfigByID.
        /// </summary>
        public OrderedDictionary<int, LangAllTextECont>? langEntityDict;
    }
}
