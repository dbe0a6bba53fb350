using Silk.NET.OpenGL;
using GlFormat = Silk.NET.OpenGL.PixelFormat;

namespace Vorn.Engine.Platform.Gl;

/// <summary>
/// The device's copy of a picture. One that comes from a file gets its memory and its pixels, band by band, in a few
/// milliseconds a frame.
/// </summary>
sealed unsafe class GlTexture : GlCopy
{
    const int BandBytes = 1 << 18;

    readonly Texture2D source;
    readonly uint name;
    (int From, int To) waiting;
    (TextureFilter, TextureWrap) sampling;
    bool hasMemory, complete, hasSmallerCopies;

    public GlTexture(GlDevice device, Texture2D source) : base(device)
    {
        this.source = source;
        name = Gl.GenTexture();
        Device.State.EditTexture(name);
        if (source.Format == PixelFormat.Alpha)
        {
            Span<int> whiteWithAlpha = [(int)GLEnum.One, (int)GLEnum.One, (int)GLEnum.One, (int)GLEnum.Red];
            Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureSwizzleRgba, whiteWithAlpha);
        }
        SetSampling(Gl, sampling);
        waiting = (0, source.Height);
        source.TakeChanges();
    }

    /// <summary>Sets how the texture that is being edited is read.</summary>
    public static void SetSampling(GL gl, (TextureFilter Filter, TextureWrap Wrap) sampling)
    {
        var filter = (int)(sampling.Filter == TextureFilter.Nearest ? GLEnum.Nearest : GLEnum.Linear);
        var wrap = (int)(sampling.Wrap == TextureWrap.Clamp ? GLEnum.ClampToEdge : GLEnum.Repeat);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, filter);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, filter);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
    }

    /// <summary>Its name with all that has changed; 0 while its pixels are still on their way.</summary>
    public uint Update()
    {
        if (source.ChangedRows.To > 0)
        {
            var (from, to) = source.ChangedRows;
            waiting = waiting.To == 0 ? (from, to) : (Math.Min(waiting.From, from), Math.Max(waiting.To, to));
            source.TakeChanges();
        }
        if (waiting.To > 0 && source.Ready) Upload();
        if ((source.Filter, source.Wrap) != sampling)
        {
            sampling = (source.Filter, source.Wrap);
            Device.State.EditTexture(name);
            SetSampling(Gl, sampling);
            hasSmallerCopies = false;
        }
        if (complete && !hasSmallerCopies && source.Filter == TextureFilter.Trilinear) MakeSmallerCopies();
        return complete ? name : 0;
    }

    protected override void Free()
    {
        Device.State.ForgetTexture(name);
        Gl.DeleteTexture(name);
    }

    static GlFormat FormatOf(Texture2D source) => source.Format == PixelFormat.Alpha ? GlFormat.Red : GlFormat.Rgba;

    void Upload()
    {
        var inBands = source.MayArriveLate && !complete;
        if (inBands && !Device.Uploads.HasTime) return;
        Device.State.EditTexture(name);
        if (!hasMemory) Reserve();
        var rowBytes = source.Pixels.Length / source.Height;
        var bandRows = inBands ? Math.Max(1, BandBytes / rowBytes) : source.Height;
        while (waiting.From < waiting.To && (!inBands || Device.Uploads.HasTime))
        {
            var rows = Math.Min(bandRows, waiting.To - waiting.From);
            fixed (byte* first = &source.Pixels[waiting.From * rowBytes])
            {
                Gl.TexSubImage2D(
                    TextureTarget.Texture2D, 0, 0, waiting.From, (uint)source.Width, (uint)rows, FormatOf(source),
                    PixelType.UnsignedByte, first);
            }
            waiting.From += rows;
        }
        if (waiting.From < waiting.To) return;
        (waiting, complete, hasSmallerCopies) = (default, true, false);
    }

    void Reserve()
    {
        hasMemory = true;
        var format = source.Format == PixelFormat.Alpha ? InternalFormat.R8 : InternalFormat.Rgba8;
        Gl.TexImage2D(
            TextureTarget.Texture2D, 0, format, (uint)source.Width, (uint)source.Height, 0, FormatOf(source),
            PixelType.UnsignedByte, null);
    }

    void MakeSmallerCopies()
    {
        hasSmallerCopies = true;
        Device.State.EditTexture(name);
        Gl.GenerateMipmap(TextureTarget.Texture2D);
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)GLEnum.LinearMipmapLinear);
        if (Device.Anisotropy > 1)
        {
            Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMaxAnisotropy, Device.Anisotropy);
        }
    }
}

/// <summary>The texture that a picture's cameras draw into, with its depth and stencil.</summary>
sealed unsafe class GlTarget : GlCopy
{
    readonly RenderTexture source;
    readonly uint texture, depth;
    (TextureFilter, TextureWrap) sampling;

    public GlTarget(GlDevice device, RenderTexture source) : base(device)
    {
        this.source = source;
        var (width, height) = ((uint)source.Width, (uint)source.Height);
        texture = Gl.GenTexture();
        Device.State.EditTexture(texture);
        // No exact format, so that the driver takes that of the screen: drawing there is faster, and so is showing it.
        Gl.TexImage2D(
            TextureTarget.Texture2D, 0, InternalFormat.Rgba, width, height, 0, GlFormat.Bgra, PixelType.UnsignedByte, null);
        GlTexture.SetSampling(Gl, sampling);
        Frame = Gl.GenFramebuffer();
        Device.State.BindTarget(Frame);
        Gl.FramebufferTexture2D(
            FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, texture, 0);
        if (source.DepthBits == 0) return;
        depth = Gl.GenRenderbuffer();
        Gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, depth);
        Gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.Depth24Stencil8, width, height);
        Gl.FramebufferRenderbuffer(
            FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment, RenderbufferTarget.Renderbuffer, depth);
    }

    /// <summary>What OpenGL draws into.</summary>
    public uint Frame { get; }

    public uint Update()
    {
        if ((source.Filter, source.Wrap) == sampling) return texture;
        sampling = (source.Filter, source.Wrap);
        Device.State.EditTexture(texture);
        GlTexture.SetSampling(Gl, sampling);
        return texture;
    }

    protected override void Free()
    {
        Device.State.ForgetTexture(texture);
        Device.State.ForgetTarget(Frame);
        Gl.DeleteFramebuffer(Frame);
        Gl.DeleteTexture(texture);
        if (depth != 0) Gl.DeleteRenderbuffer(depth);
    }
}
