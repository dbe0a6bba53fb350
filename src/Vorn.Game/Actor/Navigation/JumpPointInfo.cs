using System.Numerics;

namespace Vorn.Core;

/// <summary>The phase of a travel.</summary>
public enum EeventType // sic
{
    None,
    ChangeDup,
    StopLastMotion,
    MoveToTarget,
}

/// <summary>The goal of a travel and how far the travel has come.</summary>
public struct JumpPointInfo
{
    public EeventType eventType;
    public int dupID;

    /// <summary>0 if the goal is a plain position.</summary>
    public int nodeID;

    public ETriggerType nodeType;

    /// <summary>Where the walk ends; zero until it has been derived from the node.</summary>
    public Vector3 position;

    /// <summary>The node's own position, for a random goal.</summary>
    public Vector3 basePos;

    /// <summary>The goal is a random point around the node, so that players sent to one node spread out.</summary>
    public bool isRandom;

    /// <summary>The phase's action has been issued, and the travel waits for its outcome.</summary>
    public bool isRunning;

    /// <summary>Below 1 for the current server, or for any line.</summary>
    public int serverID, lineIndex;

    /// <summary>The distance to keep from the node.</summary>
    public float offsetRadius;
}
