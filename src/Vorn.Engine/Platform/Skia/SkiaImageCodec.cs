/*
 * Converts between PNG or JPEG files and upright RGBA images that start with the bottom row.
 * Decode unpacks the file, turns the image as its EXIF orientation asks and flips the rows last.
 * Encoding flips a copy of the pixels and writes it without an orientation, since the image is
 * already upright.
 */
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Vorn.Engine.Platform;

/// <summary>Decodes and encodes images with Skia.</summary>
public sealed class SkiaImageCodec : IImageCodec
{
    /// <summary>
    /// Returns null for other formats, for sizes that ImageData refuses and for files that Skia
    /// can't decode completely.
    /// </summary>
    public unsafe ImageData? Decode(ReadOnlySpan<byte> file)
    {
        fixed (byte* start = file)
        {
            // The data object points into the pinned span without copying it, so it must not
            // outlive the fixed block.
            using var data = SKData.Create((nint)start, file.Length);
            using var codec = SKCodec.Create(data);
            if (codec?.EncodedFormat is not (SKEncodedImageFormat.Png or SKEncodedImageFormat.Jpeg)) return null;
            var (width, height) = (codec.Info.Width, codec.Info.Height);
            if (!ImageData.IsValidSize(width, height)) return null;
            var pixels = new byte[width * height * 4];
            fixed (byte* output = pixels)
            {
                if (codec.GetPixels(ImageInfo(width, height), (nint)output) != SKCodecResult.Success) return null;
            }
            // Orientation is defined for rows stored top first, so it has to come before the flip.
            // It may also swap width and height, which is why the flip uses the new image's width.
            var image = Orient(new ImageData(width, height, pixels), codec.EncodedOrigin);
            Flip(image.Pixels, image.Width * 4);
            return image;
        }
    }

    public byte[] EncodePng(ImageData image) =>
        Encode(image, static (rows, output) => rows.Encode(output, SKPngEncoderOptions.Default));

    /// <summary>
    /// JPEG has no transparency: alpha is ignored, not blended with a background.
    /// </summary>
    public byte[] EncodeJpeg(ImageData image, int quality)
    {
        var options = new SKJpegEncoderOptions(quality, SKJpegEncoderDownsample.Downsample420, SKJpegEncoderAlphaOption.Ignore);
        return Encode(image, (rows, output) => rows.Encode(output, options));
    }

    static unsafe byte[] Encode(ImageData image, Func<SKPixmap, Stream, bool> encode)
    {
        // The flip works in place and must not turn the caller's image upside down.
        var pixels = image.Pixels.AsSpan().ToArray();
        Flip(pixels, image.Width * 4);
        using var file = new MemoryStream();
        fixed (byte* start = pixels)
        {
            using var rows = new SKPixmap(ImageInfo(image.Width, image.Height), (nint)start);
            if (!encode(rows, file)) throw new InvalidOperationException("This image can't be encoded.");
        }
        return file.ToArray();
    }

    static SKImageInfo ImageInfo(int width, int height) => new(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);

    /// <summary>Applies the EXIF orientation: a camera that is held upright still stores its photo lying on its side.</summary>
    static ImageData Orient(ImageData stored, SKEncodedOrigin origin)
    {
        if (origin == SKEncodedOrigin.TopLeft) return stored;
        // The EXIF values run from 1 to 8, and those from 5 swap rows and columns. The mirroring
        // applies to stored coordinates, before that swap.
        var (transposes, mirrorsX, mirrorsY) =
            ((int)origin >= 5, (int)origin is 2 or 3 or 7 or 8, (int)origin is 3 or 4 or 6 or 7);
        var (width, height) = transposes ? (stored.Height, stored.Width) : (stored.Width, stored.Height);
        var pixels = new byte[stored.Pixels.Length];
        // Viewed as uint, each RGBA pixel moves as one element.
        var source = MemoryMarshal.Cast<byte, uint>(stored.Pixels.AsSpan());
        var target = MemoryMarshal.Cast<byte, uint>(pixels.AsSpan());
        for (var i = 0; i < source.Length; i++)
        {
            var (y, x) = Math.DivRem(i, stored.Width);
            x = mirrorsX ? stored.Width - 1 - x : x;
            y = mirrorsY ? stored.Height - 1 - y : y;
            // For origin 6 and a stored size of 3 x 2, the new width is 2. The first stored pixel
            // has x = 0 and a mirrored y of 1, so it lands at index 0 * 2 + 1, the upper right
            // corner: a quarter turn clockwise.
            target[transposes ? (x * width) + y : (y * width) + x] = source[i];
        }
        return new ImageData(width, height, pixels);
    }

    /// <summary>Flips vertically: files store the top row first, the engine the bottom row.</summary>
    static void Flip(byte[] pixels, int rowLength)
    {
        var rowBuffer = new byte[rowLength];
        // The offsets meet at the middle row of an odd height, which stays in place. An empty
        // array makes high negative, so nothing is copied.
        for (int low = 0, high = pixels.Length - rowLength; low < high; low += rowLength, high -= rowLength)
        {
            Buffer.BlockCopy(pixels, low, rowBuffer, 0, rowLength);
            Buffer.BlockCopy(pixels, high, pixels, low, rowLength);
            Buffer.BlockCopy(rowBuffer, 0, pixels, high, rowLength);
        }
    }
}
