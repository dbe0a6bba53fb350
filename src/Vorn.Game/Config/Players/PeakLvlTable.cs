using System.Globalization;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>
/// High levels count anew: from a certain level on a player has an icon and a smaller number. Each row begins such a band of
/// levels.
/// </summary>
public static class PeakLvlTable
{
    public const string peakLvlInfoPath = "peaklvlecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (peakLvlInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? content) => Own.Take<PeakLvlECont_Assemble>(name, content,
        static table => Own.peakLvlInfoList = table.peakLvlEContList);

    /// <param name="peakLvl">A row's number, not a level.</param>
    public static PeakLvlECont? GetPeakLvlConfigByID(int peakLvl) => Own.peakLvlInfoList?.Find(row => row.id == peakLvl);

    public static List<PeakLvlECont>? getPeakLvlPropEContList() => Own.peakLvlInfoList;

    public static string GetPeakLvlIcon(int peakLvl) => BandOf(peakLvl)?.icon ?? "";

    /// <summary>By how much the number is smaller than the level.</summary>
    public static int GetPeakDecreaseLvl(int peakLvl) => (int)(BandOf(peakLvl)?.decreaseLvl ?? 0);

    public static string? GetPeakLvlName(int peakLvl) => BandOf(peakLvl) is { } band ? TextTable.GetTextByID((int)band.text) : "";

    /// <summary>A level as rich text.</summary>
    /// <param name="getTxt">The name of the band goes in front, not its icon.</param>
    /// <param name="getNum">The number is in it.</param>
    public static string getPlayerFormatLvl(int lvl, bool getTxt, bool getNum)
    {
        var icon = GetPeakLvlIcon(lvl);
        if (icon.Length == 0) return getNum ? lvl.ToString(CultureInfo.InvariantCulture) : "";
        var prefix = getTxt ? GetPeakLvlName(lvl) : Picture(icon);
        return getNum ? string.Create(CultureInfo.InvariantCulture, $"{prefix}{lvl - GetPeakDecreaseLvl(lvl)}") : prefix ?? "";
    }

    static PeakLvlECont? BandOf(int level) => Own.peakLvlInfoList?.FindLast(row => row.dependLvl < level);

    /// <summary>An inline picture. Its length, which comes first, counts itself and the sign behind it.</summary>
    static string Picture(string icon)
    {
        var body = $"01#{icon}#s";
        return string.Create(CultureInfo.InvariantCulture, $"[{body.Length + 4:D3}#{body}]");
    }

    sealed class Rows : TableRows
    {
        public List<PeakLvlECont>? peakLvlInfoList;
    }
}
