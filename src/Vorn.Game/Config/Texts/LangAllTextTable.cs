using CusProtobuf;

namespace Vorn.Core;

/// <summary>All characters that the texts need, so that fonts can be made ready for them. Row 1 has them.</summary>
public static class LangAllTextTable
{
    public const string configInfoPath = "langalltextecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (configInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? obj) => Own.Take<LangAllTextECont_Assemble>(name, obj,
        static table => Own.langEntityDict = table.langAllTextEContList.ById(static row => (int)row.id), "langalltextecont为空");

    public static LangAllTextECont? GetConfigByID(int id) => Own.langEntityDict.Find(id);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<int, LangAllTextECont>? langEntityDict;
    }
}
