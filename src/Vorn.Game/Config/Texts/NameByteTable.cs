using CusProtobuf;

namespace Vorn.Core;

/// <summary>How much single characters count in the length of a name.</summary>
public static class NameByteTable
{
    public const string namebyteEcontPath = "namebyteecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (namebyteEcontPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? obj) => Own.Take<NameByteECont_Assemble>(name, obj,
        static table => Own.nameByteDic = table.nameByteEContList.LastById(static row => row.word ?? ""),
        "名字字节表为空", isError: true);

    /// <returns>0 for a character that isn't listed.</returns>
    public static uint GetWordNumByString(string str) => Own.nameByteDic.Find(str)?.wordNum ?? 0;

    sealed class Rows : TableRows
    {
        public OrderedDictionary<string, NameByteECont>? nameByteDic;
    }
}
