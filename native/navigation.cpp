// A C interface to Detour (queries) and Recast (baking). Detour trusts its input, so the C# side checks every tile and
// position before it gets here.

#include <cmath>
#include <cstring>
#include <memory>
#include <vector>

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

// DetourTile.cs reads and writes this layout.
static_assert(DT_NAVMESH_VERSION == 7 && sizeof(dtPolyRef) == 4 && sizeof(dtMeshHeader) == 100 && sizeof(dtPoly) == 32 &&
    sizeof(dtLink) == 12 && sizeof(dtPolyDetail) == 12 && sizeof(dtBVNode) == 16 && sizeof(dtOffMeshConnection) == 36);

// The same fields as in BakeSettings.cs.
struct BakeSettings {
    float cellSize, cellHeight, agentRadius, agentHeight, maxClimb, maxSlope, maxEdgeLength, maxHeightError, minIslandArea;
};

namespace {

constexpr int MAX_CORRIDOR = 256;
constexpr float MAX_OUTLINE_ERROR = 1.3f; // in cells
constexpr float DETAIL_SPACING = 2;       // in cells
constexpr int MERGE_REGION_CELLS = 400;

// Includes every polygon, at cost 1.
const dtQueryFilter filter;

template <typename T> std::unique_ptr<T, void (*)(T *)> own(T *object, void (*release)(T *)) { return {object, release}; }

int cells(float length, float cell) { return static_cast<int>(std::ceil(length / cell)); }

// Rasterizes the triangles, and keeps the surface on which the whole agent fits.
bool find_surface(rcContext &context, const float *vertices, int vertex_count, const int *indices, int triangle_count,
    const BakeSettings &settings, rcCompactHeightfield &surface)
{
    float low[3], high[3];
    int width, depth;
    rcCalcBounds(vertices, vertex_count, low, high);
    rcCalcGridSize(low, high, settings.cellSize, &width, &depth);
    high[1] += settings.cellHeight;
    int height = cells(settings.agentHeight, settings.cellHeight), climb = cells(settings.maxClimb, settings.cellHeight);
    std::vector<unsigned char> areas(triangle_count);
    rcMarkWalkableTriangles(&context, settings.maxSlope, vertices, vertex_count, indices, triangle_count, areas.data());
    auto solid = own(rcAllocHeightfield(), rcFreeHeightField);
    if (!rcCreateHeightfield(&context, *solid, width, depth, low, high, settings.cellSize, settings.cellHeight) ||
        !rcRasterizeTriangles(&context, vertices, vertex_count, indices, areas.data(), triangle_count, *solid, climb)) {
        return false;
    }
    rcFilterWalkableLowHeightSpans(&context, height, *solid);
    return rcBuildCompactHeightfield(&context, height, climb, *solid, surface) &&
        rcErodeWalkableArea(&context, cells(settings.agentRadius, settings.cellSize), surface);
}

bool build_polygons(rcContext &context, const BakeSettings &settings, rcCompactHeightfield &surface, rcPolyMesh &polygons,
    rcPolyMeshDetail &detail)
{
    auto contours = own(rcAllocContourSet(), rcFreeContourSet);
    int min_island = cells(settings.minIslandArea, settings.cellSize * settings.cellSize);
    return rcBuildDistanceField(&context, surface) && rcBuildRegions(&context, surface, 0, min_island, MERGE_REGION_CELLS) &&
        rcBuildContours(&context, surface, MAX_OUTLINE_ERROR, cells(settings.maxEdgeLength, settings.cellSize), *contours) &&
        rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, polygons) &&
        rcBuildPolyMeshDetail(&context, polygons, surface, DETAIL_SPACING * settings.cellSize, settings.maxHeightError, detail);
}

unsigned char *build_tile(const BakeSettings &settings, const rcPolyMesh &polygons, const rcPolyMeshDetail &detail, int *size)
{
    std::vector<unsigned short> flags(polygons.npolys, 1);
    dtNavMeshCreateParams tile{};
    tile.verts = polygons.verts;
    tile.vertCount = polygons.nverts;
    tile.polys = polygons.polys;
    tile.polyFlags = flags.data();
    tile.polyAreas = polygons.areas;
    tile.polyCount = polygons.npolys;
    tile.nvp = polygons.nvp;
    tile.detailMeshes = detail.meshes;
    tile.detailVerts = detail.verts;
    tile.detailVertsCount = detail.nverts;
    tile.detailTris = detail.tris;
    tile.detailTriCount = detail.ntris;
    rcVcopy(tile.bmin, polygons.bmin);
    rcVcopy(tile.bmax, polygons.bmax);
    tile.walkableHeight = settings.agentHeight;
    tile.walkableRadius = settings.agentRadius;
    tile.walkableClimb = settings.maxClimb;
    tile.cs = settings.cellSize;
    tile.ch = settings.cellHeight;
    tile.buildBvTree = true;
    unsigned char *data = nullptr;
    return dtCreateNavMeshData(&tile, &data, size) ? data : nullptr;
}

} // namespace

