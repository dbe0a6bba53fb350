namespace Vorn.Engine;

public enum PixelFormat
{
    /// <summary>Four bytes a pixel, alpha straight.</summary>
    Rgba,

    /// <summary>One byte a pixel; the colour is white.</summary>
    Alpha,
}

public enum TextureFilter
{
    Linear,
    Nearest,

    /// <summary>Linear, and taken from smaller copies where it is seen small, lest it shimmer: for the world.</summary>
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

/// <summary>A picture whose pixels the program can read and write; rows run from the bottom up.</summary>
public sealed class Texture2D : Texture
{
    byte[] pixels;
    Task<byte[]>? loading;

    public Texture2D(int width, int height, PixelFormat format = PixelFormat.Rgba)
        : this(width, height, new byte[width * height * (format == PixelFormat.Rgba ? 4 : 1)]) => Format = format;

    Texture2D(int width, int height, byte[] pixels) => (Width, Height, this.pixels) = (width, height, pixels);

    public PixelFormat Format { get; }

    /// <summary>False while its pixels are still being decoded on another thread; drawn until then, it is clear.</summary>
    public bool Ready => loading is null or { IsCompleted: true };

    /// <summary>Reading waits until they are decoded. Call <see cref="Changed()"/> after writing.</summary>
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
                // That is thrown once; from then on the picture is clear.
                pixels = new byte[Width * Height * 4];
                throw;
            }
        }
    }

    /// <summary>It came from a file, so its pixels may reach the device over several frames.</summary>
    internal bool MayArriveLate { get; private init; }

    /// <summary>Rows that changed since the device last took them: the first one, and the one behind the last.</summary>
    internal (int From, int To) ChangedRows { get; private set; }

    /// <summary>A picture that has its size now and its pixels when <paramref name="loading"/> is done.</summary>
    public static Texture2D Loading(int width, int height, Task<byte[]> loading)
    {
        var texture = new Texture2D(width, height, []) { loading = loading, MayArriveLate = true };
        texture.Changed();
        return texture;
    }

    /// <summary>A texture of its own with the same pixels; waits until they are decoded.</summary>
    public Texture2D Copy()
    {
        var copy = new Texture2D(Width, Height, Format) { Name = Name, Filter = Filter, Wrap = Wrap };
        Pixels.CopyTo(copy.Pixels, 0);
        copy.Changed();
        return copy;
    }

    public void Changed() => Changed(0, Height);

    /// <summary>Tells which rows were written, so that only these are handed to the device.</summary>
    public void Changed(int fromRow, int toRow) => ChangedRows = ChangedRows.To == 0
        ? (fromRow, toRow)
        : (Math.Min(fromRow, ChangedRows.From), Math.Max(toRow, ChangedRows.To));

    internal void TakeChanges() => ChangedRows = default;
}

/// <summary>A picture that cameras draw into.</summary>
public sealed class RenderTexture : Texture
{
    /// <param name="depthBits">0 for none.</param>
    public RenderTexture(int width, int height, int depthBits = 24) => (Width, Height, DepthBits) = (width, height, depthBits);

    public int DepthBits { get; }
}
