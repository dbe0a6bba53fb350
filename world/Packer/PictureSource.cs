using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Pictures to pack: SVG drawings, and finished PNG and JPEG files.</summary>
static class PictureSource
{
    public static bool IsDrawing(Source source) => source.Kind.EndsWith("svg", StringComparison.Ordinal);

    public static Picture Read(Source source, PackContext context)
    {
        var picture = IsDrawing(source) ? SvgPicture.Render(source.Bytes) : context.Codec.Decode(source.Bytes);
        if (picture == null) throw new SourceException("This is no PNG or JPEG file, or it is too large.");
        ColorClearPixels(picture);
        return picture;
    }

    public static byte[] PackTexture(Source source, PackContext context, TextureWrap wrap)
    {
        var picture = Read(source, context);
        var file = IsDrawing(source) ? context.Codec.EncodePng(picture) : source.Bytes;
        return TextureFormat.Write(picture.Width, picture.Height, TextureFilter.Linear, wrap, file);
    }

    /// <summary>
    /// Gives clear pixels beside visible ones their colour: a scaled picture mixes neighbours, and would get a dark edge.
    /// </summary>
    static void ColorClearPixels(Picture picture)
    {
        var pixels = picture.Pixels;
        for (var i = 0; i < pixels.Length; i += 4)
        {
            if (pixels[i + 3] != 0) continue;
            var x = i / 4 % picture.Width;
            if (!TakeColor(pixels, i, x > 0 ? i - 4 : -1) && !TakeColor(pixels, i, x < picture.Width - 1 ? i + 4 : -1) &&
                !TakeColor(pixels, i, i - (picture.Width * 4)))
            {
                TakeColor(pixels, i, i + (picture.Width * 4));
            }
        }
    }

    static bool TakeColor(byte[] pixels, int to, int from)
    {
        if (from < 0 || from >= pixels.Length || pixels[from + 3] == 0) return false;
        pixels.AsSpan(from, 3).CopyTo(pixels.AsSpan(to));
        return true;
    }
}
