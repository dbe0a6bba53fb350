/*
 * Turns registered renderers and single-frame mesh requests into sorted draws for one camera at a
 * time. Draw has Collect cull both sources and write a draw and a key per shader pass, then sorts
 * the small keys and follows their indices back to the draws. The next camera reuses the arrays
 * and replacement values; single-frame entries last until EndFrame, which must follow the last
 * camera.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;

namespace Vorn.Engine;

/// <summary>All meshes to be rendered. Culls, sorts and draws them for each camera.</summary>
sealed class MeshQueue(RenderPipeline pipeline)
{
    readonly List<MeshRenderer> renderers = [];
    readonly List<FrameMesh> frameMeshes = [];
    readonly MaterialValuesPool frameCopies = new(), cameraCopies = new();
    /// <summary>
    /// Parallel with keys: both grow together, and only the first count elements belong to the
    /// current camera.
    /// </summary>
    MeshDraw[] draws = new MeshDraw[64];
    DrawKey[] keys = new DrawKey[64];
    int count;

    public void Add(MeshRenderer meshRenderer) => renderers.Add(meshRenderer);

    public void Remove(MeshRenderer meshRenderer) => renderers.Remove(meshRenderer);

    /// <summary>Queues a mesh for one frame. Copies the material's values, which may change before the cameras render.</summary>
    public void AddForFrame(
        Mesh mesh, int submesh, in Matrix4x4 toWorld, Material material, Layers layer, Camera? camera) =>
        frameMeshes.Add(new FrameMesh(mesh, submesh, toWorld, frameCopies.CopyOf(material.Values), layer, camera));

    /// <summary>Clears the single-frame draws; called after all cameras have rendered.</summary>
    public void EndFrame()
    {
        // These entries refer to copies that the pool hands out again once cleared, so both are
        // emptied together.
        frameMeshes.Clear();
        frameCopies.Clear();
    }

    public void Draw(Camera camera, in ViewConstants view, IGraphicsDevice device)
    {
        Collect(camera, view);
        keys.AsSpan(0, count).Sort();
        foreach (ref readonly var key in keys.AsSpan(0, count))
        {
            // A failing draw is logged and the loop goes on to the next.
            try
            {
                device.Draw(draws[key.Index]);
            }
            catch (Exception e)
            {
                pipeline.Log.Exception(e);
            }
        }
        // Drops references to meshes and values that would otherwise stay reachable until the
        // slots were overwritten.
        Array.Clear(draws, 0, count);
    }

    void Collect(Camera camera, in ViewConstants view)
    {
        count = 0;
        cameraCopies.Clear();
        var frustum = new Frustum(view.WorldToClip);
        foreach (var meshRenderer in renderers)
        {
            var layer = meshRenderer.Object.Layer;
            if ((layer & camera.Layers) == 0 || !IsLoaded(meshRenderer.Mesh) || !frustum.Intersects(meshRenderer.Bounds))
            {
                continue;
            }
            var materials = meshRenderer.SharedMaterials;
            // Surplus materials or submeshes are ignored: 3 materials on 2 submeshes give 2 parts.
            var parts = Math.Min(materials.Length, meshRenderer.Mesh.Submeshes.Count);
            for (var part = 0; part < parts; part++)
            {
                if (!materials[part].Exists()) continue;
                var (toWorld, depth) = (meshRenderer.Transform.LocalToWorld, Depth(meshRenderer.Bounds, view));
                var visible = new VisibleMesh(meshRenderer.Mesh, part, toWorld, layer, depth, meshRenderer.SortingOrder);
                Add(visible, materials[part]!.Values, camera.ReplacementShader);
            }
        }
        foreach (var (mesh, submesh, toWorld, values, layer, onlyCamera) in frameMeshes)
        {
            if ((layer & camera.Layers) == 0 || (onlyCamera != null && onlyCamera != camera)) continue;
            // AddForFrame stores the mesh and index unchecked, so unusable ones are passed over
            // here.
            if (!IsLoaded(mesh) || submesh >= mesh.Submeshes.Count) continue;
            var bounds = Aabb.Transform(mesh.Bounds, toWorld);
            if (!frustum.Intersects(bounds)) continue;
            Add(new VisibleMesh(mesh, submesh, toWorld, layer, Depth(bounds, view), 0), values, camera.ReplacementShader);
        }
    }

    static bool IsLoaded([NotNullWhen(true)] Mesh? mesh) => mesh.Exists() && mesh.Ready;

    void Add(in VisibleMesh visible, MaterialValues values, Shader? replacement)
    {
        // Must precede the pass lookup, which goes by the shader of these values.
        if (replacement.Exists()) values = cameraCopies.CopyFor(replacement, values);
        foreach (var pass in pipeline.PassesOf(values.Shader))
        {
            if (count == draws.Length)
            {
                Array.Resize(ref draws, count * 2);
                Array.Resize(ref keys, count * 2);
            }
            var lit = ((pipeline.Light?.Layers ?? 0) & visible.Layer) != 0;
            // Here count is still the slot that the draw takes below, so the key can find it after
            // sorting.
            keys[count] = new DrawKey(pass.Queue, visible.SortingOrder, visible.Depth, count);
            var surface = new Surface(pass, values);
            draws[count++] = new MeshDraw(visible.Mesh, visible.Submesh, visible.ToWorld, surface, visible.Layer, lit);
        }
    }

    /// <summary>The view-space depth of the bounds' centre.</summary>
    static float Depth((Vector3 Min, Vector3 Max) bounds, in ViewConstants view) =>
        Vector3.Transform((bounds.Min + bounds.Max) / 2, view.WorldToCamera).Z;

    readonly record struct FrameMesh(
        Mesh Mesh, int Submesh, Matrix4x4 ToWorld, MaterialValues Values, Layers Layer, Camera? Camera);

    readonly record struct VisibleMesh(Mesh Mesh, int Submesh, Matrix4x4 ToWorld, Layers Layer, float Depth, int SortingOrder);
}

/// <summary>A draw's sort key within a camera. Ties keep their submission order.</summary>
readonly struct DrawKey : IComparable<DrawKey>
{
    const int OrderLimit = 1 << 30;

    readonly ulong order;

    public DrawKey(DrawQueue queue, int sortingOrder, float depth, int index)
    {
        Index = index;
        // Remap the float's bits so that unsigned integer order matches float order.
        var bits = BitConverter.SingleToUInt32Bits(depth);
        // Bits of negative floats rise as the value falls, so they are all flipped; others only
        // get the top bit. Thus -1 (0xBF800000) becomes 0x407FFFFF, below 1 (0x3F800000), which
        // becomes 0xBF800000.
        bits = (bits & 0x80000000) != 0 ? ~bits : bits | 0x80000000;
        // Opaque draws go by ascending depth and ignore the sorting order. For other queues, bit
        // 63 puts them after the opaque ones, bits 32 to 62 hold the sorting order (0 becomes 1 <<
        // 30), and the inverted depth bits give descending depth.
        order = queue == DrawQueue.Opaque
            ? bits
            : (1UL << 63) | ((ulong)(Math.Clamp(sortingOrder, -OrderLimit, OrderLimit - 1) + OrderLimit) << 32) | ~bits;
    }

    public int Index { get; }

    public int CompareTo(DrawKey other)
    {
        var byOrder = order.CompareTo(other.order);
        // Span sorting is not stable, so the index settles ties.
        return byOrder != 0 ? byOrder : Index.CompareTo(other.Index);
    }
}

/// <summary>Pools short-lived copies of material values to avoid allocations.</summary>
sealed class MaterialValuesPool
{
    readonly List<MaterialValues> copies = [];
    int used;
    MaterialValues? lastOriginal, lastCopy;
    int lastStamp;

    /// <summary>Consecutive calls for the same unchanged values share one copy.</summary>
    public MaterialValues CopyOf(MaterialValues original)
    {
        // Only the latest original is remembered: A, A, B, A takes three copies.
        if (lastCopy != null && original == lastOriginal && original.Version == lastStamp) return lastCopy;
        (lastOriginal, lastStamp, lastCopy) = (original, original.Version, Rent());
        lastCopy.CopyFrom(original);
        return lastCopy;
    }

    public MaterialValues CopyFor(Shader shader, MaterialValues original)
    {
        var copy = Rent();
        copy.CopyByName(shader, original);
        return copy;
    }

    /// <summary>
    /// Keeps the copies for reuse, so values handed out earlier get overwritten. Forgetting the
    /// last copy stops CopyOf from returning one that Rent may give out again.
    /// </summary>
    public void Clear() => (used, lastOriginal, lastCopy) = (0, null, null);

    /// <summary>
    /// The result still holds what its last use left in it, so callers must overwrite it.
    /// </summary>
    MaterialValues Rent()
    {
        if (used == copies.Count) copies.Add(new MaterialValues());
        return copies[used++];
    }
}
