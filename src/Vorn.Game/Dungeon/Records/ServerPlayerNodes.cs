/*
 * Describes areas, and actions on players and their interface, as records without behaviour. An
 * area is either a pair of Vector2 corners with an angle, or a Vector3 with a radius.
 */
using System.Numerics;

namespace Vorn.Core;

// Nodes that only a server acts on: areas, and actions on players and their interface.

public struct FreeFightAreaVO
{
    /// <summary>
    /// The corners are Vector2 values, so the area has no height limits.
    /// </summary>
    public int id;
    public Vector2 minVector, maxVector;
    public float angle;
}

public struct TransferInPointVO
{
    public int id;
    public Vector3 position;
    public float radius;
}

public struct InsideAreaVO
{
    public int id;
    public Vector3 centerPoint;
    public float radius;
}

public struct ShowUIVO
{
    public int id, uiType, pageId;
    public string? target;
    public float delayTime;
}

/// <summary>
/// The delay is a string, unlike the float delayTime of ShowUIVO, so it must be parsed before it
/// can serve as a time.
/// </summary>
public struct LeaveVO
{
    public int id;
    public string? target, delay;
}

public struct AddBuffVO
{
    public int id, targetValue;
    public string? target;
    public int buffID;
}

/// <summary>
/// The target is an int, so code written for the string targets of the other records cannot read
/// it.
/// </summary>
public struct FightModeVO
{
    public int id, target, fightModeType;
}

public struct AutoFightVO
{
    public int id;
    public string? target;
}

public struct FullVO
{
    public int id;
    public string? target;
}

public struct DeleteObjectVO
{
    public int id;
    public string? target;
}

public struct GainRewardVO
{
    public int id, rewardID;
    public string? target;
}

public struct EnterAreaVO
{
    public int id;
    public float arenaRid;
}

public struct DeadVO
{
    public int id;
    public string? target;
}

public struct KillplayerVO
{
    public int id;
    public string? target;
}

public struct CloseUIVO
{
    public int id, uiType;
    public string? target;
}

public struct BornswitchVO
{
    public int id, posID, campID;
}

public struct FullofAngryVO
{
    public int id;
    public string? target;
}
