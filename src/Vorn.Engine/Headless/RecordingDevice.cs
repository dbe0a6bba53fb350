using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine.Headless;

/// <summary>Draws nothing, but writes down what would be drawn. A picture that is read back shows its clear colour.</summary>
public sealed class RecordingDevice : IGraphicsDevice
{
    readonly List<RecordedDraw> draws = [];
    readonly Stack<RecordedDraw> spare = new();
    View view;
    bool frameOver;

    /// <summary>
    /// All draws of the last frame, in their order, with the values that they had. They are used again once the next frame draws.
    /// </summary>
    public IReadOnlyList<RecordedDraw> Draws => draws;

    public void Dispose() { }

    void IGraphicsDevice.Begin(in View view)
    {
        this.view = view;
        if (view.Color is { } color) Cleared.Of(view.Target).Color = color;
        StartFrame();
    }

    void IGraphicsDevice.Draw(in MeshDraw draw)
    {
        var record = Add(draw.Surface, view.Target, view.Camera);
        (record.Mesh, record.Submesh, record.ToWorld) = (draw.Mesh, draw.Submesh, draw.ToWorld);
        (record.Layer, record.Lit) = (draw.Layer, draw.Lit);
    }

    void IGraphicsDevice.Draw(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, ReadOnlySpan<FlatDraw> flats)
    {
        foreach (ref readonly var flat in flats)
        {
            var record = Add(flat.Surface, view.Target, view.Camera);
            foreach (var corner in triangles.Slice(flat.Start, flat.Length)) record.Corners.Add(vertices[corner]);
        }
    }

    void IGraphicsDevice.Cover(RenderTexture destination, in Surface surface)
    {
        StartFrame();
        Add(surface, destination, camera: null).IsImagePass = true;
    }

    void IGraphicsDevice.Read(RenderTexture source, in PixelArea area, Span<byte> pixels)
    {
        Color32 color = Cleared.Of(source).Color;
        MemoryMarshal.Cast<byte, Color32>(pixels).Fill(color);
    }

    void IGraphicsDevice.Present(RenderTexture picture) => frameOver = true;

    void StartFrame()
    {
        if (!frameOver) return;
        frameOver = false;
        foreach (var draw in draws) spare.Push(draw);
        draws.Clear();
    }

    RecordedDraw Add(in Surface surface, RenderTexture target, Camera? camera)
    {
        if (!spare.TryPop(out var record)) record = new RecordedDraw();
        record.Reset(surface, target, camera);
        draws.Add(record);
        return record;
    }

    sealed class Cleared : IDisposable
    {
        public Color Color { get; set; }

        public static Cleared Of(RenderTexture target) => (Cleared)(target.DeviceCopy ??= new Cleared());

        public void Dispose() { }
    }
}

/// <summary>One draw call: a mesh, a run of flat pictures, or an image pass.</summary>
public sealed class RecordedDraw
{
    readonly MaterialValues values = new();
    Texture? mainTexture;

    internal RecordedDraw() { }

    /// <summary>Null for image passes, and for what lies over the pictures of all cameras.</summary>
    public Camera? Camera { get; private set; }

    public RenderTexture Target { get; private set; } = null!;

    /// <summary>Null for flat pictures and image passes.</summary>
    public Mesh? Mesh { get; internal set; }
    public int Submesh { get; internal set; }
    public Matrix4x4 ToWorld { get; internal set; }
    public Layers Layer { get; internal set; }

    /// <summary>The directional light reaches it.</summary>
    public bool Lit { get; internal set; }

    /// <summary>Of flat pictures: three corners a triangle, in the world's space.</summary>
    public List<Vertex> Corners { get; } = [];

    /// <summary>The main texture was drawn over the whole target.</summary>
    public bool IsImagePass { get; internal set; }

    public Shader Shader => values.Shader;

    /// <summary>The number of the pass among all of the shader.</summary>
    public int Pass { get; private set; }

    public Texture? MainTexture => mainTexture ?? GetTexture(Material.MainTextureName);

    internal PassState State { get; private set; }

    public float GetFloat(string property) => GetVector(property).X;

    public Vector4 GetVector(string property) => Shader.Find(property) is { } place ? values.Numbers[place.Value] : default;

    public Texture? GetTexture(string property) =>
        Shader.Find(property) is { Texture: >= 0 } place ? values.Textures[place.Texture] : null;

    internal void Reset(in Surface surface, RenderTexture target, Camera? camera)
    {
        values.CopyFrom(surface.Values);
        (Camera, Target, mainTexture) = (camera, target, surface.MainTexture);
        (Pass, State) = (surface.Pass.Index, surface.Pass.StateFor(surface.Values));
        (Mesh, Submesh, ToWorld, Layer, Lit, IsImagePass) = (null, 0, Matrix4x4.Identity, Layers.None, false, false);
        Corners.Clear();
    }
}
