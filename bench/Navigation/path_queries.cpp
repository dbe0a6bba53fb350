// The baseline of the "navigation" subject: the Detour calls of a path query, with no managed code in between.

#include <recastnavigation/DetourNavMeshQuery.h>

// Searches from each point to the next. Returns the total number of corners, not counting the starts.
extern "C" int find_paths(const dtNavMeshQuery *query, const float *points, int point_count)
{
    const dtQueryFilter filter;
    const float extents[] = {2, 4, 2};
    dtPolyRef corridor[256];
    float corners[512 * 3];
    int total = 0;
    for (int i = 0; i + 1 < point_count; i++) {
        dtPolyRef first = 0, last = 0;
        float from[3], to[3];
        int length = 0, count = 0;
        query->findNearestPoly(points + i * 3, extents, &filter, &first, from);
        query->findNearestPoly(points + (i + 1) * 3, extents, &filter, &last, to);
        query->findPath(first, last, from, to, &filter, corridor, &length, 256);
        query->findStraightPath(from, to, corridor, length, corners, nullptr, nullptr, &count, 512);
        total += count - 1;
    }
    return total;
}
