namespace Vorn.Engine;

public enum PixelFormat
{
    /// <summary>Four bytes per pixel, straight alpha.</summary>
    Rgba,

    /// <summary>One byte of alpha per pixel; the colour is white.</summary>
    Alpha,
}

public enum TextureFilter
{
    Linear,
    Nearest,

    /// <summary>Linear with mipmaps, which keep world textures from shimmering at a distance.</summary>
    Trilinear,
}

public enum TextureWrap
{
    Clamp,
    Repeat,
}

public abstract class Texture : Asset
{
    public int Width { get; protected init; }
    public int Height { get; protected init; }
    public TextureFilter Filter { get; set; }
    public TextureWrap Wrap { get; set; }
}

/// <summary>A texture whose pixels the CPU can read and write, bottom row first.</summary>
public sealed class Texture2D : Texture
{
    byte[] pixels;
    Task<byte[]>? loading;

    public Texture2D(int width, int height, PixelFormat format = PixelFormat.Rgba)
        : this(width, height, new byte[width * height * (format == PixelFormat.Rgba ? 4 : 1)]) => Format = format;

    Texture2D(int width, int height, byte[] pixels)
    {
        Width = width;
        Height = height;
        this.pixels = pixels;
    }

    public PixelFormat Format { get; }

    /// <summary>False while a worker thread decodes the pixels; until then the texture draws as transparent.</summary>
    public bool Ready => loading is null or { IsCompleted: true };

    /// <summary>Blocks until the pixels are decoded. Call <see cref="MarkChanged()"/> after writing.</summary>
    public byte[] Pixels
    {
        get
        {
            if (loading is not { } task) return pixels;
            try
            {
                loading = null;
                return pixels = task.GetAwaiter().GetResult();
            }
            catch
            {
                // A load failure is thrown once; after that the texture is transparent.
                pixels = new byte[Width * Height * 4];
                throw;
            }
        }
    }

    /// <summary>True for a texture loaded from a file: its GPU upload may be spread over several frames.</summary>
    internal bool AllowsDeferredUpload { get; private init; }

    /// <summary>The rows changed since the device last checked; <c>To</c> is exclusive.</summary>
    internal (int From, int To) ChangedRows { get; private set; }

    /// <summary>Creates a texture of known size whose pixels arrive when <paramref name="loading"/> completes.</summary>
    public static Texture2D FromTask(int width, int height, Task<byte[]> loading)
    {
        var texture = new Texture2D(width, height, []) { loading = loading, AllowsDeferredUpload = true };
        texture.MarkChanged();
        return texture;
    }

    /// <summary>Returns an independent copy; blocks until the pixels are decoded.</summary>
    public Texture2D Copy()
    {
        var copy = new Texture2D(Width, Height, Format) { Name = Name, Filter = Filter, Wrap = Wrap };
        Pixels.CopyTo(copy.Pixels, 0);
        copy.MarkChanged();
        return copy;
    }

    public void MarkChanged() => MarkChanged(0, Height);

    /// <summary>Marks rows as changed, so that only they are uploaded. <paramref name="toRow"/> is exclusive.</summary>
    public void MarkChanged(int fromRow, int toRow) => ChangedRows = ChangedRows.To == 0
        ? (fromRow, toRow)
        : (Math.Min(fromRow, ChangedRows.From), Math.Max(toRow, ChangedRows.To));

    internal void ClearChangedRows() => ChangedRows = default;
}

/// <summary>A texture that can be rendered into.</summary>
public sealed class RenderTexture : Texture
{
    /// <param name="depthBits">0 for no depth buffer.</param>
    public RenderTexture(int width, int height, int depthBits = 24)
    {
        Width = width;
        Height = height;
        DepthBits = depthBits;
    }

    public int DepthBits { get; }

    /// <summary>With more than one sample a pixel (MSAA), the texture cannot be read, only resolved.</summary>
    internal int Samples { get; init; } = 1;
}
