/*
 * Picks the name of the next loading image from rows that Analyse has turned into level ranges and
 * dungeon lists. FindNextLoadingImg tries the rows of the current dungeon first and falls back to
 * those whose range holds the player's level. Both ways share curLoadingName, which they compare
 * with to avoid showing an image twice in a row.
 */
using CusProtobuf;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Loading screen images, chosen by dungeon or, failing that, by player level.</summary>
public static class LoadingTable
{
    public const string loadingInfoPath = "loadingecont";

    /// <summary>Random picks made before the previous image is allowed to repeat.</summary>
    const int MaxAttempts = 100;

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (loadingInfoPath, BaseInfoLoaded));

    /// <summary>Returns an image, avoiding the previous one if possible; null or "" for none.</summary>
    public static string? FindNextLoadingImg() => FindByDupID() is { Length: > 0 } image ? image : FindByLevel();

    static void BaseInfoLoaded(string name, object? content) => Data.Store<LoadingECont_Assemble>(name, content, static table =>
    {
        // An empty table leaves the earlier list in place.
        if (table.loadingEContList.Count > 0) Data.loadingList = table.loadingEContList.ConvertAll(Analyse);
    });

    static LoadingData Analyse(LoadingECont row)
    {
        var data = new LoadingData { textureNameID = row.loadingImg };
        // An empty cell becomes the range 0 to 0, which only level 0 matches, so such a row is in
        // practice found by dungeon. A cell without exactly two numbers sets neither limit.
        if (row.lvl.Length == 0)
        {
            data.minLevel = 0;
            data.maxLevel = 0;
        }
        else if (CellText.Integers(row.lvl) is [var lowest, var highest])
        {
            data.minLevel = lowest;
            data.maxLevel = highest;
        }
        if (row.dup.Length > 0) data.dupIDArray = [.. CellText.Integers(row.dup)];
        return data;
    }

    /// <summary>Returns the dungeon's first image that differs from the previous one.</summary>
    static string? FindByDupID()
    {
        var dungeon = LevelManager.Instance.CurrentDupID;
        var images = ImagesWhere(data => data.dupIDArray?.Contains(dungeon) == true && data.TextureName is { Length: > 0 });
        if (images.Count == 0) return null;
        // With images A and B, A is followed by B and B by A. The names are distinct and not
        // empty, so Find gives null only when the sole image is the previous one, and that is then
        // repeated.
        return Data.curLoadingName = images.Find(static image => image != Data.curLoadingName) ?? images[^1];
    }

    static string? FindByLevel()
    {
        var level = UserDataManager.Instance.Level;
        // Both limits belong to the range.
        var images = ImagesWhere(data => data.minLevel <= level && level <= data.maxLevel);
        return images.Count > 0 ? GetRandomName(images) : null;
    }

    /// <summary>
    /// Distinct gives an image the same chance in the random pick however many rows name it. The
    /// result is empty before the table is loaded.
    /// </summary>
    static List<string?> ImagesWhere(Func<LoadingData, bool> filter) =>
        Data.loadingList?.Where(filter).Select(static data => data.TextureName).Distinct().ToList() ?? [];

    /// <summary>
    /// The list must not be empty, as the index would then be out of range; FindByLevel checks
    /// this.
    /// </summary>
    static string? GetRandomName(List<string?> images)
    {
        string? image = null;
        for (var i = 0; i < MaxAttempts; i++)
        {
            image = images[App.Current.Random.Next(images.Count)];
            if (image != Data.curLoadingName) return Data.curLoadingName = image;
        }
        // Reached only when every pick equalled the previous image, as with a single candidate, so
        // curLoadingName is already right.
        return image;
    }

    sealed class Rows : TableRows
    {
        public List<LoadingData>? loadingList;

        /// <summary>The image shown last.</summary>
        public string? curLoadingName;
    }
}
