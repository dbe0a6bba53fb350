using System.Diagnostics.CodeAnalysis;
using System.Numerics;

namespace Vorn.Engine;

/// <summary>The meshes that cameras may see. For each camera they are chosen anew, put in order and drawn.</summary>
sealed class MeshQueue(Renderer renderer)
{
    readonly List<MeshRenderer> renderers = [];
    readonly List<MeshOnce> once = [];
    readonly ValuesPool copiesOfFrame = new(), copiesOfCamera = new();
    MeshDraw[] draws = new MeshDraw[64];
    DrawKey[] keys = new DrawKey[64];
    int count;

    public void Add(MeshRenderer shown) => renderers.Add(shown);

    public void Remove(MeshRenderer shown) => renderers.Remove(shown);

    /// <summary>Takes the material's values as they are now: it may be drawn with others before the cameras draw.</summary>
    public void AddOnce(
        Mesh mesh, int submesh, in Matrix4x4 toWorld, Material material, Layers layer, Camera? camera) =>
        once.Add(new MeshOnce(mesh, submesh, toWorld, copiesOfFrame.CopyOf(material.Values), layer, camera));

    /// <summary>After the cameras: forgets what was to be seen in one frame only.</summary>
    public void EndFrame()
    {
        once.Clear();
        copiesOfFrame.Clear();
    }

    public void Draw(Camera camera, in ViewValues view, IGraphicsDevice device)
    {
        Collect(camera, view);
        keys.AsSpan(0, count).Sort();
        foreach (ref readonly var key in keys.AsSpan(0, count))
        {
            try
            {
                device.Draw(draws[key.Index]);
            }
            catch (Exception e)
            {
                renderer.Log.Exception(e);
            }
        }
        Array.Clear(draws, 0, count);
    }

    void Collect(Camera camera, in ViewValues view)
    {
        count = 0;
        copiesOfCamera.Clear();
        var frustum = new Frustum(view.WorldToClip);
        foreach (var shown in renderers)
        {
            var layer = shown.Object.Layer;
            if ((layer & camera.Layers) == 0 || !IsThere(shown.Mesh) || !frustum.Shows(shown.Bounds)) continue;
            var materials = shown.SharedMaterials;
            var parts = Math.Min(materials.Length, shown.Mesh.Submeshes.Count);
            for (var part = 0; part < parts; part++)
            {
                if (!materials[part].Exists()) continue;
                var (toWorld, depth) = (shown.Transform.ToWorld, Depth(shown.Bounds, view));
                var place = new MeshPlace(shown.Mesh, part, toWorld, layer, depth, shown.SortingOrder);
                Add(place, materials[part]!.Values, camera.Replacement);
            }
        }
        foreach (var (mesh, submesh, toWorld, values, layer, only) in once)
        {
            if ((layer & camera.Layers) == 0 || (only != null && only != camera)) continue;
            if (!IsThere(mesh) || submesh >= mesh.Submeshes.Count) continue;
            var bounds = Box.Place(mesh.Bounds, toWorld);
            if (!frustum.Shows(bounds)) continue;
            Add(new MeshPlace(mesh, submesh, toWorld, layer, Depth(bounds, view), 0), values, camera.Replacement);
        }
    }

    static bool IsThere([NotNullWhen(true)] Mesh? mesh) => mesh.Exists() && mesh.Ready;

    void Add(in MeshPlace place, MaterialValues values, Shader? replacement)
    {
        if (replacement.Exists()) values = copiesOfCamera.CopyFor(replacement, values);
        foreach (var pass in renderer.PassesOf(values.Shader))
        {
            if (count == draws.Length)
            {
                Array.Resize(ref draws, count * 2);
                Array.Resize(ref keys, count * 2);
            }
            var lit = ((renderer.Light?.Layers ?? 0) & place.Layer) != 0;
            keys[count] = new DrawKey(pass.Queue, place.SortingOrder, place.Depth, count);
            draws[count++] = new MeshDraw(place.Mesh, place.Submesh, place.ToWorld, new Surface(pass, values), place.Layer, lit);
        }
    }

    /// <summary>How far in front of the camera its middle lies.</summary>
    static float Depth((Vector3 Min, Vector3 Max) bounds, in ViewValues view) =>
        Vector3.Transform((bounds.Min + bounds.Max) / 2, view.WorldToCamera).Z;

    readonly record struct MeshOnce(
        Mesh Mesh, int Submesh, Matrix4x4 ToWorld, MaterialValues Values, Layers Layer, Camera? Camera);

    readonly record struct MeshPlace(Mesh Mesh, int Submesh, Matrix4x4 ToWorld, Layers Layer, float Depth, int SortingOrder);
}

/// <summary>Where a draw comes in the order of its camera; equal ones keep the order in which they were added.</summary>
readonly struct DrawKey : IComparable<DrawKey>
{
    const int MostSorting = 1 << 30;

    readonly ulong order;

    public DrawKey(DrawQueue queue, int sortingOrder, float depth, int index)
    {
        Index = index;
        // The bits of a float, turned so that they rise with its value.
        var bits = BitConverter.SingleToUInt32Bits(depth);
        bits = (bits & 0x80000000) != 0 ? ~bits : bits | 0x80000000;
        order = queue == DrawQueue.Opaque
            ? bits
            : (1UL << 63) | ((ulong)(Math.Clamp(sortingOrder, -MostSorting, MostSorting - 1) + MostSorting) << 32) | ~bits;
    }

    public int Index { get; }

    public int CompareTo(DrawKey other)
    {
        var byOrder = order.CompareTo(other.order);
        return byOrder != 0 ? byOrder : Index.CompareTo(other.Index);
    }
}

/// <summary>Copies of materials' values that are used for a moment. The objects are kept, so that they make no garbage.</summary>
sealed class ValuesPool
{
    readonly List<MaterialValues> copies = [];
    int used;
    MaterialValues? lastOriginal, lastCopy;
    int lastStamp;

    /// <summary>Several copies in a row of unchanged values are one.</summary>
    public MaterialValues CopyOf(MaterialValues original)
    {
        if (lastCopy != null && original == lastOriginal && original.Stamp == lastStamp) return lastCopy;
        (lastOriginal, lastStamp, lastCopy) = (original, original.Stamp, Take());
        lastCopy.CopyFrom(original);
        return lastCopy;
    }

    public MaterialValues CopyFor(Shader shader, MaterialValues original)
    {
        var copy = Take();
        copy.CopyByName(shader, original);
        return copy;
    }

    public void Clear() => (used, lastOriginal, lastCopy) = (0, null, null);

    MaterialValues Take()
    {
        if (used == copies.Count) copies.Add(new MaterialValues());
        return copies[used++];
    }
}
