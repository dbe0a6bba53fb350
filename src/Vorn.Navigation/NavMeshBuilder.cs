/*
 * Holds one tile as plain arrays and moves it to and from its stored bytes, header first. Read and
 * Write go through the arrays in the same order, so a change to one needs the same change in the
 * other. No lengths are stored between the arrays, so the header's counts must match them when a
 * tile is written; otherwise a later Read splits the bytes at the wrong places.
 */
using System.Numerics;

namespace Vorn.Navigation;

/// <summary>One stored tile of a navigation mesh.</summary>
public sealed class NavMeshBuilder
{
    public MeshHeader Header;
    public Vector3[] NavVerts = [];
    public Poly[] NavPolys = [];
    public Link[] NavLinks = [];
    public PolyDetail[] NavDMeshes = [];
    public Vector3[] NavDVerts = [];

    /// <summary>Four values per detail triangle: three vertex indices and the edge flags.</summary>
    public ushort[] NavDTris = [];

    public BVNode[] NavBvTree = [];
    public OffMeshConnection[] OffMeshCons = [];

    /// <summary>The header gives the length of each array that follows it.</summary>
    internal static NavMeshBuilder Read(ref StructReader reader)
    {
        // Read first because its counts size the reads below. Initialisers run in the order
        // written, so reordering them changes the format.
        var header = reader.Read<MeshHeader>();
        return new NavMeshBuilder
        {
            Header = header,
            NavVerts = reader.Read<Vector3>(header.VertCount),
            NavPolys = reader.Read<Poly>(header.PolyCount),
            NavLinks = reader.Read<Link>(header.MaxLinkCount),
            NavDMeshes = reader.Read<PolyDetail>(header.DetailMeshCount),
            NavDVerts = reader.Read<Vector3>(header.DetailVertCount),
            NavDTris = reader.Read<ushort>(header.DetailTriCount * 4L),
            NavBvTree = reader.Read<BVNode>(header.BVNodeCount),
            OffMeshCons = reader.Read<OffMeshConnection>(header.OffMeshConCount),
        };
    }

    internal void Write(StructWriter writer)
    {
        writer.Write(Header);
        writer.Write<Vector3>(NavVerts);
        writer.Write<Poly>(NavPolys);
        writer.Write<Link>(NavLinks);
        writer.Write<PolyDetail>(NavDMeshes);
        writer.Write<Vector3>(NavDVerts);
        writer.Write<ushort>(NavDTris);
        writer.Write<BVNode>(NavBvTree);
        writer.Write<OffMeshConnection>(OffMeshCons);
    }
}
