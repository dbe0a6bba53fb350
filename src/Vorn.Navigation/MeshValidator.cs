using System.Numerics;

namespace Vorn.Navigation;

/// <summary>
/// Detour follows every index in a tile unchecked. A tile that passes these checks may still describe nonsense, but it cannot
/// make Detour read outside its arrays or loop for long.
/// </summary>
static class MeshValidator
{
    /// <summary>Keeps squared distances finite: Detour dereferences null when no edge is nearer than infinity.</summary>
    const float MaxCoordinate = 1e6f;

    /// <summary>A search visits every grid cell that its box touches.</summary>
    const float MinTileSize = 1;

    const int MaxTiles = 1 << 14, MaxReferences = 1 << 22;
    const int ExternalLink = 0x8000, Sides = 8, NoSide = 0xff, BoundaryEdges = 0b01_01_01;

    /// <summary>False for NaN too.</summary>
    public static bool IsInRange(Vector3 point) => Vector3.LessThanAll(Vector3.Abs(point), new Vector3(MaxCoordinate));

    public static void Check(NavMeshParams grid)
    {
        var isValid = IsInRange(grid.Orig) &&
            grid is { TileWidth: >= MinTileSize and < MaxCoordinate, TileHeight: >= MinTileSize and < MaxCoordinate } &&
            grid is { MaxTiles: > 0 and <= MaxTiles, MaxPolys: > 0 and <= MaxReferences } &&
            (long)BitOperations.RoundUpToPowerOf2((uint)grid.MaxTiles) * BitOperations.RoundUpToPowerOf2((uint)grid.MaxPolys)
                <= MaxReferences;
        if (!isValid) throw new InvalidDataException("the navigation mesh has an invalid tile grid");
    }

    /// <summary>Returns the name of the first invalid section, or null.</summary>
    public static string? FindDefect(NavMeshBuilder tile, NavMeshParams grid)
    {
        var header = tile.Header;
        if (!HasValidCounts(tile) || header.PolyCount > grid.MaxPolys) return "counts";
        var sizes = new Vector3(header.WalkableClimb, header.WalkableRadius, header.BVQuantFactor);
        Vector3[] headerValues = [header.BMin, header.BMax, sizes, new(header.X, header.Y, header.Layer)];
        if (!headerValues.All(IsInRange)) return "bounds";
        if (!tile.NavVerts.All(IsInRange) || !tile.NavDVerts.All(IsInRange)) return "vertices";
        if (!tile.NavPolys.Index().All(poly => IsValid(poly.Item, poly.Index >= header.OffMeshBase, header))) return "polygons";
        if (!tile.NavDMeshes.Zip(tile.NavPolys).All(pair => IsValid(pair.First, pair.Second, tile))) return "detail meshes";
        // A leaf names a ground polygon; an inner node skips at most to the end of the array.
        var isTreeValid = tile.NavBvTree.Index()
            .All(node => node.Item.I < header.OffMeshBase && node.Item.I >= node.Index - header.BVNodeCount);
        if (!isTreeValid) return "bounding volumes";
        return tile.OffMeshCons.All(connection => IsValid(connection, header)) ? null : "off-mesh connections";
    }

    static bool HasValidCounts(NavMeshBuilder tile)
    {
        var header = tile.Header;
        return header is { PolyCount: > 0 and < ExternalLink, VertCount: <= ushort.MaxValue, MaxLinkCount: > 0 } &&
            header.VertCount == tile.NavVerts.Length && header.PolyCount == tile.NavPolys.Length &&
            header.MaxLinkCount == tile.NavLinks.Length && header.DetailMeshCount == tile.NavDMeshes.Length &&
            header.DetailVertCount == tile.NavDVerts.Length && header.DetailTriCount * 4L == tile.NavDTris.Length &&
            header.BVNodeCount == tile.NavBvTree.Length && header.OffMeshConCount == tile.OffMeshCons.Length &&
            header.OffMeshBase == header.DetailMeshCount && header.OffMeshBase + header.OffMeshConCount == header.PolyCount;
    }

    static bool IsValid(Poly polygon, bool isConnection, MeshHeader header)
    {
        var hasValidShape = isConnection ? polygon.VertCount == 2 : polygon.VertCount is >= 3 and <= 6;
        if (!hasValidShape || polygon._areaAndType >> 6 != (isConnection ? 1 : 0)) return false;
        for (var i = 0; i < polygon.VertCount; i++)
        {
            var neighbour = polygon.Neis[i];
            var isLinked = neighbour is >= ExternalLink and < ExternalLink + Sides || (uint)neighbour <= header.OffMeshBase;
            if ((uint)polygon.Verts[i] >= header.VertCount || !(isConnection ? neighbour == 0 : isLinked)) return false;
        }
        return true;
    }

    static bool IsValid(PolyDetail detail, Poly polygon, NavMeshBuilder tile)
    {
        var fits = detail is { VertBase: >= 0, TriBase: >= 0, VertCount: <= byte.MaxValue, TriCount: <= byte.MaxValue } &&
            detail.VertBase <= tile.Header.DetailVertCount - detail.VertCount &&
            detail.TriBase <= tile.Header.DetailTriCount - detail.TriCount;
        if (!fits) return false;
        var vertexCount = Math.Min(polygon.VertCount + detail.VertCount, byte.MaxValue + 1);
        var hasBoundary = false;
        for (var i = 0; i < detail.TriCount; i++)
        {
            var triangle = tile.NavDTris.AsSpan(((int)detail.TriBase + i) * 4, 4);
            if (Math.Max(triangle[0], Math.Max(triangle[1], triangle[2])) >= vertexCount) return false;
            hasBoundary |= (triangle[3] & BoundaryEdges) != 0;
        }
        // Without a boundary edge, the search for the nearest point dereferences null.
        return hasBoundary;
    }

    static bool IsValid(OffMeshConnection connection, MeshHeader header) =>
        IsInRange(connection.Pos[0]) && IsInRange(connection.Pos[1]) &&
        connection is { Rad: >= 0 and < MaxCoordinate, Side: < Sides or NoSide } &&
        connection.Poly >= header.OffMeshBase && connection.Poly < header.PolyCount;
}
