using System.Numerics;

namespace Vorn.Core;

// Nodes that divide the ground into regions. A Vector2 holds world x and z.

/// <summary>A rectangle, rotated about its centre by <see cref="angle"/> degrees.</summary>
public struct SafeAreaVO
{
    public int id;
    public Vector2 minVector, maxVector;
    public float angle;
}

/// <summary>A line through <see cref="position"/>; the normal <see cref="dir"/> points to its front side.</summary>
public struct SameSideVO
{
    public int id;
    public Vector3 position;
    public Vector2 dir;
    public float width;
}

/// <summary>A barrier that keeps the player on the side that <see cref="dir"/> points to while the node is active.</summary>
public struct BlockWallVO
{
    public int id;
    public Vector3 position;
    public Vector2 dir;
    public float width;

    /// <summary>Non-zero hides the wall; it still blocks.</summary>
    public int transparent;
}

public struct SnareVO
{
    public int id, snareId;
    public Vector3 position;
    public float angle;
    public int enterEvent, exitEvent, refreshType, refreshTime;
    public float radius;
    public Vector2 dir;

    /// <summary>2 is the quadrilateral given by the four corners; any other value is a circle.</summary>
    public int snareType;

    public float length, width;
    public Vector2 center;
    public Vector3 posTopLeft, posBottomLeft, posTopRight, posBottomRight;
}

/// <summary>The bounds of the big map, and its yaw in degrees.</summary>
public struct MapSizeVO
{
    public int id;
    public Vector3 minVector, maxVector;
    public float angle;
}
