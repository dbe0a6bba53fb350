using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Loads image sources: SVG, PNG and JPEG.</summary>
static class ImageSource
{
    public static bool IsSvg(Source source) => source.Kind.EndsWith("svg", StringComparison.Ordinal);

    public static ImageData Read(Source source, PackContext context)
    {
        var image = IsSvg(source) ? SvgRasterizer.Render(source.TextBytes) : context.Codec.Decode(source.Bytes);
        if (image == null) throw new SourceException("This is not a PNG or JPEG file, or it is too large.");
        BleedIntoTransparentPixels(image);
        return image;
    }

    public static byte[] PackTexture(Source source, PackContext context, TextureWrap wrap)
    {
        var image = Read(source, context);
        // A JPEG has no alpha. A generated image may hold premultiplied colours or data, which must stay as they are.
        var isFinal = source.IsGenerated || source.Kind.EndsWith("jpg", StringComparison.Ordinal);
        var file = IsSvg(source) || !isFinal ? context.Codec.EncodePng(image) : source.Bytes;
        return TextureFormat.Write(image.Width, image.Height, TextureFilter.Trilinear, wrap, file);
    }

    /// <summary>
    /// Gives transparent pixels the colour of the nearest visible pixel, so that filtering doesn't produce dark fringes.
    /// </summary>
    public static void BleedIntoTransparentPixels(ImageData image)
    {
        var (pixels, width) = (image.Pixels, image.Width);
        var colored = new bool[pixels.Length / 4];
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
            pixels.AsSpan(from * 4, 3).CopyTo(pixels.AsSpan(to * 4));
            spreading.Enqueue(to);
        }
    }
}
