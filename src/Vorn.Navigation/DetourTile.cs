/*
 * Translates a navigation tile to and from the byte layout that Detour uses in memory: a 100-byte
 * header, then vertices, polygons, links, detail meshes, detail vertices, detail triangles,
 * bounding volume nodes and off-mesh connections. Encode and Decode go through these sections in
 * the same order, with lengths taken from the header's counts, so a change to one needs the same
 * change in the other. The nested structs mirror Detour's elements: From narrows a stored element
 * and Widen restores it. NavMesh encodes tiles after validation, while NavMesh and NavMeshBaker
 * decode native buffers.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Navigation;

/// <summary>Converts between a stored tile and Detour's own tile data, whose integers are narrower.</summary>
static class DetourTile
{
    /// <summary>
    /// Evaluates to 0x444E4156. Detour rejects a tile whose magic or version differs from its own.
    /// </summary>
    const int Magic = ('D' << 24) | ('N' << 16) | ('A' << 8) | 'V';
    const int Version = 7;
    /// <summary>
    /// Bytes in one Detour link with 32-bit polygon references: two 4-byte integers and four single
    /// bytes.
    /// </summary>
    const int LinkSize = 12;

    /// <param name="tile">Must have passed <see cref="MeshValidator"/>.</param>
    public static byte[] Encode(NavMeshBuilder tile)
    {
        var writer = new StructWriter();
        var header = tile.Header;
        // Detour's magic and version are written in place of the tile's own, which NavMesh.AddTile
        // has already compared.
        writer.Write(Magic, Version, header.X, header.Y, header.Layer, (int)header.UserId);
        writer.Write(header.PolyCount, header.VertCount, header.MaxLinkCount, header.DetailMeshCount, header.DetailVertCount);
        writer.Write(header.DetailTriCount, header.BVNodeCount, header.OffMeshConCount, header.OffMeshBase);
        writer.Write(header.WalkableHeight, header.WalkableRadius, header.WalkableClimb);
        writer.Write(header.BMin, header.BMax);
        writer.Write(header.BVQuantFactor);
        writer.Write<Vector3>(tile.NavVerts);
        writer.Write<DtPoly>(Array.ConvertAll(tile.NavPolys, DtPoly.From));
        // Detour builds the links itself when it adds a tile, so zeros only reserve their space:
        // 10 links take 120 bytes.
        writer.Write<byte>(new byte[header.MaxLinkCount * LinkSize]);
        writer.Write<DtPolyDetail>(Array.ConvertAll(tile.NavDMeshes, DtPolyDetail.From));
        writer.Write<Vector3>(tile.NavDVerts);
        // Each triangle is four values. The validator keeps the three corner indices below 256, so
        // they fit a byte; the fourth holds edge flags.
        writer.Write<byte>(Array.ConvertAll(tile.NavDTris, static value => (byte)value));
        writer.Write<DtBVNode>(Array.ConvertAll(tile.NavBvTree, DtBVNode.From));
        writer.Write<DtConnection>(Array.ConvertAll(tile.OffMeshCons, DtConnection.From));
        return writer.ToArray();
    }

    /// <summary>
    /// The result holds managed arrays only, so the caller may release the native buffer
    /// afterwards, as NavMeshBaker does.
    /// </summary>
    public static NavMeshBuilder Decode(ReadOnlySpan<byte> data)
    {
        var reader = new StructReader(data);
        var header = ReadHeader(ref reader);
        // The links stay blank, but the array needs its full length because MeshValidator compares
        // it with MaxLinkCount.
        var tile = new NavMeshBuilder { Header = header, NavLinks = new Link[header.MaxLinkCount] };
        tile.NavVerts = reader.Read<Vector3>(header.VertCount);
        tile.NavPolys = Array.ConvertAll(reader.Read<DtPoly>(header.PolyCount), static poly => poly.Widen());
        // Discards the link bytes; without this read, the detail meshes would be read from the
        // wrong position.
        reader.Read<byte>(header.MaxLinkCount * LinkSize);
        tile.NavDMeshes = Array.ConvertAll(reader.Read<DtPolyDetail>(header.DetailMeshCount), static detail => detail.Widen());
        tile.NavDVerts = reader.Read<Vector3>(header.DetailVertCount);
        tile.NavDTris = Array.ConvertAll(reader.Read<byte>(header.DetailTriCount * 4), static value => (ushort)value);
        tile.NavBvTree = Array.ConvertAll(reader.Read<DtBVNode>(header.BVNodeCount), static node => node.Widen());
        tile.OffMeshCons = Array.ConvertAll(reader.Read<DtConnection>(header.OffMeshConCount), static link => link.Widen());
        return tile;
    }

    /// <summary>
    /// Takes the reader by reference so that Decode continues right after the header.
    /// </summary>
    static MeshHeader ReadHeader(ref StructReader reader)
    {
        // Skips Detour's magic and version. The tile gets the values that NavMesh.AddTile expects,
        // so a decoded tile can be added again.
        reader.Read<int>(2);
        // Initialisers run in the order written, so their order is the byte layout and must match
        // Encode.
        return new MeshHeader
        {
            Magic = NavMesh.TileMagic,
            Version = NavMesh.TileVersion,
            X = reader.Read<int>(),
            Y = reader.Read<int>(),
            Layer = reader.Read<int>(),
            UserId = reader.Read<uint>(),
            PolyCount = reader.Read<int>(),
            VertCount = reader.Read<int>(),
            MaxLinkCount = reader.Read<int>(),
            DetailMeshCount = reader.Read<int>(),
            DetailVertCount = reader.Read<int>(),
            DetailTriCount = reader.Read<int>(),
            BVNodeCount = reader.Read<int>(),
            OffMeshConCount = reader.Read<int>(),
            OffMeshBase = reader.Read<int>(),
            WalkableHeight = reader.Read<float>(),
            WalkableRadius = reader.Read<float>(),
            WalkableClimb = reader.Read<float>(),
            BMin = reader.Read<Vector3>(),
            BMax = reader.Read<Vector3>(),
            BVQuantFactor = reader.Read<float>(),
        };
    }

    /// <summary>
    /// Fills the whole target, so the source must be at least as long. Narrowing keeps the low
    /// bits: 0x8003 survives as a ushort, while -1 becomes 65535. Widening is exact.
    /// </summary>
    static void Convert<TFrom, TTo>(ReadOnlySpan<TFrom> from, Span<TTo> to) where TFrom : INumber<TFrom> where TTo : INumber<TTo>
    {
        for (var i = 0; i < to.Length; i++) to[i] = TTo.CreateTruncating(from[i]);
    }

    /// <summary>
    /// Takes 32 bytes: 4 for the link, 24 for the two arrays, 4 for the rest. Field order is the
    /// layout.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    struct DtPoly
    {
        uint firstLink;
        InlineArray6<ushort> verts, neis;
        ushort flags;
        byte vertCount, areaAndType;

        public static DtPoly From(Poly poly)
        {
            var narrow = new DtPoly { firstLink = (uint)poly.FirstLink, flags = (ushort)poly.Flags };
            narrow.vertCount = (byte)poly.VertCount;
            // The top two bits are the type and the low six the area: a connection with area 5 is
            // 64 + 5 = 69.
            narrow.areaAndType = (byte)poly._areaAndType;
            Convert<int, ushort>(poly.Verts, narrow.verts);
            Convert<int, ushort>(poly.Neis, narrow.neis);
            return narrow;
        }

        public readonly Poly Widen()
        {
            var poly = new Poly { FirstLink = firstLink, Flags = flags, VertCount = vertCount, _areaAndType = areaAndType };
            Convert<ushort, int>(verts, poly.Verts);
            Convert<ushort, int>(neis, poly.Neis);
            return poly;
        }
    }

    /// <summary>
    /// The fields take 10 bytes, and sequential layout pads them to 12 to align the integers, as
    /// C++ does.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    readonly record struct DtPolyDetail(uint VertBase, uint TriBase, byte VertCount, byte TriCount)
    {
        public static DtPolyDetail From(PolyDetail detail) =>
            new((uint)detail.VertBase, (uint)detail.TriBase, (byte)detail.VertCount, (byte)detail.TriCount);

        public PolyDetail Widen() => new() { VertBase = VertBase, TriBase = TriBase, VertCount = VertCount, TriCount = TriCount };
    }

    [StructLayout(LayoutKind.Sequential)]
    struct DtBVNode
    {
        InlineArray3<ushort> min, max;
        /// <summary>
        /// Signed, because a negative value is a skip distance: at node 2 of 7, -5 leads to 7, the
        /// end of the tree.
        /// </summary>
        int index;

        public static DtBVNode From(BVNode node)
        {
            var narrow = new DtBVNode { index = node.I };
            Convert<int, ushort>(node.BMin, narrow.min);
            Convert<int, ushort>(node.BMax, narrow.max);
            return narrow;
        }

        public readonly BVNode Widen()
        {
            var node = new BVNode { I = index };
            Convert<ushort, int>(min, node.BMin);
            Convert<ushort, int>(max, node.BMax);
            return node;
        }
    }

    /// <summary>
    /// Takes 36 bytes without padding, since the ushort and the two bytes together fill four.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    readonly struct DtConnection(OffMeshConnection link)
    {
        readonly InlineArray2<Vector3> ends = link.Pos;
        readonly float radius = link.Rad;
        /// <summary>
        /// Validation keeps this below the polygon count, itself under 0x8000, so the cast loses
        /// nothing.
        /// </summary>
        readonly ushort poly = (ushort)link.Poly;
        readonly byte flags = (byte)link.Flags, side = (byte)link.Side;
        readonly uint userId = (uint)link.UserId;

        public static DtConnection From(OffMeshConnection link) => new(link);

        public OffMeshConnection Widen() =>
            new() { Pos = ends, Rad = radius, Poly = poly, Flags = flags, Side = side, UserId = userId };
    }
}
