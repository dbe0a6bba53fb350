using CusProtobuf;

namespace Vorn.Core;

/// <summary>The weight of individual characters when a name's length is measured.</summary>
public static class NameByteTable
{
    public const string namebyteEcontPath = "namebyteecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (namebyteEcontPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? obj) => Data.Store<NameByteECont_Assemble>(name, obj,
        static table => Data.nameByteDic = table.nameByteEContList.LastById(static row => row.word ?? ""),
        "名字字节表为空", isError: true);

    /// <returns>0 for a character that isn't listed.</returns>
    public static uint GetWordNumByString(string str) => Data.nameByteDic.Find(str)?.wordNum ?? 0;

    sealed class Rows : TableRows
    {
        public OrderedDictionary<string, NameByteECont>? nameByteDic;
    }
}
