/*
 * Converts between PNG or JPEG files and RGBA pixels that start with the bottom row. Decode checks
 * format and size, lets Skia unpack the file and then flips the rows; both encoders share Encode,
 * which flips a copy back and passes it to the format's own encoder.
 */
using SkiaSharp;

namespace Vorn.Engine.Platform;

/// <summary>Pictures through Skia.</summary>
public sealed class PictureCodec : IPictureCodec
{
    public unsafe Picture? Decode(ReadOnlySpan<byte> file)
    {
        fixed (byte* start = file)
        {
            // Skia reads the caller's memory in place here, so all decoding has to happen while
            // the span is pinned.
            using var data = SKData.Create((nint)start, file.Length);
            using var codec = SKCodec.Create(data);
            if (codec?.EncodedFormat is not (SKEncodedImageFormat.Png or SKEncodedImageFormat.Jpeg)) return null;
            var (width, height) = (codec.Info.Width, codec.Info.Height);
            // Check the size before allocating, because the header alone decides how much memory
            // the next line takes.
            if (!Picture.Allows(width, height)) return null;
            var pixels = new byte[width * height * 4];
            fixed (byte* into = pixels)
            {
                // A file that ends early also gives a result other than Success, so a partial
                // picture is never returned.
                if (codec.GetPixels(Describe(width, height), (nint)into) != SKCodecResult.Success) return null;
            }
            Flip(pixels, width * 4);
            return new Picture(width, height, pixels);
        }
    }

    public byte[] EncodePng(Picture picture) =>
        Encode(picture, static (rows, into) => rows.Encode(into, SKPngEncoderOptions.Default));

    public byte[] EncodeJpeg(Picture picture, int quality)
    {
        var options = new SKJpegEncoderOptions(quality, SKJpegEncoderDownsample.Downsample420, SKJpegEncoderAlphaOption.Ignore);
        return Encode(picture, (rows, into) => rows.Encode(into, options));
    }

    static unsafe byte[] Encode(Picture picture, Func<SKPixmap, Stream, bool> encode)
    {
        // Flip works in place, so it gets a copy and the caller's picture stays as it is.
        var pixels = picture.Pixels.AsSpan().ToArray();
        Flip(pixels, picture.Width * 4);
        using var file = new MemoryStream();
        fixed (byte* start = pixels)
        {
            using var rows = new SKPixmap(Describe(picture.Width, picture.Height), (nint)start);
            if (!encode(rows, file)) throw new InvalidOperationException("This picture can't be encoded.");
        }
        return file.ToArray();
    }

    static SKImageInfo Describe(int width, int height) => new(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);

    /// <summary>Files hold the uppermost row first.</summary>
    static void Flip(byte[] pixels, int rowLength)
    {
        var spare = new byte[rowLength];
        // Swaps rows from both ends inwards. With three rows of 8 bytes, offsets 0 and 16 are
        // swapped, then both reach 8 and the middle row stays.
        for (int low = 0, high = pixels.Length - rowLength; low < high; low += rowLength, high -= rowLength)
        {
            Buffer.BlockCopy(pixels, low, spare, 0, rowLength);
            Buffer.BlockCopy(pixels, high, pixels, low, rowLength);
            Buffer.BlockCopy(spare, 0, pixels, high, rowLength);
        }
    }
}
