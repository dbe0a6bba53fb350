using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Navigation;

// The elements of a stored mesh. They have the members of Detour's tile data, some of them wider. Files hold these structs as
// they are in memory, so the order and the types of their fields are the file format.

/// <summary>The tile grid.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct NavMeshParams
{
    public Vector3 Orig;

    /// <summary>A tile's size along x and along z.</summary>
    public float TileWidth, TileHeight;

    public int MaxTiles;

    /// <summary>Per tile.</summary>
    public int MaxPolys;
}

[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct MeshHeader
{
    /// <summary>A mesh accepts the tile only if both are 1.</summary>
    public int Magic, Version;

    public int X, Y, Layer;
    public long UserId;
    public int PolyCount, VertCount, MaxLinkCount, DetailMeshCount, DetailVertCount, DetailTriCount, BVNodeCount, OffMeshConCount;

    /// <summary>The index of the first polygon that is an off-mesh connection.</summary>
    public int OffMeshBase;

    public float WalkableHeight, WalkableRadius, WalkableClimb;
    public Vector3 BMin, BMax;
    public long TileRef;
    public float BVQuantFactor;
}

[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct Poly
{
    public long FirstLink;
    public InlineArray6<int> Verts;

    /// <summary>Per edge: 0 for a wall, a neighbour's index plus 1, or 0x8000 plus the side of the adjacent tile.</summary>
    public InlineArray6<int> Neis;

    public int Flags;
    public ushort VertCount;

    /// <summary>The area in bits 0 to 5; the type (0 ground, 1 off-mesh connection) in bits 6 and 7.</summary>
    public ushort _areaAndType;
}

/// <summary>Only the number of links matters: Detour rebuilds them when it adds the tile.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct Link
{
    public long Ref, Next;
    public ushort Edge, Side, BMin, BMax;
}

/// <summary>The triangles that give one polygon its heights.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct PolyDetail
{
    public long VertBase, TriBase;
    public ushort VertCount, TriCount;
}

[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct BVNode
{
    public InlineArray3<int> BMin, BMax;

    /// <summary>A leaf's polygon, or the negated number of nodes in an inner node's subtree.</summary>
    public int I;
}

[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct OffMeshConnection
{
    public InlineArray2<Vector3> Pos;
    public float Rad;
    public int Poly;

    /// <summary>1 for both directions.</summary>
    public ushort Flags;

    public ushort Side;
    public long UserId;
}
