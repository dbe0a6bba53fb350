using Vorn.Core;

namespace Vorn.UI;

/// <summary>A row of the table that selects loading images by dungeon or player level.</summary>
public sealed class LoadingData
{
    string? texturePath;
    bool loaded;

    /// <summary>An image id in <see cref="UIIDTable"/>; 0 for none.</summary>
    public uint textureNameID { get; set; }

    /// <summary>-1 if the row has no level range.</summary>
    public int minLevel { get; set; } = -1;

    /// <inheritdoc cref="minLevel"/>
    public int maxLevel { get; set; } = -1;

    public int[]? dupIDArray { get; set; }

    public string? TextureName
    {
        get
        {
            if (loaded || textureNameID == 0) return texturePath;
            loaded = true;
            return texturePath = UIIDTable.GetImagePathByID((int)textureNameID);
        }
    }
}
