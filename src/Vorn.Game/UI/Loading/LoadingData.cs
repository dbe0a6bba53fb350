using Vorn.Core;

namespace Vorn.UI;

/// <summary>A row of the table that chooses loading pictures by dungeon or by the player's level.</summary>
public sealed class LoadingData
{
    string? tname;
    bool loaded;

    /// <summary>Of the interface's pictures; 0 for none.</summary>
    public uint textureNameID { get; set; }

    /// <summary>-1 when the row names no levels.</summary>
    public int minLevel { get; set; } = -1;

    /// <inheritdoc cref="minLevel"/>
    public int maxLevel { get; set; } = -1;

    public int[]? dupIDArray { get; set; }

    public string? TextureName
    {
        get
        {
            if (loaded || textureNameID == 0) return tname;
            loaded = true;
            return tname = UIIDTable.GetImagePathByID((int)textureNameID);
        }
    }
}
