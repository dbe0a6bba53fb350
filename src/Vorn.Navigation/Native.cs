/*
 * Declares the calls into the native Recast and Detour layer, which NavMeshBaker uses to bake a
 * tile and NavMesh to hold one. Spans cross as bare pointers, so their lengths go separately.
 * Calls on a live mesh or query take the SafeHandle, which stays referenced until the call
 * returns; the free functions take the raw handle.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

[assembly: DisableRuntimeMarshalling]

namespace Vorn.Navigation;

/// <summary>The functions of native/navigation.cpp.</summary>
static unsafe partial class Native
{
    const string Library = "vorn-navigation";

    /// <summary>
    /// Null means no tile. Otherwise the caller owns the buffer and must pass it to FreeTile once
    /// decoded.
    /// </summary>
    [LibraryImport(Library, EntryPoint = "vorn_nav_bake")]
    public static partial byte* Bake(
        ReadOnlySpan<Vector3> vertices, int vertexCount, ReadOnlySpan<int> indices, int triangleCount, in BakeSettings settings,
        out int size);

    [LibraryImport(Library, EntryPoint = "vorn_nav_free_tile")]
    public static partial void FreeTile(byte* data);

    [LibraryImport(Library, EntryPoint = "vorn_nav_create_mesh")]
    public static partial nint CreateMesh(in NavMeshParams parameters);

    [LibraryImport(Library, EntryPoint = "vorn_nav_free_mesh")]
    public static partial void FreeMesh(nint mesh);

    /// <summary>
    /// The data is pinned only during the call, so native code must not keep the pointer.
    /// </summary>
    [LibraryImport(Library, EntryPoint = "vorn_nav_add_tile")]
    [return: MarshalAs(UnmanagedType.U1)]
    public static partial bool AddTile(NavMesh mesh, ReadOnlySpan<byte> data, int size);

    /// <summary>
    /// The memory belongs to the mesh: decode it while the mesh is alive, and do not free it.
    /// </summary>
    [LibraryImport(Library, EntryPoint = "vorn_nav_get_tile")]
    public static partial byte* GetTile(NavMesh mesh, int slot, out int size);

    [LibraryImport(Library, EntryPoint = "vorn_nav_create_query")]
    public static partial nint CreateQuery(NavMesh mesh, int maxNodes);

    [LibraryImport(Library, EntryPoint = "vorn_nav_free_query")]
    public static partial void FreeQuery(nint query);

    [LibraryImport(Library, EntryPoint = "vorn_nav_find_nearest")]
    public static partial uint FindNearest(NavMeshQuery query, in Vector3 centre, in Vector3 extents, out Vector3 nearest);

    [LibraryImport(Library, EntryPoint = "vorn_nav_find_path")]
    public static partial int FindPath(
        NavMeshQuery query, in Vector3 start, in Vector3 end, in Vector3 extents, Span<Vector3> corners, int maxCorners);
}
