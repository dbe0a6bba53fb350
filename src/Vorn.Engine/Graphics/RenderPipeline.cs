using System.Numerics;

namespace Vorn.Engine;

/// <summary>Draws the frame: the cameras, the UI and full-screen passes. See docs/frame.md for the order.</summary>
public sealed class RenderPipeline
{
    /// <summary>The <see cref="MaximumDetail"/> of the lowest display level, which also turns anti-aliasing off.</summary>
    public const int LowestDetail = 100;

    readonly App app;
    readonly IGraphicsDevice device;
    readonly Batcher overlay;
    Material? copyMaterial;

    internal RenderPipeline(App app, IGraphicsDevice device)
    {
        this.app = app;
        this.device = device;
        ScreenTarget = new RenderTexture(app.Screen.Width, app.Screen.Height) { Name = "screen" };
        overlay = new Batcher(this);
        Queue = new RenderQueue(this, app.Clock);
        Cameras = new CameraQueue(app, this, device);
    }

    /// <summary>The texture that is presented at the end of the frame. Cameras without a target render into it.</summary>
    public RenderTexture ScreenTarget { get; }

    public ShaderLibrary Shaders { get; } = new();

    public ShaderGlobals Globals { get; } = new();

    /// <summary>The first enabled camera tagged <see cref="Camera.MainTag"/>.</summary>
    public Camera? MainCamera => Cameras.FindMain();

    public Color Ambient { get; set; } = new(0.5f, 0.5f, 0.5f);

    /// <summary>The slots that <see cref="Renderer.LightmapIndex"/> selects from; a scene replaces them as a set.</summary>
    public Lightmap[] Lightmaps { get; set; } = [];

    public LightmapMode LightmapMode { get; set; }

    /// <summary>The shader level of detail, 100 to 500. Each shader uses its highest variant at or below this level.</summary>
    public int MaximumDetail { get; set; } = 500;

    /// <summary>
    /// Set it while something hides what the cameras render. A frame may then take longer, to upload more of what it draws.
    /// </summary>
    public bool IsCovered { get => device.IsCovered; set => device.IsCovered = value; }

    /// <summary>Whether the cameras have left something out of this frame that is still being loaded or uploaded.</summary>
    public bool IsIncomplete => device.IsIncomplete || Queue.IsIncomplete;

    /// <summary>Used for graphics without a material: unlit, tinted and alpha-blended.</summary>
    public Material DefaultMaterial => field ??= new Material(Shaders.Find(ShaderLibrary.Interface)!);

    internal Log Log => app.Log;

    internal IGraphicsDevice Device => device;

    /// <summary>The enabled lights, in the order they were enabled.</summary>
    internal List<DirectionalLight> Lights { get; } = [];

    internal DirectionalLight? Light => Lights.Count > 0 ? Lights[^1] : null;

    internal RenderTexturePool Pool { get; } = new();

    internal RenderQueue Queue { get; }

    internal CameraQueue Cameras { get; }

    internal Texture2D WhiteTexture => field ??= CreateWhiteTexture();

    /// <summary>The immediate GUI's painter. Draws on top of all cameras, in pixels from the lower left corner.</summary>
    internal IPainter Overlay => overlay;

    /// <summary>
    /// Draws a mesh for one frame: this one, or the next if the cameras have already rendered. The material's values are
    /// copied at the time of the call.
    /// </summary>
    /// <param name="camera">The only camera that renders the mesh; null for all cameras.</param>
    public void DrawMesh(
        Mesh mesh, in Matrix4x4 toWorld, Material material, Layers layer = Layers.Default, Camera? camera = null,
        int submesh = 0) =>
        Queue.AddForFrame(mesh, submesh, toWorld, material, layer, camera);

    /// <summary>Rents a render texture with undefined contents. Release it with <see cref="Return"/>.</summary>
    public RenderTexture Rent(int width, int height, int depthBits = 0) => Pool.Rent(width, height, depthBits);

    public void Return(RenderTexture texture) => Pool.Return(texture, app.Clock.Frame);

    /// <summary>Copies the source unchanged, stretched over the whole destination.</summary>
    public void Copy(Texture source, RenderTexture destination) =>
        Blit(source, destination, copyMaterial ??= new Material(Shaders.Find(ShaderLibrary.Copy)!));

    /// <summary>Fills the destination using one pass of a material, with the source as the main texture.</summary>
    public void Blit(Texture source, RenderTexture destination, Material material, int pass = 0)
    {
        var passes = PassesOf(material.Shader);
        if (pass >= passes.Length)
        {
            throw new ArgumentException($"'{material.Shader.Name}' has only {passes.Length} passes.", nameof(pass));
        }
        device.Blit(destination, new Surface(passes[pass], material.Values, source));
    }

    /// <summary>Reads pixels back from a render texture; the result is opaque.</summary>
    /// <param name="area">Clamped to the texture; null reads the whole texture.</param>
    public Texture2D ReadPixels(RenderTexture source, Rect? area = null)
    {
        var wanted = area ?? new Rect(0, 0, source.Width, source.Height);
        var (x, y) = (Math.Clamp((int)wanted.X, 0, source.Width), Math.Clamp((int)wanted.Y, 0, source.Height));
        var (right, top) = (Math.Clamp((int)wanted.Right, x, source.Width), Math.Clamp((int)wanted.Top, y, source.Height));
        var result = new Texture2D(right - x, top - y);
        device.ReadPixels(source, new PixelArea(x, y, result.Width, result.Height), result.Pixels);
        for (var i = 3; i < result.Pixels.Length; i += 4) result.Pixels[i] = 255;
        result.MarkChanged();
        return result;
    }

    /// <summary>Renders all cameras in depth order, each with its canvases.</summary>
    internal void DrawCameras()
    {
        Queue.StartFrame();
        Cameras.Draw();
        Queue.EndFrame();
    }

    /// <summary>Draws everything queued on <see cref="Overlay"/> into the frame; called after the immediate GUI.</summary>
    internal void FinishOverlay()
    {
        if (overlay.IsEmpty) return;
        try
        {
            device.Begin(Cameras.PixelView(ScreenTarget, camera: null));
            overlay.Flush(device);
        }
        catch (Exception e)
        {
            app.Log.Exception(e);
        }
    }

    /// <summary>Draws the finished frame into the window, scaled to fit.</summary>
    internal void Present()
    {
        Pool.Trim(app.Clock.Frame);
        device.Present(ScreenTarget);
    }

    internal Lightmap LightmapAt(int index)
    {
        if ((uint)index >= Lightmaps.Length) return default;
        return LightmapMode == LightmapMode.CombinedDirectional ? Lightmaps[index] : new Lightmap(Lightmaps[index].Color);
    }

    internal ShaderPass[] PassesOf(Shader shader)
    {
        if (shader.TakeProblem() is { } problem) app.Log.Error(problem);
        return shader.PassesFor(MaximumDetail);
    }

    static Texture2D CreateWhiteTexture()
    {
        var white = new Texture2D(1, 1) { Name = "white" };
        white.Pixels.AsSpan().Fill(255);
        white.MarkChanged();
        return white;
    }
}
