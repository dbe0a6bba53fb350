using CusProtobuf;
using Vorn.Navigation;

namespace Vorn.Server;

/// <summary>A map that players can enter. <see cref="NavMeshSerializer.Reconstitute"/> builds its mesh for queries.</summary>
sealed record MapData(DupConfigEContCS Row, MapNodes Nodes, NavMeshSerializer Navigation)
{
    const int OutdoorType = 1, DuelType = 4, CrossServerListing = 2;

    /// <summary>The course of a dungeon; empty for other maps.</summary>
    public Phase[] Phases { get; init; } = [];

    public bool IsOutdoor => (int)Row.dupType == OutdoorType;

    public bool IsDuel => (int)Row.dupType == DuelType;

    /// <summary>Null for a map that the world map doesn't list.</summary>
    public MapUnlockECont? Listing { get; init; }

    public bool IsCrossServer => Listing?.mapType == CrossServerListing;

    /// <summary>Finishing this task opens the map at any level; 0 for none.</summary>
    public int OpeningTask => (int)(Listing?.task ?? 0);
}
