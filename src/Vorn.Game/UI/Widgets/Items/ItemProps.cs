using System.Globalization;

namespace Vorn.UI;

/// <summary>Decodes the int array that scripts use to describe an item cell. Image and text ids below 1 mean none.</summary>
readonly struct ItemProps(int[] props)
{
    public const int Count = 20;

    const string Square = "rtex_item/item_bg_square_0", Circle = "rtex_item/item_bg_circle_0";

    // Square and circle frames share the first ten sprite indices. The highest qualities use a per-shape offset.
    const int CommonFrameCount = 10, RepeatedFrameCount = 6, SquareFrameOffset = 3, CircleFrameOffset = 2;

    public int Icon => props[0];

    /// <summary>High-quality items use the brighter star sprite.</summary>
    public bool IsOfHighQuality => props[1] > 6;

    public int Stars => props[3];

    public bool PointsDown => props[4] == 1;

    public bool PointsUp => props[5] == 1;

    public int ItemType => props[6];

    public bool IsLocked => props[7] == 1;

    public bool IsBanned => props[9] == 1;

    /// <summary>Whether the corner images and labels are shown.</summary>
    public bool HasCorners => props[10] == 1;

    public int OrderImage => props[11];

    public int PartImage => props[12];

    public int LeftTopImage => props[13];

    public bool IsUnknown => props[14] == 1;

    public int Effect => props[15];

    public bool IsInGlass => props[16] == 1;

    public int GlassName => props[17];

    public int TickName => props[18];

    /// <summary>Id in the font style table.</summary>
    public uint TickStyle => (uint)props[19];

    /// <summary>Sprite path of the frame; null for a quality without a frame.</summary>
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
            if (rank < CommonFrameCount) return SpritePath(rank);
            rank -= CommonFrameCount;
            return SpritePath(rank < RepeatedFrameCount ? rank : rank + (isSquare ? SquareFrameOffset : CircleFrameOffset));

            string SpritePath(int index) => (isSquare ? Square : Circle) + index.ToString(CultureInfo.InvariantCulture);
        }
    }
}
