using System.Numerics;

namespace Vorn.Core;

// Nodes that mark a position. Angles are in degrees about the vertical axis.

public struct PlayerBornVO
{
    public int id;
    public float faceAngle;
    public Vector3 position;
    public float radius;
    public int camp;
}

/// <summary>Where the client itself creates a fighter of a robot duel. Camp 1 is the local player's side.</summary>
public struct ClientBornPositionVO
{
    public int id;
    public float faceAngle;
    public Vector3 position;
    public float radius;
    public int camp;
}

/// <summary>A position that tasks, patrols and automatic travel refer to by node id.</summary>
public struct VirtualPointVO
{
    public int id;
    public Vector3 position;
    public float radius, faceAngle;
}

/// <summary>A portal to a born point of the map <see cref="toCopyID"/>.</summary>
public struct TransferOutPointVO
{
    public int id;
    public Vector3 position;
    public float radius;
    public int toCopyID, toBornPointID;
}

/// <summary>Where automatic battle walks when it has nothing to fight.</summary>
public struct RefreshTerminalVO
{
    public int id;
    public Vector3 position;
}
