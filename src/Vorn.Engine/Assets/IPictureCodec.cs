namespace Vorn.Engine;

/// <summary>The pixels of a picture: four bytes each, alpha straight, rows from the bottom up.</summary>
public sealed record Picture(int Width, int Height, byte[] Pixels)
{
    const int LongestSide = 8192;
    const int MostPixels = 32 << 20;

    /// <summary>False for sizes that no picture of ours has; a broken or hostile file may state them.</summary>
    public static bool Allows(int width, int height) =>
        width is > 0 and <= LongestSide && height is > 0 and <= LongestSide && width * height <= MostPixels;
}

/// <summary>Turns picture files into pixels and back, on any thread.</summary>
public interface IPictureCodec
{
    /// <summary>None when the file is no PNG or JPEG, when it is broken, and when its size is not allowed.</summary>
    Picture? Decode(ReadOnlySpan<byte> file);

    byte[] EncodePng(Picture picture);

    /// <param name="quality">From 1 to 100.</param>
    byte[] EncodeJpeg(Picture picture, int quality);
}
