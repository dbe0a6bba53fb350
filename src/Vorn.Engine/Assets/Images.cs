namespace Vorn.Engine;

/// <summary>Converts between PNG or JPEG files and textures. Thread-safe.</summary>
public sealed class Images
{
    readonly App app;
    readonly IImageCodec codec;

    internal Images(App app, IImageCodec codec)
    {
        this.app = app;
        this.codec = codec;
    }

    /// <summary>Logs an error and returns null if the file is corrupt or too large.</summary>
    public Texture2D? Decode(ReadOnlySpan<byte> file, string name)
    {
        if (codec.Decode(file) is not { } image)
        {
            app.Log.Error($"Image '{name}' is broken, too large or in an unknown format.");
            return null;
        }
        var texture = Texture2D.FromTask(image.Width, image.Height, Task.FromResult(image.Pixels));
        texture.Name = name;
        return texture;
    }

    public byte[] EncodePng(Texture2D texture) => codec.EncodePng(ToImageData(texture));

    public byte[] EncodeJpeg(Texture2D texture, int quality = 20) => codec.EncodeJpeg(ToImageData(texture), quality);

    /// <summary>Decodes an image of known size; returns transparent pixels if it is corrupt or has another size.</summary>
    internal byte[] DecodeOrClear(ReadOnlySpan<byte> file, int width, int height, string name)
    {
        if (codec.Decode(file) is { } image && image.Width == width && image.Height == height) return image.Pixels;
        app.Log.Error($"Image '{name}' is broken.");
        return new byte[width * height * 4];
    }

    static ImageData ToImageData(Texture2D texture)
    {
        var pixels = texture.Pixels;
        if (texture.Format == PixelFormat.Alpha)
        {
            pixels = new byte[texture.Pixels.Length * 4];
            pixels.AsSpan().Fill(byte.MaxValue);
            for (var i = 0; i < texture.Pixels.Length; i++) pixels[(i * 4) + 3] = texture.Pixels[i];
        }
        return new ImageData(texture.Width, texture.Height, pixels);
    }
}
