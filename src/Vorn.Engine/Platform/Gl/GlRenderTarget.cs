/*
 * Creates the framebuffer behind a render texture and keeps its sampling up to date. The
 * constructor binds the framebuffer and then attaches either a texture or, with several samples, a
 * multisampled renderbuffer, which cannot be sampled. Update returns the texture for use in a draw
 * after applying a changed filter or wrap mode.
 */
using Silk.NET.OpenGL;
using GlFormat = Silk.NET.OpenGL.PixelFormat;

namespace Vorn.Engine.Platform.Gl;

/// <summary>A render texture on the GPU: a framebuffer with a colour buffer and an optional depth-stencil buffer.</summary>
sealed unsafe class GlRenderTarget : GlResource
{
    readonly RenderTexture source;
    /// <summary>
    /// Either texture or color is 0, depending on the number of samples, and depth is 0 without a
    /// depth buffer.
    /// </summary>
    readonly uint texture, color, depth;
    (TextureFilter, TextureWrap) sampling;

    public GlRenderTarget(GlDevice device, RenderTexture source) : base(device)
    {
        this.source = source;
        Framebuffer = Gl.GenFramebuffer();
        // The attach methods work on the bound framebuffer, so this comes first.
        Device.State.BindFramebuffer(Framebuffer);
        if (source.Samples > 1) color = AttachRenderbuffer(InternalFormat.Rgba8, FramebufferAttachment.ColorAttachment0);
        else texture = AttachTexture();
        // Any other number of bits gets the same 24-bit depth with 8-bit stencil.
        if (source.DepthBits == 0) return;
        depth = AttachRenderbuffer(InternalFormat.Depth24Stencil8, FramebufferAttachment.DepthStencilAttachment);
    }

    public uint Framebuffer { get; }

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
        // Parts that were never created have the name 0, which OpenGL ignores on deletion.
        Device.State.ForgetTexture(texture);
        Device.State.ForgetFramebuffer(Framebuffer);
        Gl.DeleteFramebuffer(Framebuffer);
        Gl.DeleteTexture(texture);
        Gl.DeleteRenderbuffer(color);
        Gl.DeleteRenderbuffer(depth);
    }

    uint AttachTexture()
    {
        var name = Gl.GenTexture();
        Device.State.EditTexture(name);
        // An unsized format lets the driver match the screen's, which speeds up both rendering and presenting.
        Gl.TexImage2D(
            TextureTarget.Texture2D, 0, InternalFormat.Rgba, (uint)source.Width, (uint)source.Height, 0, GlFormat.Bgra,
            PixelType.UnsignedByte, null);
        // OpenGL's default filter expects mipmaps, and without them the texture would be
        // incomplete. This also makes the cached sampling true from the start.
        GlTexture.SetSampling(Gl, sampling);
        Gl.FramebufferTexture2D(
            FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, name, 0);
        return name;
    }

    uint AttachRenderbuffer(InternalFormat format, FramebufferAttachment attachment)
    {
        var name = Gl.GenRenderbuffer();
        // All attachments need the same sample count. 0 requests ordinary storage, so 1 sample
        // becomes 0 and 4 stay 4.
        var samples = source.Samples > 1 ? (uint)source.Samples : 0;
        Gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, name);
        var (width, height) = ((uint)source.Width, (uint)source.Height);
        Gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, samples, format, width, height);
        Gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, attachment, RenderbufferTarget.Renderbuffer, name);
        return name;
    }
}
