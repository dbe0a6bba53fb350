using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: only the members that previews and path following read.</summary>
public sealed class Actor
{
    public uint GUID { get; set; }

    public Vector3 Pos { get; set; }

    public float Speed { get; internal set; }

    public bool IsUnderPlayControl { get; internal set; }

    public bool IsTelePort { get; set; }

    public uint EntityID => 0;

    public int WingID => 0;

    public string?[] GetAllWeaponsNames => [null, null];

    public ActorData ActData { get; } = new();

    public ActorStateControl? ActStateControl { get; set; }

    /// <summary>The real class returns true for all players, NPCs, followers, escorts and babies.</summary>
    public bool IsTheTypeNeedGeneratePath() => IsUnderPlayControl;
}
