using CusProtobuf;

namespace Vorn.Core;

/// <summary>What guests of a wedding call out.</summary>
public static class MarryTable
{
    public const string weddingCheerName = "weddingcheerecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (weddingCheerName, OnWeddingCheerLoaded));

    public static WeddingCheerECont? GetWeddingCheerECont(int id) => Own.weddingCheerEContList?.Find(row => row.id == id);

    static void OnWeddingCheerLoaded(string name, object? content) => Own.Take<WeddingCheerECont_Assemble>(name, content,
        static table => Own.weddingCheerEContList = table.weddingCheerEContList);

    sealed class Rows : TableRows
    {
        public List<WeddingCheerECont>? weddingCheerEContList;
    }
}

/// <summary>What married players are called after each other.</summary>
public static class MarryNickTable
{
    public const string weddingNickName = "nicknameecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (weddingNickName, OnWeddingNickLoaded));

    /// <returns>A format with "{0}" where the partner's name goes; empty for an unknown one.</returns>
    public static string GetNickNameECont(int id)
    {
        var row = Own.nickNameEContList?.FindLast(row => row.id == id);
        return row != null ? TextTable.GetTextByID((int)row.nickName)?.Replace("%s", "{0}") ?? "" : "";
    }

    static void OnWeddingNickLoaded(string name, object? content) => Own.Take<NickNameECont_Assemble>(name, content,
        static table => Own.nickNameEContList = table.nickNameEContList);

    sealed class Rows : TableRows
    {
        public List<NickNameECont>? nickNameEContList;
    }
}
