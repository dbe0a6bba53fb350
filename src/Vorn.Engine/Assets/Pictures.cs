namespace Vorn.Engine;

/// <summary>PNG and JPEG files as textures, and textures as files. Any thread may use it.</summary>
public sealed class Pictures
{
    readonly App app;
    readonly IPictureCodec codec;

    internal Pictures(App app, IPictureCodec codec) => (this.app, this.codec) = (app, codec);

    /// <summary>A texture of the picture's size. None when the file is broken or far too large, which is logged.</summary>
    public Texture2D? Decode(ReadOnlySpan<byte> file, string name)
    {
        if (codec.Decode(file) is not { } picture)
        {
            app.Log.Error($"Picture '{name}' is broken, too large or of an unknown kind.");
            return null;
        }
        var texture = Texture2D.Loading(picture.Width, picture.Height, Task.FromResult(picture.Pixels));
        texture.Name = name;
        return texture;
    }

    public byte[] EncodePng(Texture2D texture) => codec.EncodePng(ToPicture(texture));

    public byte[] EncodeJpeg(Texture2D texture, int quality = 20) => codec.EncodeJpeg(ToPicture(texture), quality);

    /// <summary>The pixels of a picture whose size was promised already; clear ones when it does not keep the promise.</summary>
    internal byte[] DecodeOrClear(ReadOnlySpan<byte> file, int width, int height, string name)
    {
        if (codec.Decode(file) is { } picture && picture.Width == width && picture.Height == height) return picture.Pixels;
        app.Log.Error($"Picture '{name}' is broken.");
        return new byte[width * height * 4];
    }

    static Picture ToPicture(Texture2D texture)
    {
        var pixels = texture.Pixels;
        if (texture.Format == PixelFormat.Alpha)
        {
            pixels = new byte[texture.Pixels.Length * 4];
            pixels.AsSpan().Fill(byte.MaxValue);
            for (var i = 0; i < texture.Pixels.Length; i++) pixels[(i * 4) + 3] = texture.Pixels[i];
        }
        return new Picture(texture.Width, texture.Height, pixels);
    }
}