extern "C" {

// Returns the data of one tile, to be released with vorn_nav_free_tile, or null if nothing is walkable.
unsigned char *vorn_nav_bake(
    const float *vertices, int vertex_count, const int *indices, int triangle_count, const BakeSettings *settings, int *size)
{
    rcContext context(false);
    auto surface = own(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
    auto polygons = own(rcAllocPolyMesh(), rcFreePolyMesh);
    auto detail = own(rcAllocPolyMeshDetail(), rcFreePolyMeshDetail);
    bool built = find_surface(context, vertices, vertex_count, indices, triangle_count, *settings, *surface) &&
        build_polygons(context, *settings, *surface, *polygons, *detail);
    return built ? build_tile(*settings, *polygons, *detail, size) : nullptr;
}

void vorn_nav_free_tile(unsigned char *data) { dtFree(data); }

dtNavMesh *vorn_nav_create_mesh(const dtNavMeshParams *params)
{
    auto mesh = own(dtAllocNavMesh(), dtFreeNavMesh);
    return mesh && dtStatusSucceed(mesh->init(params)) ? mesh.release() : nullptr;
}

void vorn_nav_free_mesh(dtNavMesh *mesh) { dtFreeNavMesh(mesh); }

// The mesh keeps a copy of the data.
bool vorn_nav_add_tile(dtNavMesh *mesh, const unsigned char *data, int size)
{
    auto copy = static_cast<unsigned char *>(dtAlloc(size, DT_ALLOC_PERM));
    if (!copy) return false;
    std::memcpy(copy, data, size);
    if (dtStatusSucceed(mesh->addTile(copy, size, DT_TILE_FREE_DATA, 0, nullptr))) return true;
    dtFree(copy);
    return false;
}

// Returns null for an empty slot. The mesh owns the data.
const unsigned char *vorn_nav_get_tile(const dtNavMesh *mesh, int slot, int *size)
{
    const dtMeshTile *tile = mesh->getTile(slot);
    *size = tile->dataSize;
    return tile->data;
}

dtNavMeshQuery *vorn_nav_create_query(const dtNavMesh *mesh, int max_nodes)
{
    auto query = own(dtAllocNavMeshQuery(), dtFreeNavMeshQuery);
    return query && dtStatusSucceed(query->init(mesh, max_nodes)) ? query.release() : nullptr;
}

void vorn_nav_free_query(dtNavMeshQuery *query) { dtFreeNavMeshQuery(query); }

// Returns 0 if the box holds no polygon.
dtPolyRef vorn_nav_find_nearest(const dtNavMeshQuery *query, const float *centre, const float *extents, float *nearest)
{
    dtPolyRef polygon = 0;
    query->findNearestPoly(centre, extents, &filter, &polygon, nearest);
    // Detour clamps the box to the tile's bounds, so it also finds a tile's top and bottom polygons from any height.
    return polygon && std::fabs(nearest[1] - centre[1]) <= extents[1] ? polygon : 0;
}

// Returns the number of corners, the start included; 0 if there is no path.
int vorn_nav_find_path(
    const dtNavMeshQuery *query, const float *start, const float *end, const float *extents, float *corners, int max_corners)
{
    float from[3], to[3];
    dtPolyRef first = vorn_nav_find_nearest(query, start, extents, from), last = vorn_nav_find_nearest(query, end, extents, to);
    if (!first || !last) return 0;
    dtPolyRef corridor[MAX_CORRIDOR];
    int length = 0, count = 0;
    query->findPath(first, last, from, to, &filter, corridor, &length, MAX_CORRIDOR);
    if (length > 0) query->findStraightPath(from, to, corridor, length, corners, nullptr, nullptr, &count, max_corners);
    return count;
}

} // extern "C"
