using System.Globalization;

namespace Vorn.UI;

/// <summary>The numbers with which scripts describe an item cell. Pictures and texts are ids; below 1 there is none.</summary>
readonly struct ItemProps(int[] props)
{
    public const int Count = 20;

    const string Square = "rtex_item/item_bg_square_0", Circle = "rtex_item/item_bg_circle_0";

    // The ten usual frames are numbered alike for both shapes; what follows them are those of the highest qualities.
    const int Usual = 10, LastUsualAgain = 6, MoreSquares = 3, MoreCircles = 2;

    public int Icon => props[0];

    /// <summary>The better ones have the brighter stars.</summary>
    public bool IsOfHighQuality => props[1] > 6;

    public int Stars => props[3];

    public bool PointsDown => props[4] == 1;

    public bool PointsUp => props[5] == 1;

    public int ItemType => props[6];

    public bool IsLocked => props[7] == 1;

    public bool IsBanned => props[9] == 1;

    /// <summary>It has pictures and texts in its corners.</summary>
    public bool HasCorners => props[10] == 1;

    public int OrderImage => props[11];

    public int PartImage => props[12];

    public int LeftTopImage => props[13];

    public bool IsUnknown => props[14] == 1;

    public int Effect => props[15];

    public bool IsInGlass => props[16] == 1;

    public int GlassName => props[17];

    public int TickName => props[18];

    /// <summary>The row of the table of text styles.</summary>
    public uint TickStyle => (uint)props[19];

    /// <summary>The sprite of the frame; none for a quality that has no frame.</summary>
    public string? Frame
    {
        get
        {
            var isSquare = ItemType == 0;
            var rank = props[1] switch
            {
                0 => 8,
                (>= 1 and <= 6) or (>= 10 and <= 20) => props[1] - 1,
                100 => 6,
                _ => props[1],
            };
            if (rank == 6) return null;
            if (rank >= Usual) rank -= Usual;
            else return Name(rank);
            return Name(rank < LastUsualAgain ? rank : rank + (isSquare ? MoreSquares : MoreCircles));

            string Name(int index) => (isSquare ? Square : Circle) + index.ToString(CultureInfo.InvariantCulture);
        }
    }
}
