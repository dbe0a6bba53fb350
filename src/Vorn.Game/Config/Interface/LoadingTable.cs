using CusProtobuf;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>The pictures that are shown while a map is loaded: those of the dungeon, else those for the player's level.</summary>
public static class LoadingTable
{
    public const string loadingInfoPath = "loadingecont";

    /// <summary>After so many draws of the same picture it is shown again.</summary>
    const int Tries = 100;

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (loadingInfoPath, BaseInfoLoaded));

    /// <summary>A picture other than the last one, if there is a choice; null or "" for none.</summary>
    public static string? FindNextLoadingImg() => FindByDupID() is { Length: > 0 } picture ? picture : FindByLevel();

    static void BaseInfoLoaded(string name, object? content) => Own.Take<LoadingECont_Assemble>(name, content, static table =>
    {
        if (table.loadingEContList.Count > 0) Own.loadingList = table.loadingEContList.ConvertAll(Analyse);
    });

    static LoadingData Analyse(LoadingECont row)
    {
        var data = new LoadingData { textureNameID = row.loadingImg };
        if (row.lvl.Length == 0) (data.minLevel, data.maxLevel) = (0, 0);
        else if (CellText.Integers(row.lvl) is [var lowest, var highest]) (data.minLevel, data.maxLevel) = (lowest, highest);
        if (row.dup.Length > 0) data.dupIDArray = [.. CellText.Integers(row.dup)];
        return data;
    }

    /// <summary>The pictures take turns with the one that was shown last.</summary>
    static string? FindByDupID()
    {
        var dungeon = LevelManager.Instance.CurrentDupID;
        var pictures = PicturesWhere(data => data.dupIDArray?.Contains(dungeon) == true && data.TextureName is { Length: > 0 });
        if (pictures.Count == 0) return null;
        return Own.curLoadingName = pictures.Find(static picture => picture != Own.curLoadingName) ?? pictures[^1];
    }

    static string? FindByLevel()
    {
        var level = UserDataManager.Instance.Level;
        var pictures = PicturesWhere(data => data.minLevel <= level && level <= data.maxLevel);
        return pictures.Count > 0 ? GetRandomName(pictures) : null;
    }

    static List<string?> PicturesWhere(Func<LoadingData, bool> fits) =>
        Own.loadingList?.Where(fits).Select(static data => data.TextureName).Distinct().ToList() ?? [];

    static string? GetRandomName(List<string?> pictures)
    {
        string? picture = null;
        for (var i = 0; i < Tries; i++)
        {
            picture = pictures[App.Current.Random.Next(pictures.Count)];
            if (picture != Own.curLoadingName) return Own.curLoadingName = picture;
        }
        return picture;
    }

    sealed class Rows : TableRows
    {
        public List<LoadingData>? loadingList;

        /// <summary>The picture that was shown last.</summary>
        public string? curLoadingName;
    }
}
