/*
 * Maps characters to their weight in a name's length. LoadData stores the callback and requests
 * the file, and BaseInfoLoaded refills the dictionary before it invokes the callback.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>How much single characters count in the length of a name.</summary>
public static class NameByteTable
{
    public const string namebyteEcontPath = "namebyteecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool> finish)
    {
        Own.onFinish = finish;
        TableFile.Request(namebyteEcontPath, BaseInfoLoaded);
    }

    public static void BaseInfoLoaded(string name, object? obj)
    {
        var table = TableFile.Read<NameByteECont_Assemble>(name, obj, "名字字节表为空", BaseInfoLoaded, CustomDebug.LogError);
        if (table == null) return;
        // The dictionary outlives a load, so entries that a new file lacks would otherwise remain.
        Own.nameByteDic.Clear();
        // A later row replaces an earlier one for the same word, and a null word is filed under ""
        // because a key can't be null.
        foreach (var row in table.nameByteEContList) Own.nameByteDic[row.word ?? ""] = row.wordNum;
        Own.onFinish?.Invoke(true);
    }

    /// <returns>0 for a character that isn't listed.</returns>
    public static uint GetWordNumByString(string str) => Own.nameByteDic.GetValueOrDefault(str);

    sealed class Rows
    {
        public Action<bool>? onFinish;
        public readonly Dictionary<string, uint> nameByteDic = [];
    }
}
