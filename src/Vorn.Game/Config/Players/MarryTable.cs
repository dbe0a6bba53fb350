/*
 * Holds two independent tables, wedding cheers and the nicknames of married players. Each class
 * has its own Rows type and thus its own shared state, and must be loaded by its own LoadData.
 * Both keep the file's list and search it by id.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Cheers of wedding guests.</summary>
public static class MarryTable
{
    public const string weddingCheerName = "weddingcheerecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (weddingCheerName, OnWeddingCheerLoaded));

    /// <summary>
    /// The first row with the id wins; null if there is none or nothing is loaded.
    /// </summary>
    public static WeddingCheerECont? GetWeddingCheerECont(int id) => Data.weddingCheerEContList?.Find(row => row.id == id);

    static void OnWeddingCheerLoaded(string name, object? content) => Data.Store<WeddingCheerECont_Assemble>(name, content,
        static table => Data.weddingCheerEContList = table.weddingCheerEContList);

    sealed class Rows : TableRows
    {
        public List<WeddingCheerECont>? weddingCheerEContList;
    }
}

/// <summary>Nicknames of married players, which include the partner's name.</summary>
public static class MarryNickTable
{
    public const string weddingNickName = "nicknameecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (weddingNickName, OnWeddingNickLoaded));

    /// <returns>A format string with "{0}" for the partner's name; empty for an unknown id.</returns>
    public static string GetNickNameECont(int id)
    {
        // Searches from the end, so here the last row wins if an id occurs twice.
        var row = Data.nickNameEContList?.FindLast(row => row.id == id);
        // The row holds only a text id. A text such as "%s's hero" becomes "{0}'s hero", ready for
        // string.Format, and a missing text gives "".
        return row != null ? TextTable.GetTextByID((int)row.nickName)?.Replace("%s", "{0}") ?? "" : "";
    }

    static void OnWeddingNickLoaded(string name, object? content) => Data.Store<NickNameECont_Assemble>(name, content,
        static table => Data.nickNameEContList = table.nickNameEContList);

    sealed class Rows : TableRows
    {
        public List<NickNameECont>? nickNameEContList;
    }
}
