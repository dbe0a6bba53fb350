/*
 * Mirrors a Texture2D in an OpenGL texture. The constructor marks all rows as pending, and Update,
 * to be called before the texture is used, merges newly changed rows into them, uploads what it
 * can, and applies sampling and mipmaps. A deferred first upload proceeds in bands over as many
 * frames as the budget requires, and Update returns 0 until it is done. Later changes go up in one
 * piece.
 */
using System.Numerics;
using Silk.NET.OpenGL;
using GlFormat = Silk.NET.OpenGL.PixelFormat;

namespace Vorn.Engine.Platform.Gl;

/// <summary>
/// A texture on the GPU. A texture loaded from a file is allocated and uploaded in bands of rows, within the per-frame
/// upload budget.
/// </summary>
sealed unsafe class GlTexture : GlResource
{
    /// <summary>
    /// 256 KB: a texture 1024 pixels wide with 4 bytes per pixel has rows of 4096 bytes, and so
    /// bands of 64 rows.
    /// </summary>
    const int BandBytes = 1 << 18;

    readonly Texture2D source;
    readonly uint name;
    (int From, int To) pendingRows;
    (TextureFilter, TextureWrap) sampling;
    /// <summary>
    /// The first tells that storage exists, the second that all rows have been uploaded once, and
    /// the third that the mipmaps match the current pixels and the filter uses them.
    /// </summary>
    bool allocated, complete, hasMipmaps;

    public GlTexture(GlDevice device, Texture2D source) : base(device)
    {
        this.source = source;
        name = Gl.GenTexture();
        Device.State.EditTexture(name);
        if (source.Format == PixelFormat.Alpha)
        {
            // The single channel is stored as red; shaders read it as white with that value as
            // alpha.
            Span<int> whiteWithAlpha = [(int)GLEnum.One, (int)GLEnum.One, (int)GLEnum.One, (int)GLEnum.Red];
            Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureSwizzleRgba, whiteWithAlpha);
        }
        SetSampling(Gl, sampling);
        pendingRows = (0, source.Height);
        // These changes are covered by the full range that is pending already.
        source.ClearChangedRows();
    }

    /// <summary>Sets the filter and wrap mode of the texture that is bound for editing.</summary>
    public static void SetSampling(GL gl, (TextureFilter Filter, TextureWrap Wrap) sampling)
    {
        var filter = (int)(sampling.Filter == TextureFilter.Nearest ? GLEnum.Nearest : GLEnum.Linear);
        var wrap = (int)(sampling.Wrap == TextureWrap.Clamp ? GLEnum.ClampToEdge : GLEnum.Repeat);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, filter);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, filter);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
    }

    /// <summary>Uploads pending changes and returns the GL name, or 0 until the first upload is complete.</summary>
    public uint Update()
    {
        if (source.ChangedRows.To > 0)
        {
            var (from, to) = source.ChangedRows;
            // Takes the smallest range that holds both, and To = 0 means that nothing is pending.
            // If rows 64 to 256 remain and rows 10 to 20 change, 10 to 256 are uploaded.
            pendingRows = pendingRows.To == 0 ? (from, to) : (Math.Min(pendingRows.From, from), Math.Max(pendingRows.To, to));
            source.ClearChangedRows();
        }
        if (pendingRows.To > 0 && source.Ready) Upload();
        if ((source.Filter, source.Wrap) != sampling)
        {
            sampling = (source.Filter, source.Wrap);
            Device.State.EditTexture(name);
            SetSampling(Gl, sampling);
            // SetSampling has replaced the mipmap filter, so GenerateMipmaps must run again to
            // restore it.
            hasMipmaps = false;
        }
        if (complete && !hasMipmaps && source.Filter == TextureFilter.Trilinear) GenerateMipmaps();
        if (!complete) Device.MarkIncomplete();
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
        // Once complete, the texture is in use, and its changes are uploaded in full without
        // regard to the budget.
        var inBands = source.AllowsDeferredUpload && !complete;
        if (inBands && !Device.UploadBudget.HasTime) return;
        Device.State.EditTexture(name);
        var rowBytes = source.Pixels.Length / source.Height;
        // At least one row, or the loop would make no progress with rows longer than a band.
        var bandRows = inBands ? Math.Max(1, BandBytes / rowBytes) : source.Height;
        while (pendingRows.From < pendingRows.To && (!inBands || Device.UploadBudget.HasTime))
        {
            if (inBands) Device.UploadBudget.BeginUpload();
            // Done after BeginUpload, so a budgeted upload includes the cost of allocating.
            if (!allocated) Allocate();
            var rows = Math.Min(bandRows, pendingRows.To - pendingRows.From);
            fixed (byte* first = &source.Pixels[pendingRows.From * rowBytes])
            {
                Gl.TexSubImage2D(
                    TextureTarget.Texture2D, 0, 0, pendingRows.From, (uint)source.Width, (uint)rows, FormatOf(source),
                    PixelType.UnsignedByte, first);
            }
            pendingRows.From += rows;
            if (inBands) Device.UploadBudget.EndUpload();
        }
        // Out of time: the remaining rows stay pending, and the next Update continues from there.
        if (pendingRows.From < pendingRows.To) return;
        pendingRows = default;
        complete = true;
        // Only the base level was uploaded, so the smaller ones are out of date.
        hasMipmaps = false;
    }

    void Allocate()
    {
        allocated = true;
        // A driver that learns of the mipmaps only later copies the texture to make room: 40 ms for the atlas of leaves.
        if (source.Filter == TextureFilter.Trilinear)
        {
            // The index of the smallest level: 1024 by 512 gives 10, for levels 0 to 10.
            var levels = BitOperations.Log2((uint)Math.Max(source.Width, source.Height));
            Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMaxLevel, levels);
        }
        // Must fit FormatOf, which describes the same pixels on the upload side.
        var format = source.Format == PixelFormat.Alpha ? InternalFormat.R8 : InternalFormat.Rgba8;
        Gl.TexImage2D(
            TextureTarget.Texture2D, 0, format, (uint)source.Width, (uint)source.Height, 0, FormatOf(source),
            PixelType.UnsignedByte, null);
    }

    void GenerateMipmaps()
    {
        hasMipmaps = true;
        Device.State.EditTexture(name);
        Gl.GenerateMipmap(TextureTarget.Texture2D);
        // Set here because SetSampling knows only filters without mipmaps, which are valid before
        // the levels exist.
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)Device.MipmapFilter);
        if (Device.Anisotropy > 1)
        {
            Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMaxAnisotropy, Device.Anisotropy);
        }
    }
}
