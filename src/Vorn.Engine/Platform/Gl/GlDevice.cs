using System.Numerics;
using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>Draws with OpenGL 3.3.</summary>
sealed unsafe class GlDevice : IGraphicsDevice
{
    // How an image pass draws, whatever its shader is made for otherwise.
    static readonly PassState Covering = new() { Cull = Cull.Off, DepthTest = Comparison.Always, DepthWrite = false };

    readonly IGlSurface window;
    readonly uint viewBuffer;
    readonly Dictionary<Vector4, Texture2D> plainTextures = [];
    readonly Mesh wholeTarget = new()
    {
        Vertices = [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)],
        Uv = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)],
        Submeshes = { new[] { 0, 1, 2, 2, 3, 0 } },
    };

    GlFlats? flats;
    GlobalValues globals = new();
    Material? copying;

    // It is only opened, and its target cleared, when something is drawn: many are cleared again before that, and the picture
    // of a bare window needs no texture at all.
    View view;
    bool isOpen = true;

    /// <exception cref="StartFailure">The driver is missing or too old.</exception>
    public GlDevice(IGlSurface window, TimeProvider? time = null)
    {
        this.window = window;
        if (window.Find("glGetString") == 0) throw new StartFailure("Vorn can't start: this machine has no OpenGL driver.");
        Gl = GL.GetApi(window.Find);
        var version = (Gl.GetInteger(GetPName.MajorVersion) * 10) + Gl.GetInteger(GetPName.MinorVersion);
        if (version < 33)
        {
            throw new StartFailure(
                $"Vorn can't start: it needs OpenGL 3.3, and the graphics driver has {Gl.GetStringS(StringName.Version)}. " +
                "A newer driver may help.");
        }
        State = new GlState(Gl);
        Uploads = new UploadTime(time ?? TimeProvider.System);
        viewBuffer = Gl.GenBuffer();
        Gl.BindBufferBase(BufferTargetARB.UniformBuffer, 0, viewBuffer);
        Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        Gl.FrontFace(FrontFaceDirection.CW);
        Gl.VertexAttrib4((uint)Attribute.Color, 1f, 1f, 1f, 1f);
    }

    public GL Gl { get; }

    public GlState State { get; }

    /// <summary>How often a texture that lies aslant, as the ground does, is read for one pixel. More is hardly seen.</summary>
    public float Anisotropy => field > 0 ? field : field = ChooseAnisotropy();

    public UploadTime Uploads { get; }

    public DroppedCopies Dropped { get; } = new();

    /// <summary>Its context is gone, and with it all that it held.</summary>
    public bool Closed { get; private set; }

    /// <summary>Counts since the start.</summary>
    public int DrawCalls { get; private set; }

    /// <summary>Has the runtime make the large class behind which all functions of the driver stand.</summary>
    public static void Rehearse() => GL.GetApi(static _ => 0);

    public void Dispose() => Closed = true;

    public void Begin(in View next)
    {
        var isCoveredByNext = next.Target == view.Target && next is { Color: not null, ClearDepth: true } && IsWhole(next);
        if (!isCoveredByNext) OpenView();
        (view, isOpen, globals) = (next, false, next.Globals);
    }

    public void Draw(in MeshDraw draw)
    {
        OpenView();
        var state = draw.Surface.Pass.StateFor(draw.Surface.Values);
        var program = Use(draw.Surface, state, isMirrored: draw.ToWorld.GetDeterminant() < 0);
        program.SetPlace(draw.ToWorld, draw.Lit);
        CopyOf(draw.Mesh).Draw(draw.Submesh);
        DrawCalls++;
    }

    public void Draw(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, ReadOnlySpan<FlatDraw> draws)
    {
        OpenView();
        flats ??= new GlFlats(Gl, State);
        var (vertex, number) = flats.Add(vertices, triangles);
        foreach (ref readonly var draw in draws)
        {
            var program = Use(draw.Surface, draw.Surface.Pass.StateFor(draw.Surface.Values));
            program.SetPlace(Matrix4x4.Identity, isLit: false);
            flats.Bind(State);
            var start = (void*)((number + draw.Start) * sizeof(int));
            Gl.DrawElementsBaseVertex(PrimitiveType.Triangles, (uint)draw.Length, DrawElementsType.UnsignedInt, start, vertex);
            DrawCalls++;
        }
    }

    public void Cover(RenderTexture destination, in Surface surface)
    {
        OpenView();
        Cover(CopyOf(destination).Frame, new PixelArea(0, 0, destination.Width, destination.Height), surface);
    }

    public void Read(RenderTexture source, in PixelArea area, Span<byte> pixels)
    {
        OpenView();
        State.BindTarget(CopyOf(source).Frame);
        Gl.ReadPixels(area.X, area.Y, (uint)area.Width, (uint)area.Height, GLEnum.Rgba, GLEnum.UnsignedByte, pixels);
    }

    public void Present(RenderTexture picture)
    {
        var (width, height) = window.VisibleSize;
        var fit = new PictureFit(picture.Width, picture.Height, width, height);
        var emptyColor = !isOpen && view.Target == picture && IsWhole(view) ? view.Color : null;
        if (emptyColor != null || fit.Width < width || fit.Height < height)
        {
            State.BindTarget(0);
            Clear(emptyColor ?? Color.Black, depth: false);
        }
        // The driver takes as long as some frames to build its first program; an empty picture is shown without one.
        if (emptyColor == null)
        {
            OpenView();
            copying ??= new Material(ShaderLibrary.ReadBuiltIn(ShaderLibrary.Copy)!);
            var surface = new Surface(copying.Shader.PassesFor(0)[0], copying.Values, picture);
            Cover(0, new PixelArea(fit.X, fit.Y, fit.Width, fit.Height), surface);
        }
        Dropped.Free();
        Uploads.StartFrame();
    }

    float ChooseAnisotropy()
    {
        // Mesa's software driver blurs even what lies straight once it is asked for more than 1.
        var isSoftware = Gl.GetStringS(StringName.Renderer).StartsWith("llvmpipe", StringComparison.Ordinal);
        return !isSoftware && Gl.IsExtensionPresent("GL_EXT_texture_filter_anisotropic") ? 4 : 1;
    }

    static bool IsWhole(in View view) => view.Area.Width == view.Target.Width && view.Area.Height == view.Target.Height;

    void OpenView()
    {
        if (isOpen) return;
        isOpen = true;
        if (!view.Target.Exists()) return;
        Begin(CopyOf(view.Target).Frame, view.Area, view.Values);
        if (view.Color != null || view.ClearDepth) Clear(view);
    }

    void Begin(uint frame, in PixelArea area, ViewValues values)
    {
        State.BindTarget(frame);
        Gl.Viewport(area.X, area.Y, (uint)area.Width, (uint)area.Height);
        Gl.BindBuffer(BufferTargetARB.UniformBuffer, viewBuffer);
        Gl.BufferData(BufferTargetARB.UniformBuffer, (nuint)sizeof(ViewValues), &values, BufferUsageARB.StreamDraw);
    }

    void Cover(uint frame, in PixelArea area, in Surface surface)
    {
        Begin(frame, area, new ViewValues
        {
            WorldToClip = Matrix4x4.Identity,
            TargetSize = new Vector4(area.Width, area.Height, 1f / area.Width, 1f / area.Height),
        });
        Use(surface, Covering with { Blend = surface.Pass.State.Blend }).SetPlace(Matrix4x4.Identity, isLit: false);
        CopyOf(wholeTarget).Draw(0);
        DrawCalls++;
    }

    void Clear(in View view)
    {
        var isPart = !IsWhole(view);
        if (isPart)
        {
            Gl.Enable(EnableCap.ScissorTest);
            Gl.Scissor(view.Area.X, view.Area.Y, (uint)view.Area.Width, (uint)view.Area.Height);
        }
        Clear(view.Color, view.ClearDepth);
        if (isPart) Gl.Disable(EnableCap.ScissorTest);
    }

    void Clear(Color? color, bool depth)
    {
        State.Set(new PassState());
        if (color is var (red, green, blue, alpha)) Gl.ClearColor(red, green, blue, alpha);
        Gl.Clear((color != null ? ClearBufferMask.ColorBufferBit : 0)
            | (depth ? ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit : 0));
    }

    GlProgram Use(in Surface surface, in PassState state, bool isMirrored = false)
    {
        var (pass, values) = (surface.Pass, surface.Values);
        var copy = (GlShader)(pass.Shader.DeviceCopy ??= new GlShader(this));
        var program = copy.ProgramOf(pass, values.Keywords);
        State.UseProgram(program.Name);
        program.SetValues(values, globals);
        State.Set(state, isMirrored);
        foreach (ref readonly var property in pass.Shader.Layout.AsSpan())
        {
            if (property.Texture < 0) continue;
            var texture = property.Texture == pass.Shader.MainTexture ? surface.MainTexture : null;
            State.BindTexture(property.Texture, NameOf(texture ?? values.Textures[property.Texture], property.Property.Value));
        }
        var unit = pass.Shader.TextureCount;
        foreach (var (name, kind) in pass.Shader.Globals)
        {
            if (kind == GlobalKind.Texture) State.BindTexture(unit++, NameOf(globals.GetTexture(name), Vector4.Zero));
        }
        return program;
    }

    GlMesh CopyOf(Mesh mesh) => (GlMesh)(mesh.DeviceCopy ??= new GlMesh(this, mesh));

    GlTarget CopyOf(RenderTexture target) => (GlTarget)(target.DeviceCopy ??= new GlTarget(this, target));

    /// <param name="missing">The colour that stands in while there is no texture.</param>
    uint NameOf(Texture? texture, Vector4 missing)
    {
        if (!texture.Exists()) return NameOf(Plain(missing), missing);
        if (texture is RenderTexture target) return CopyOf(target).Update();
        var name = ((GlTexture)(texture.DeviceCopy ??= new GlTexture(this, (Texture2D)texture))).Update();
        return name != 0 ? name : NameOf(Plain(Vector4.Zero), missing);
    }

    Texture2D Plain(Vector4 color)
    {
        if (plainTextures.TryGetValue(color, out var texture)) return texture;
        texture = new Texture2D(1, 1);
        for (var i = 0; i < 4; i++) texture.Pixels[i] = (byte)(color[i] * 255);
        plainTextures.Add(color, texture);
        return texture;
    }
}

/// <summary>Limits how long pictures from files are handed to the driver in one frame.</summary>
sealed class UploadTime(TimeProvider time)
{
    static readonly TimeSpan Longest = TimeSpan.FromMilliseconds(2);

    long start;

    /// <summary>Counts from the first time that it is asked in a frame.</summary>
    public bool HasTime
    {
        get
        {
            if (start == 0) start = time.GetTimestamp();
            return time.GetElapsedTime(start) < Longest;
        }
    }

    public void StartFrame() => start = 0;
}
