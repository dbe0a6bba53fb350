namespace Vorn.Core;

/// <summary>Stand-in: the world map lists no maps.</summary>
public sealed class MapManager
{
    public static MapManager Instance => Shared.Of<MapManager>();

    public bool CheckIsOpen(int mapid) => false;
}
