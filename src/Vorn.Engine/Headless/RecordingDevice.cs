using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine.Headless;

/// <summary>Records draw calls instead of drawing. Reading back a render texture returns its clear colour.</summary>
public sealed class RecordingDevice : IGraphicsDevice
{
    readonly List<RecordedDraw> draws = [];
    readonly Stack<RecordedDraw> pool = new();
    View view;
    bool framePresented;

    /// <summary>
    /// The last frame's draws in order, with the values they had when drawn. The next frame reuses the objects.
    /// </summary>
    public IReadOnlyList<RecordedDraw> Draws => draws;

    /// <summary>False discards meshes and batches. Over a long run, the reused records grow to tens of megabytes.</summary>
    public bool RecordsGeometry { get; init; } = true;

    public bool IsSoftware { get; set; }

    public AntiAliasing AntiAliasing { get; set; }

    /// <summary>Simulates meshes or textures that are still to be uploaded.</summary>
    public bool IsIncomplete { get; set; }

    bool IGraphicsDevice.IsCovered { get; set; }

    public void Dispose() { }

    void IGraphicsDevice.Begin(in View view)
    {
        this.view = view;
        if (view.ClearColor is { } color) FakeTarget.Of(view.Target).Color = color;
        StartFrame();
    }

    void IGraphicsDevice.Draw(in MeshDraw draw)
    {
        if (!RecordsGeometry) return;
        var record = Add(draw.Surface, view.Target, view.Camera);
        record.Mesh = draw.Mesh;
        record.Submesh = draw.Submesh;
        record.ToWorld = draw.ToWorld;
        record.IsDistant = draw.IsDistant;
        record.Layer = draw.Layer;
        record.Lit = draw.Lighting.Lit;
        record.Time = view.Values.CameraPosition.W;
        record.Lightmap = draw.Lighting.Lightmap;
        record.LightmapScaleOffset = draw.Lighting.LightmapScaleOffset;
        if (draw.Bones == null) return;
        foreach (ref readonly var bone in draw.Bones.Matrices) record.Bones.Add(bone.ToMatrix());
    }

    void IGraphicsDevice.Draw(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, ReadOnlySpan<BatchDraw> batches)
    {
        if (!RecordsGeometry) return;
        foreach (ref readonly var batch in batches)
        {
            var record = Add(batch.Surface, view.Target, view.Camera);
            foreach (var index in triangles.Slice(batch.Start, batch.Length)) record.Vertices.Add(vertices[index]);
        }
    }

    void IGraphicsDevice.Blit(RenderTexture destination, in Surface surface)
    {
        StartFrame();
        Add(surface, destination, camera: null).IsImagePass = true;
    }

    void IGraphicsDevice.Resolve(RenderTexture source, RenderTexture destination) =>
        FakeTarget.Of(destination).Color = FakeTarget.Of(source).Color;

    void IGraphicsDevice.ReadPixels(RenderTexture source, in PixelArea area, Span<byte> pixels)
    {
        Color32 color = FakeTarget.Of(source).Color;
        MemoryMarshal.Cast<byte, Color32>(pixels).Fill(color);
    }

    void IGraphicsDevice.Present(RenderTexture frame) => framePresented = true;

    void StartFrame()
    {
        if (!framePresented) return;
        framePresented = false;
        foreach (var draw in draws) pool.Push(draw);
        draws.Clear();
    }

    RecordedDraw Add(in Surface surface, RenderTexture target, Camera? camera)
    {
        if (!pool.TryPop(out var record)) record = new RecordedDraw();
        record.Reset(surface, target, camera);
        draws.Add(record);
        return record;
    }

    sealed class FakeTarget : IDisposable
    {
        public Color Color { get; set; }

        public static FakeTarget Of(RenderTexture target) => (FakeTarget)(target.GpuResource ??= new FakeTarget());

        public void Dispose() { }
    }
}

/// <summary>One draw call: a mesh, a batch of 2D geometry, or an image pass.</summary>
public sealed class RecordedDraw
{
    readonly MaterialValues values = new();
    Texture? mainTexture;

    internal RecordedDraw() { }

    /// <summary>Null for image passes and for overlays drawn on top of all cameras.</summary>
    public Camera? Camera { get; private set; }

    public RenderTexture Target { get; private set; } = null!;

    /// <summary>Null for 2D batches and image passes.</summary>
    public Mesh? Mesh { get; internal set; }
    public int Submesh { get; internal set; }

    /// <summary>True if the submesh is one of <see cref="Mesh.DistantSubmeshes"/>.</summary>
    public bool IsDistant { get; internal set; }

    public Matrix4x4 ToWorld { get; internal set; }
    public Layers Layer { get; internal set; }

    /// <summary>True if the directional light affects the mesh.</summary>
    public bool Lit { get; internal set; }

    /// <summary>The time that the mesh's shader reads, in seconds.</summary>
    public float Time { get; internal set; }

    public Lightmap Lightmap { get; internal set; }
    public Vector4 LightmapScaleOffset { get; internal set; }

    /// <summary>For a skinned mesh: each bone's matrix, which applies before <see cref="ToWorld"/>.</summary>
    public List<Matrix4x4> Bones { get; } = [];

    /// <summary>For a 2D batch or streamed quads: three transformed vertices per triangle.</summary>
    public List<Vertex> Vertices { get; } = [];

    /// <summary>True for a blit of the main texture over the whole target.</summary>
    public bool IsImagePass { get; internal set; }

    public Shader Shader => values.Shader;

    /// <summary>The index among the passes of all the shader's variants.</summary>
    public int Pass { get; private set; }

    public Texture? MainTexture => mainTexture ?? GetTexture(Material.MainTextureName);

    internal PassState State { get; private set; }

    public float GetFloat(string property) => GetVector(property).X;

    public Vector4 GetVector(string property) => Shader.Find(property) is { } slot ? values.Vectors[slot.Value] : default;

    public Texture? GetTexture(string property) =>
        Shader.Find(property) is { Texture: >= 0 } slot ? values.Textures[slot.Texture] : null;

    internal void Reset(in Surface surface, RenderTexture target, Camera? camera)
    {
        values.CopyFrom(surface.Values);
        Camera = camera;
        Target = target;
        mainTexture = surface.MainTexture;

        Pass = surface.Pass.Index;
        State = surface.Pass.StateFor(surface.Values);
        Mesh = null;
        Submesh = 0;
        ToWorld = Matrix4x4.Identity;
        Layer = Layers.None;
        Lit = false;
        Time = 0;
        IsImagePass = false;
        Lightmap = default;
        LightmapScaleOffset = default;

        Bones.Clear();
        Vertices.Clear();
    }
}
