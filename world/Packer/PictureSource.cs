/*
 * Reads pictures into pixels and packs them as textures. Read renders a drawing or decodes a
 * finished file, then fills the colour of its clear pixels; PackTexture builds on it and adds
 * size, filter and wrap mode to the image data.
 */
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
        // A drawing is encoded from its pixels. A finished file keeps its own bytes, and the
        // decoded picture gives only the size.
        var file = IsDrawing(source) ? context.Codec.EncodePng(picture) : source.Bytes;
        return TextureFormat.Write(picture.Width, picture.Height, TextureFilter.Trilinear, wrap, file);
    }

    /// <summary>
    /// Gives clear pixels the colour of the nearest visible one: a scaled picture mixes neighbours, and would get a dark edge.
    /// </summary>
    static void ColorClearPixels(Picture picture)
    {
        var (pixels, width) = (picture.Pixels, picture.Width);
        var colored = new bool[pixels.Length / 4];
        // Starting from all visible pixels at once, the queue spreads colour one step per round,
        // so the nearest reaches a clear pixel first. A wholly clear picture stays as it is.
        var spreading = new Queue<int>();
        for (var i = 0; i < colored.Length; i++)
        {
            colored[i] = pixels[(i * 4) + 3] != 0;
            if (colored[i]) spreading.Enqueue(i);
        }
        while (spreading.TryDequeue(out var from))
        {
            if (from % width > 0) Spread(from, from - 1);
            if (from % width < width - 1) Spread(from, from + 1);
            if (from >= width) Spread(from, from - width);
            if (from < colored.Length - width) Spread(from, from + width);
        }

        void Spread(int from, int to)
        {
            if (colored[to]) return;
            colored[to] = true;
            // Copies three bytes and leaves alpha at 0, so the pixel stays invisible.
            pixels.AsSpan(from * 4, 3).CopyTo(pixels.AsSpan(to * 4));
            spreading.Enqueue(to);
        }
    }
}
