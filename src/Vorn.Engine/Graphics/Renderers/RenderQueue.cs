using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>The enabled renderers and this frame's single draws. Culls them for each camera.</summary>
sealed class RenderQueue(RenderPipeline pipeline, Clock clock)
{
    // In the order of enabling, which breaks ties in sorting. Removal leaves a hole that is closed before the next culling.
    readonly List<Renderer?> renderers = [];
    readonly List<FrameMesh> frameMeshes = [];
    readonly MaterialValuesPool frameCopies = new();
    readonly DrawList draws = new(pipeline);
    bool hasHoles;

    /// <summary>True if a camera has skipped a renderer in this frame because its mesh is still loading.</summary>
    public bool IsIncomplete { get; private set; }

    public void Add(Renderer renderer)
    {
        renderer.QueueIndex = renderers.Count;
        renderers.Add(renderer);
    }

    public void Remove(Renderer renderer)
    {
        renderers[renderer.QueueIndex] = null;
        hasHoles = true;
    }

    /// <summary>Queues a mesh for one frame. Copies the material's values, which may change before the cameras render.</summary>
    public void AddForFrame(Mesh mesh, int submesh, in Matrix4x4 toWorld, Material material, Layers layer, Camera? camera) =>
        frameMeshes.Add(new FrameMesh(mesh, submesh, toWorld, frameCopies.CopyOf(material.Values), layer, camera));

    public void StartFrame() => IsIncomplete = false;

    /// <summary>Clears the single-frame draws; called after all cameras have rendered.</summary>
    public void EndFrame()
    {
        frameMeshes.Clear();
        frameCopies.Clear();
        CloseHoles();
    }

    /// <summary>Returns the draws in view of a camera. The list is reused by the next call.</summary>
    public DrawList Cull(Camera camera, in ViewConstants view)
    {
        CloseHoles();
        draws.Begin(camera, view);
        var frustum = new Frustum(view.WorldToClip);
        CullRenderers(camera.Layers, frustum);
        CullFrameMeshes(camera, frustum);
        return draws;
    }

    void CullRenderers(Layers layers, in Frustum frustum)
    {
        foreach (var renderer in CollectionsMarshal.AsSpan(renderers))
        {
            var layer = renderer!.Object.Layer;
            if ((layer & layers) == 0) continue;
            if (!renderer.HasContent)
            {
                IsIncomplete |= renderer.IsLoading;
                continue;
            }
            var bounds = renderer.Bounds;
            if (!frustum.Intersects(bounds)) continue;
            renderer.MarkVisible(clock.Frame);
            draws.BeginObject(layer, bounds, renderer);
            renderer.Submit(draws);
        }
    }

    void CullFrameMeshes(Camera camera, in Frustum frustum)
    {
        foreach (var (mesh, submesh, toWorld, values, layer, onlyCamera) in frameMeshes)
        {
            if ((layer & camera.Layers) == 0 || (onlyCamera != null && onlyCamera != camera)) continue;
            if (!Mesh.CanDraw(mesh) || submesh >= mesh.Submeshes.Count) continue;
            var bounds = Aabb.Transform(mesh.Bounds, toWorld);
            if (!frustum.Intersects(bounds)) continue;
            draws.BeginObject(layer, bounds, renderer: null);
            draws.AddSubmesh(mesh, submesh, toWorld, values);
        }
    }

    void CloseHoles()
    {
        if (!hasHoles) return;
        hasHoles = false;
        renderers.RemoveAll(static renderer => renderer == null);
        for (var i = 0; i < renderers.Count; i++) renderers[i]!.QueueIndex = i;
    }

    readonly record struct FrameMesh(
        Mesh Mesh, int Submesh, Matrix4x4 ToWorld, MaterialValues Values, Layers Layer, Camera? Camera);
}
