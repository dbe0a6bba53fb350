/*
 * Carries out the engine's draws, blits and copies with OpenGL and shows the finished frame. Begin
 * only records a view; the first draw after it binds the target and uploads the view's constants
 * through BindView. Clears of whole targets wait in pendingClears until the target is bound,
 * sampled or presented, and are dropped if a copy replaces their result. Objects for meshes,
 * textures, shaders and targets are created on first use and kept in the asset's GpuResource.
 * Present ends the frame: it settles the remaining clears, fills the window, frees deleted objects
 * and renews the UploadBudget.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>The OpenGL 3.3 graphics device.</summary>
sealed unsafe class GlDevice : IGraphicsDevice
{
    // Blits use this state instead of the shader's own; only the blend mode is kept.
    static readonly PassState BlitState = new() { Cull = Cull.Off, DepthTest = Comparison.Always, DepthWrite = false };

    /// <summary>
    /// Looked for anywhere in the driver's renderer string, with matching case. One hit switches
    /// the device to its cheaper settings.
    /// </summary>
    static readonly string[] SoftwareRenderers = ["llvmpipe", "softpipe", "SwiftShader", "Software Renderer", "Basic Render"];

    readonly IGlSurface window;
    readonly uint viewBuffer;
    /// <summary>
    /// Null unless rendering is in software, hence the conditional calls.
    /// </summary>
    readonly GlPainters? painters;
    readonly GlPendingClears pendingClears = new();
    /// <summary>
    /// One texture of a single pixel for each fallback colour that has been needed.
    /// </summary>
    readonly Dictionary<Vector4, Texture2D> solidTextures = [];
    /// <summary>
    /// The corners are clip coordinates, since Cover draws with identity matrices. The triangles
    /// run clockwise, which the constructor makes the front side.
    /// </summary>
    readonly Mesh fullScreenQuad = new()
    {
        Vertices = [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)],
        Uv = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)],
        Submeshes = { new[] { 0, 1, 2, 2, 3, 0 } },
    };

    GlSpriteStream? spriteStream;
    GlBoneStream? boneStream;
    ShaderGlobals globals = new();

    // A view is bound on its first draw.
    View view;
    /// <summary>
    /// True at first, as there is no view to bind before Begin. Whatever binds another framebuffer,
    /// viewport or set of constants between draws must reset it, or the next draw would go to the
    /// wrong place.
    /// </summary>
    bool isViewBound = true;

    /// <exception cref="StartFailure">The driver is absent or too old.</exception>
    public GlDevice(IGlSurface window, TimeProvider? time = null)
    {
        this.window = window;
        // Looks up a function that every driver has, before anything calls into OpenGL.
        if (window.GetProcAddress("glGetString") == 0)
        {
            throw new StartFailure("Vorn can't start: this machine has no OpenGL driver.");
        }
        Gl = GL.GetApi(window.GetProcAddress);
        // Version 3.3 becomes 33 and 4.6 becomes 46, so one comparison covers both parts.
        var version = (Gl.GetInteger(GetPName.MajorVersion) * 10) + Gl.GetInteger(GetPName.MinorVersion);
        if (version < 33)
        {
            throw new StartFailure(
                $"Vorn can't start: it needs OpenGL 3.3, and the graphics driver has {Gl.GetStringS(StringName.Version)}. " +
                "A newer driver may help.");
        }
        var renderer = Gl.GetStringS(StringName.Renderer);
        IsSoftware = SoftwareRenderers.Any(renderer.Contains);
        State = new GlState(Gl);
        time ??= TimeProvider.System;
        UploadBudget = new UploadBudget(time);
        if (IsSoftware) painters = new GlPainters(Gl, time);
        viewBuffer = Gl.GenBuffer();
        // Binding point 0 belongs to the view constants and GlBoneStream uses 1. The binding
        // lasts, so later only the buffer's contents are replaced.
        Gl.BindBufferBase(BufferTargetARB.UniformBuffer, 0, viewBuffer);
        // By default, OpenGL expects each row of an upload to start at a multiple of 4 bytes. Rows
        // here are packed: five pixels of 3 bytes take 15 bytes, not 16.
        Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        Gl.FrontFace(FrontFaceDirection.CW);
    }

    public GL Gl { get; }

    public GlState State { get; }

    /// <summary>The anisotropic filtering level for mipmapped textures. Higher levels make little visible difference.</summary>
    public float Anisotropy => field > 0 ? field : field = ChooseAnisotropy();

    /// <summary>
    /// Blending two mipmaps takes twice the texture reads, which are the main cost under software rendering. Reading only the
    /// nearest took 9% off the CPU time of a frame, and no seam shows between them.
    /// </summary>
    public GLEnum MipmapFilter => IsSoftware ? GLEnum.LinearMipmapNearest : GLEnum.LinearMipmapLinear;

    public bool IsSoftware { get; }

    public AntiAliasing AntiAliasing => IsSoftware ? AntiAliasing.Fxaa : AntiAliasing.Msaa;

    public UploadBudget UploadBudget { get; }

    /// <summary>Fills the window beside a frame of another shape.</summary>
    public Color BarColor { get; init; } = Color.Black;

    /// <summary>
    /// Read by Present, which then gives the next frame more time for uploads.
    /// </summary>
    public bool IsCovered { get; set; }

    /// <summary>
    /// Covers the draws since the last Present, which resets it.
    /// </summary>
    public bool IsIncomplete { get; private set; }

    public GlDeletionQueue DeletionQueue { get; } = new();

    /// <summary>True once disposed; the context and all its objects are gone.</summary>
    public bool Closed { get; private set; }

    /// <summary>The total since start-up.</summary>
    public int DrawCalls { get; private set; }

    /// <summary>Makes the runtime load the large OpenGL binding class ahead of its first use.</summary>
    public static void WarmUp() => GL.GetApi(static _ => 0);

    /// <summary>
    /// Deletes nothing itself. A GlCopy that is disposed later sees the flag and makes no calls to
    /// the lost context.
    /// </summary>
    public void Dispose() => Closed = true;

    public void Begin(in View next)
    {
        view = next;
        isViewBound = false;
        globals = next.Globals;
        var clear = new ClearRequest(next.ClearColor, next.ClearDepth);
        if (clear == default || !next.Target.Exists()) return;
        // A clear of the whole target can wait, and may prove unnecessary. One of a part must
        // happen now, after BindView has carried out any older clear of the whole target.
        if (next.Area.Width == next.Target.Width && next.Area.Height == next.Target.Height) pendingClears.Add(next.Target, clear);
        else
        {
            BindView();
            ClearArea(view.Area, clear);
        }
    }

    public void Draw(in MeshDraw draw)
    {
        BindView();
        var state = draw.Surface.Pass.StateFor(draw.Surface.Values);
        var mesh = ResourceOf(draw.Mesh);
        // A mirroring transform, such as a scale of (-1, 1, 1), has a negative determinant and
        // reverses the winding of the triangles, so the render state has to know of it.
        var isMirrored = draw.ToWorld.GetDeterminant() < 0;
        var program = BindSurface(draw.Surface, state, isMirrored, draw.Bones == null ? 0 : mesh.Influences);
        program.SetModelUniforms(draw.ToWorld, draw.Lighting.Lit);
        if (program.UsesLightmap) BindLightmap(program, draw.Lighting);
        if (draw.Bones != null) (boneStream ??= new GlBoneStream(Gl, IsSoftware)).Bind(draw.Bones);
        mesh.Draw(draw.Submesh, draw.IsDistant);
        DrawCalls++;
        painters?.Feed();
    }

    public void Draw(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, ReadOnlySpan<BatchDraw> draws)
    {
        BindView();
        spriteStream ??= new GlSpriteStream(Gl, State, IsSoftware);
        // The batch is uploaded once and each draw picks its range of indices. These count from
        // the batch's own first vertex; the base vertex in the draw call shifts them to its place
        // in the stream.
        var (vertex, firstIndex) = spriteStream.Add(vertices, triangles);
        foreach (ref readonly var draw in draws)
        {
            var program = BindSurface(draw.Surface, draw.Surface.Pass.StateFor(draw.Surface.Values));
            program.SetModelUniforms(Matrix4x4.Identity, isLit: false);
            spriteStream.Bind(State);
            // An offset in bytes: with a first index of 600 and a start of 12, it is 2448.
            var start = (void*)((firstIndex + draw.Start) * sizeof(int));
            Gl.DrawElementsBaseVertex(PrimitiveType.Triangles, (uint)draw.Length, DrawElementsType.UnsignedInt, start, vertex);
            DrawCalls++;
            painters?.Feed();
        }
    }

    public void Blit(RenderTexture destination, in Surface surface)
    {
        // The blit covers the whole destination, so its pending colour matters only if the surface
        // blends with what is beneath. Otherwise the clear is dropped.
        var color = pendingClears.TakeColor(destination);
        State.BindFramebuffer(ResourceOf(destination).Framebuffer);
        if (surface.Pass.State.Blend != Blend.Off) Clear(new ClearRequest(color, Depth: false));
        Cover(ResourceOf(destination).Framebuffer, new PixelArea(0, 0, destination.Width, destination.Height), surface);
        painters?.Flush();
    }

    public void Resolve(RenderTexture source, RenderTexture destination)
    {
        // The copy replaces the colours, and a clear left pending would later wipe it. The
        // source's own clear is carried out when CopyPixels binds it.
        pendingClears.TakeColor(destination);
        CopyPixels(source, ResourceOf(destination).Framebuffer, new PixelArea(0, 0, source.Width, source.Height));
    }

    /// <summary>
    /// Needs room for 4 bytes per pixel, so 400 for an area of 10 x 10. The bottom row comes first.
    /// </summary>
    public void ReadPixels(RenderTexture source, in PixelArea area, Span<byte> pixels)
    {
        BindTarget(source);
        isViewBound = false;
        Gl.ReadPixels(area.X, area.Y, (uint)area.Width, (uint)area.Height, GLEnum.Rgba, GLEnum.UnsignedByte, pixels);
    }

    public void Present(RenderTexture screen)
    {
        var (width, height) = window.VisibleSize;
        var fit = new Letterbox(screen.Width, screen.Height, width, height);
        // Not null if the screen's colour clear is still pending, which means that nothing has
        // been drawn to it since.
        var emptyColor = pendingClears.Take(screen).Color;
        // Each turn takes one target off the list, so the loop ends. Clears for destroyed targets
        // are discarded.
        while (pendingClears.Next is { } target)
        {
            if (target.Exists()) BindTarget(target);
            else pendingClears.Take(target);
        }
        var area = new PixelArea(fit.X, fit.Y, fit.Width, fit.Height);
        State.BindFramebuffer(0);
        // Clears the whole window; what the frame doesn't cover afterwards forms the bars.
        if (fit.Width < width || fit.Height < height) Clear(new ClearRequest(BarColor, Depth: false));
        // An empty frame is only cleared. Under llvmpipe, copying with a shader took a tenth of the valley's frame.
        if (emptyColor != null) ClearArea(area, new ClearRequest(emptyColor, Depth: false));
        else CopyPixels(screen, 0, area);
        // Some platforms swap only while the window's framebuffer is bound.
        State.BindFramebuffer(0);
        DeletionQueue.Free();
        UploadBudget.StartFrame(IsCovered);
        IsIncomplete = false;
    }

    /// <summary>Called when a draw is left out, or lacks a texture, until that has been uploaded.</summary>
    public void MarkIncomplete() => IsIncomplete = true;

    /// <summary>
    /// The result is at least 1, so the Anisotropy property can use 0 to mean that it hasn't been
    /// chosen yet.
    /// </summary>
    float ChooseAnisotropy()
    {
        // With anisotropy above 1, Mesa's software driver blurs even textures that face the camera.
        return !IsSoftware && Gl.IsExtensionPresent("GL_EXT_texture_filter_anisotropic") ? 4 : 1;
    }

    void BindView()
    {
        if (isViewBound || !view.Target.Exists()) return;
        isViewBound = true;
        // The pending clear has to precede the view's first draw, and it covers the whole target
        // even if the view's area is smaller.
        BindTarget(view.Target);
        painters?.BeginTarget();
        Begin(ResourceOf(view.Target).Framebuffer, view.Area, view.Values);
    }

    /// <summary>Binds a render texture's framebuffer and carries out its pending clear.</summary>
    void BindTarget(RenderTexture target)
    {
        State.BindFramebuffer(ResourceOf(target).Framebuffer);
        Clear(pendingClears.Take(target));
    }

    void Begin(uint frame, in PixelArea area, ViewConstants values)
    {
        State.BindFramebuffer(frame);
        Gl.Viewport(area.X, area.Y, (uint)area.Width, (uint)area.Height);
        Gl.BindBuffer(BufferTargetARB.UniformBuffer, viewBuffer);
        // Gives the buffer new storage, so draws already issued keep the constants they were
        // given.
        Gl.BufferData(BufferTargetARB.UniformBuffer, (nuint)sizeof(ViewConstants), &values, BufferUsageARB.StreamDraw);
    }

    void Cover(uint frame, in PixelArea area, in Surface surface)
    {
        isViewBound = false;
        // For an area of 200 x 100, TargetSize is (200, 100, 0.005, 0.01).
        Begin(frame, area, new ViewConstants
        {
            WorldToClip = Matrix4x4.Identity,
            TargetSize = new Vector4(area.Width, area.Height, 1f / area.Width, 1f / area.Height),
        });
        BindSurface(surface, BlitState with { Blend = surface.Pass.State.Blend })
            .SetModelUniforms(Matrix4x4.Identity, isLit: false);
        ResourceOf(fullScreenQuad).Draw(0, isDistant: false);
        DrawCalls++;
    }

    /// <summary>Stretches a whole render texture over an area of a framebuffer.</summary>
    void CopyPixels(RenderTexture source, uint framebuffer, PixelArea area)
    {
        BindTarget(source);
        isViewBound = false;
        var filter = (area.Width, area.Height) == (source.Width, source.Height) ? GLEnum.Nearest : GLEnum.Linear;
        // Bypasses State, because only the draw side changes while the source stays bound for
        // reading. The last line restores what State has on record.
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, framebuffer);
        Gl.BlitFramebuffer(
            0, 0, source.Width, source.Height, area.X, area.Y, area.X + area.Width, area.Y + area.Height,
            ClearBufferMask.ColorBufferBit, filter);
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, State.Framebuffer);
    }

    /// <summary>Clears a part of the bound framebuffer.</summary>
    void ClearArea(in PixelArea area, ClearRequest clear)
    {
        // Clears ignore the viewport but obey the scissor rectangle. The test must be off again
        // afterwards, as it would also cut draws and blits.
        Gl.Enable(EnableCap.ScissorTest);
        Gl.Scissor(area.X, area.Y, (uint)area.Width, (uint)area.Height);
        Clear(clear);
        Gl.Disable(EnableCap.ScissorTest);
    }

    void Clear(ClearRequest clear)
    {
        if (clear == default) return;
        // Clears obey the write masks, so a pass that had switched off depth writes would
        // otherwise prevent the clearing of depth.
        State.Set(new PassState());
        if (clear.Color is var (red, green, blue, alpha)) Gl.ClearColor(red, green, blue, alpha);
        Gl.Clear((clear.Color != null ? ClearBufferMask.ColorBufferBit : 0)
            | (clear.Depth ? ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit : 0));
    }

    /// <summary>Returns the GL texture for sampling. The bound framebuffer is kept, but not the render state.</summary>
    uint ReadableHandle(RenderTexture source)
    {
        // Remembers the framebuffer first, because this runs in the middle of setting up a draw
        // whose target is already bound.
        var (bound, resource) = (State.Framebuffer, ResourceOf(source));
        if (pendingClears.TakeColor(source) is { } color)
        {
            State.BindFramebuffer(resource.Framebuffer);
            Clear(new ClearRequest(color, Depth: false));
        }
        State.BindFramebuffer(bound);
        return resource.Update();
    }

    GlProgram BindSurface(in Surface surface, in PassState state, bool isMirrored = false, int influences = 0)
    {
        var (pass, values) = (surface.Pass, surface.Values);
        var glShader = (GlShader)(pass.Shader.GpuResource ??= new GlShader(this));
        var keywords = values.Keywords | globals.KeywordsOf(pass.Shader);
        var program = glShader.ProgramOf(pass, new ProgramOptions(keywords, influences, IsSoftware));
        // The program must be current before its uniforms are set.
        State.UseProgram(program.Name);
        program.SetValues(values, globals);
        foreach (ref readonly var property in pass.Shader.Layout.AsSpan())
        {
            if (property.Texture < 0) continue;
            // The surface's own main texture takes precedence over the one in the values, but only
            // in the shader's main slot.
            var texture = property.Texture == pass.Shader.MainTexture ? surface.MainTexture : null;
            var handle = TextureHandle(texture ?? values.Textures[property.Texture], property.Property.Value);
            State.BindTexture(property.Texture, handle);
        }
        // Global textures take the units after the shader's own: with three of those, they start
        // at unit 3.
        var unit = pass.Shader.TextureCount;
        foreach (var (name, kind) in pass.Shader.Globals)
        {
            if (kind == GlobalKind.Texture) State.BindTexture(unit++, TextureHandle(globals.GetTexture(name), Vector4.Zero));
        }
        // Comes after the textures, since TextureHandle may carry out a clear, which changes the
        // render state.
        State.Set(state, isMirrored);
        return program;
    }

    void BindLightmap(GlProgram program, in Lighting lighting)
    {
        program.SetLightmapScaleOffset(lighting.LightmapScaleOffset);
        State.BindTexture(GlProgram.LightmapUnit, TextureHandle(lighting.Lightmap.Color, Vector4.One));
        State.BindTexture(GlProgram.LightmapDirectionUnit, TextureHandle(lighting.Lightmap.Direction, new Vector4(0.5f)));
    }

    GlMesh ResourceOf(Mesh mesh) => (GlMesh)(mesh.GpuResource ??= new GlMesh(this, mesh));

    GlRenderTarget ResourceOf(RenderTexture target) => (GlRenderTarget)(target.GpuResource ??= new GlRenderTarget(this, target));

    /// <param name="fallbackColor">The colour to use if there is no texture.</param>
    uint TextureHandle(Texture? texture, Vector4 fallbackColor)
    {
        if (!texture.Exists()) return TextureHandle(SolidTexture(fallbackColor), fallbackColor);
        if (texture is RenderTexture target) return ReadableHandle(target);
        var name = ((GlTexture)(texture.GpuResource ??= new GlTexture(this, (Texture2D)texture))).Update();
        // A name of 0 means that the texture can't be sampled yet. Transparent black then takes
        // its place, while the fallback colour is for a missing texture.
        return name != 0 ? name : TextureHandle(SolidTexture(Vector4.Zero), fallbackColor);
    }

    Texture2D SolidTexture(Vector4 color)
    {
        if (solidTextures.TryGetValue(color, out var texture)) return texture;
        texture = new Texture2D(1, 1);
        // Components run from 0 to 1 and are rounded down, so 0.5 becomes 127.
        for (var i = 0; i < 4; i++) texture.Pixels[i] = (byte)(color[i] * 255);
        solidTextures.Add(color, texture);
        return texture;
    }
}

/// <summary>Limits the time per frame spent uploading loaded textures and meshes.</summary>
sealed class UploadBudget(TimeProvider time)
{
    static readonly TimeSpan MaxPerFrame = TimeSpan.FromMilliseconds(2), MaxPerCoveredFrame = TimeSpan.FromMilliseconds(20);

    // The first frame has no limit: without its images, the start-up screen would be texts on black.
    TimeSpan spent, limit = TimeSpan.MaxValue;
    long start;

    /// <summary>
    /// Can hold back only the next upload, not cut one short: after 1.9 ms, an upload of 3 ms still
    /// runs, and then there is no time until StartFrame.
    /// </summary>
    public bool HasTime => spent < limit;

    public void StartFrame(bool isCovered)
    {
        spent = TimeSpan.Zero;
        limit = isCovered ? MaxPerCoveredFrame : MaxPerFrame;
    }

    /// <summary>Only the time until <see cref="EndUpload"/> counts: the draws between uploads take far longer.</summary>
    public void BeginUpload() => start = time.GetTimestamp();

    /// <summary>
    /// Adds to the earlier uploads of the frame. Pairs must not be nested, as there is only one
    /// start time.
    /// </summary>
    public void EndUpload() => spent += time.GetElapsedTime(start);
}
