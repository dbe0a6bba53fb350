using System.Globalization;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>
/// Peak levels: above a threshold, a player's level is shown as an icon plus a number that restarts from a low value.
/// Each row starts one such band of levels.
/// </summary>
public static class PeakLvlTable
{
    public const string peakLvlInfoPath = "peaklvlecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (peakLvlInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? content) => Data.Store<PeakLvlECont_Assemble>(name, content,
        static table => Data.peakLvlInfoList = table.peakLvlEContList);

    /// <param name="peakLvl">A row id, not a level.</param>
    public static PeakLvlECont? GetPeakLvlConfigByID(int peakLvl) => Data.peakLvlInfoList?.Find(row => row.id == peakLvl);

    public static List<PeakLvlECont>? getPeakLvlPropEContList() => Data.peakLvlInfoList;

    public static string GetPeakLvlIcon(int peakLvl) => BandOf(peakLvl)?.icon ?? "";

    /// <summary>The amount subtracted from the level for display.</summary>
    public static int GetPeakDecreaseLvl(int peakLvl) => (int)(BandOf(peakLvl)?.decreaseLvl ?? 0);

    public static string? GetPeakLvlName(int peakLvl) => BandOf(peakLvl) is { } band ? TextTable.GetTextByID((int)band.text) : "";

    /// <summary>Formats a level as rich text.</summary>
    /// <param name="getTxt">Prefixes the band's name instead of its icon.</param>
    /// <param name="getNum">Includes the number.</param>
    public static string getPlayerFormatLvl(int lvl, bool getTxt, bool getNum)
    {
        var icon = GetPeakLvlIcon(lvl);
        if (icon.Length == 0) return getNum ? lvl.ToString(CultureInfo.InvariantCulture) : "";
        var prefix = getTxt ? GetPeakLvlName(lvl) : InlineImageTag.Of(icon);
        return getNum ? string.Create(CultureInfo.InvariantCulture, $"{prefix}{lvl - GetPeakDecreaseLvl(lvl)}") : prefix ?? "";
    }

    static PeakLvlECont? BandOf(int level) => Data.peakLvlInfoList?.FindLast(row => row.dependLvl < level);

    sealed class Rows : TableRows
    {
        public List<PeakLvlECont>? peakLvlInfoList;
    }
}
