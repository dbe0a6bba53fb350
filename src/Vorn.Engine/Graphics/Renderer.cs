using System.Numerics;

namespace Vorn.Engine;

/// <summary>Draws the world through its cameras, the interface and full-screen pictures.</summary>
public sealed class Renderer
{
    readonly App app;
    readonly IGraphicsDevice device;
    readonly RenderTexturePool pool = new();
    readonly Batcher overlay;
    Material? copying;

    internal Renderer(App app, IGraphicsDevice device)
    {
        (this.app, this.device) = (app, device);
        Picture = new RenderTexture(app.Screen.Width, app.Screen.Height) { Name = "picture" };
        overlay = new Batcher(this);
        Meshes = new MeshQueue(this);
        Cameras = new CameraQueue(app, this, device);
    }

    /// <summary>What the window shows at the end of the frame. Cameras without a target of their own draw into it.</summary>
    public RenderTexture Picture { get; }

    public ShaderLibrary Shaders { get; } = new();

    public GlobalValues Globals { get; } = new();

    /// <summary>The camera that shows the world, by its tag.</summary>
    public Camera? MainCamera => Cameras.FindMain();

    /// <summary>The light that comes from everywhere.</summary>
    public Color Ambient { get; set; } = new(0.5f, 0.5f, 0.5f);

    /// <summary>Shaders are drawn in their richest variant that is not above it, 100 to 500.</summary>
    public int MaximumDetail { get; set; } = 500;

    /// <summary>What a graphic without a material is drawn with: plain, tinted and blended.</summary>
    public Material DefaultMaterial => field ??= new Material(Shaders.Find(ShaderLibrary.Interface)!);

    internal Log Log => app.Log;

    internal IGraphicsDevice Device => device;

    /// <summary>Those that are switched on, in that order.</summary>
    internal List<DirectionalLight> Lights { get; } = [];

    internal DirectionalLight? Light => Lights.Count > 0 ? Lights[^1] : null;

    internal MeshQueue Meshes { get; }

    internal CameraQueue Cameras { get; }

    internal Texture2D White => field ??= MakeWhite();

    /// <summary>For the immediate GUI: lies over all that cameras draw, in pixels from the lower left corner.</summary>
    internal IPainter Overlay => overlay;

    /// <summary>
    /// Shows a mesh in this frame only, or in the next one if the cameras have drawn already. The material's values count as
    /// they are now.
    /// </summary>
    /// <param name="camera">The only one that sees it; null for all.</param>
    public void Draw(
        Mesh mesh, in Matrix4x4 toWorld, Material material, Layers layer = Layers.Default, Camera? camera = null,
        int submesh = 0) =>
        Meshes.AddOnce(mesh, submesh, toWorld, material, layer, camera);

    /// <summary>A picture to draw into for a while; what it shows at first is left over from others.</summary>
    public RenderTexture Borrow(int width, int height, int depthBits = 0) => pool.Borrow(width, height, depthBits);

    public void Return(RenderTexture borrowed) => pool.Return(borrowed, app.Clock.Frame);

    /// <summary>Draws the whole source into the whole destination, as it is.</summary>
    public void Copy(Texture source, RenderTexture destination) =>
        Filter(source, destination, copying ??= new Material(Shaders.Find(ShaderLibrary.Copy)!));

    /// <summary>Draws the whole source into the whole destination through one pass of a material, as its main texture.</summary>
    public void Filter(Texture source, RenderTexture destination, Material material, int pass = 0)
    {
        var passes = PassesOf(material.Shader);
        if (pass >= passes.Length)
        {
            throw new ArgumentException($"'{material.Shader.Name}' has only {passes.Length} passes.", nameof(pass));
        }
        device.Cover(destination, new Surface(passes[pass], material.Values, source));
    }

    /// <summary>Takes pixels out of a picture that was drawn into, without its alpha.</summary>
    /// <param name="area">Null for all of it; what lies outside is left out.</param>
    public Texture2D Read(RenderTexture source, Rect? area = null)
    {
        var wanted = area ?? new Rect(0, 0, source.Width, source.Height);
        var (x, y) = (Math.Clamp((int)wanted.X, 0, source.Width), Math.Clamp((int)wanted.Y, 0, source.Height));
        var (right, top) = (Math.Clamp((int)wanted.Right, x, source.Width), Math.Clamp((int)wanted.Top, y, source.Height));
        var read = new Texture2D(right - x, top - y);
        device.Read(source, new PixelArea(x, y, read.Width, read.Height), read.Pixels);
        for (var i = 3; i < read.Pixels.Length; i += 4) read.Pixels[i] = 255;
        read.Changed();
        return read;
    }

    /// <summary>Step 8 of a frame: all cameras in their order, each with its canvases.</summary>
    internal void DrawCameras()
    {
        Cameras.Draw();
        Meshes.EndFrame();
    }

    /// <summary>Step 9 ends with this: the picture now has all that was drawn with <see cref="Overlay"/>.</summary>
    internal void FinishOverlay()
    {
        if (overlay.IsEmpty) return;
        try
        {
            device.Begin(Cameras.PixelView(Picture, camera: null));
            overlay.Flush(device);
        }
        catch (Exception e)
        {
            app.Log.Exception(e);
        }
    }

    /// <summary>Scales the picture into the window.</summary>
    internal void Present()
    {
        pool.Sweep(app.Clock.Frame);
        device.Present(Picture);
    }

    internal ShaderPass[] PassesOf(Shader shader)
    {
        if (shader.TakeProblem() is { } problem) app.Log.Error(problem);
        return shader.PassesFor(MaximumDetail);
    }

    static Texture2D MakeWhite()
    {
        var white = new Texture2D(1, 1) { Name = "white" };
        white.Pixels.AsSpan().Fill(255);
        white.Changed();
        return white;
    }
}
