using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>Collects the draws of one camera from the renderers in view, then sorts them and sends them to the device.</summary>
sealed class DrawList(RenderPipeline pipeline)
{
    // Figures have about 90 in the game's view, and a player can't tell their distant submeshes from the full ones there. With
    // them, the main thread took 15 ms instead of 18 for a frame of a fight under software rendering.
    const float MaxDistantPixelsPerMetre = 130;

    readonly List<Entry> entries = [];
    readonly DrawSorter sorter = new();
    readonly QuadBuffer quads = new();
    readonly MaterialValuesPool replacedValues = new();
    Matrix4x4 worldToCamera;
    Owner owner;

    public Camera Camera { get; private set; } = null!;

    public bool IsEmpty => entries.Count == 0;

    public void Begin(Camera camera, in ViewConstants view)
    {
        Camera = camera;
        worldToCamera = view.WorldToCamera;
        entries.Clear();
        sorter.Clear();
        quads.Clear();
        replacedValues.Clear();
    }

    /// <summary>Sets the layer, depth, sorting order and lightmap of the draws that follow.</summary>
    public void BeginObject(Layers layer, (Vector3 Min, Vector3 Max) bounds, Renderer? renderer)
    {
        var depth = Vector3.Transform((bounds.Min + bounds.Max) / 2, worldToCamera).Z;
        var lightmap = pipeline.LightmapAt(renderer?.LightmapIndex ?? -1);
        var isLit = ((pipeline.Light?.Layers ?? 0) & layer) != 0;
        var lighting = new Lighting(isLit, lightmap, renderer?.LightmapScaleOffset ?? default);
        owner = new Owner(layer, depth, renderer?.SortingOrder ?? 0, lighting);
    }

    /// <summary>Adds each submesh that has a material.</summary>
    public void AddMesh(Mesh mesh, in Matrix4x4 toWorld, Material?[] materials, BonePalette? bones = null)
    {
        var isDistant = mesh.DistantSubmeshes.Count > 0 && IsSmall(toWorld);
        var count = Math.Min(materials.Length, mesh.Submeshes.Count);
        for (var i = 0; i < count; i++)
        {
            if (materials[i] is not { } material || !material.Exists()) continue;
            AddSubmesh(mesh, i, toWorld, material.Values, bones, isDistant);
        }
    }

    public void AddSubmesh(
        Mesh mesh, int submesh, in Matrix4x4 toWorld, MaterialValues values, BonePalette? bones = null, bool isDistant = false)
    {
        var draw = new MeshDraw(mesh, submesh, toWorld, default, owner.Layer, owner.Lighting, bones, isDistant);
        AddPasses(new Entry(draw, 0, 0), values);
    }

    /// <summary>
    /// Adds one draw of quads and returns its vertices for the caller to fill at once: four per quad, in world space, clockwise
    /// from the upper left (see <see cref="Quad.CopyTo"/>).
    /// </summary>
    public Span<Vertex> AddQuads(int count, Material material)
    {
        if (count > 0) AddPasses(new Entry(default, quads.Count, count), material.Values);
        return quads.Append(count);
    }

    /// <summary>Draws into the device's current view. A draw that fails is logged and skipped.</summary>
    public void Flush(IGraphicsDevice device)
    {
        var all = CollectionsMarshal.AsSpan(entries);
        foreach (ref readonly var key in sorter.Sort(device.IsSoftware))
        {
            try
            {
                ref readonly var entry = ref all[key.Index];
                if (entry.QuadCount == 0) device.Draw(entry.Draw);
                else quads.Draw(device, entry.FirstQuad, entry.QuadCount, entry.Draw.Surface);
            }
            catch (Exception e)
            {
                pipeline.Log.Exception(e);
            }
        }
        entries.Clear();
    }

    /// <summary>Never true for previews, which render to a texture.</summary>
    bool IsSmall(in Matrix4x4 toWorld)
    {
        var scale = new Vector3(toWorld.M21, toWorld.M22, toWorld.M23).Length();
        return Camera.Target == null && scale * Camera.PixelsPerMetre(owner.Depth) < MaxDistantPixelsPerMetre;
    }

    void AddPasses(in Entry entry, MaterialValues values)
    {
        if (Camera.ReplacementShader is { } shader && shader.Exists()) values = replacedValues.CopyFor(shader, values);
        var passes = pipeline.PassesOf(values.Shader);
        var isSkinned = entry.Draw.Bones != null;
        for (var i = 0; i < passes.Length; i++)
        {
            var surface = new Surface(passes[i], values);
            sorter.Add(surface, i, isSkinned, owner.SortingOrder, owner.Depth);
            entries.Add(entry with { Draw = entry.Draw with { Surface = surface } });
        }
    }

    /// <param name="Depth">The view-space depth of the bounds' centre.</param>
    readonly record struct Owner(Layers Layer, float Depth, int SortingOrder, Lighting Lighting);

    /// <summary>A mesh draw or, if it has quads, a range of the quad buffer with only the draw's surface set.</summary>
    readonly record struct Entry(MeshDraw Draw, int FirstQuad, int QuadCount);
}
