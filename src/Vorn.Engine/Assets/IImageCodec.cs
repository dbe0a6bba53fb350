namespace Vorn.Engine;

/// <summary>A decoded image: RGBA, four bytes per pixel, straight alpha, bottom row first.</summary>
public sealed record ImageData(int Width, int Height, byte[] Pixels)
{
    const int MaxSide = 8192;
    const int MaxPixels = 32 << 20;

    /// <summary>Rejects the unreasonable sizes that a corrupt or malicious file may declare.</summary>
    public static bool IsValidSize(int width, int height) =>
        width is > 0 and <= MaxSide && height is > 0 and <= MaxSide && width * height <= MaxPixels;
}

/// <summary>Decodes and encodes image files. Thread-safe.</summary>
public interface IImageCodec
{
    /// <summary>Returns null if the file is not a PNG or JPEG, is corrupt, or is too large.</summary>
    ImageData? Decode(ReadOnlySpan<byte> file);

    byte[] EncodePng(ImageData image);

    /// <param name="quality">From 1 to 100.</param>
    byte[] EncodeJpeg(ImageData image, int quality);
}
