/*
 * Draws an SVG file into straight-alpha RGBA pixels, with the bottom row first. Render calls Parse
 * before it draws, so a forbidden element, a missing size or broken XML ends in a SourceException
 * with a position, and the buffers are only allocated for a size that passed the check.
 */
using System.Globalization;
using System.Text;
using System.Xml;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Rasterizes an SVG file at its declared size, one pixel per unit.</summary>
static class SvgRasterizer
{
    // Text renders differently on each machine, and the other elements can reference external resources.
    static readonly string[] ForbiddenElements = ["text", "image", "foreignObject", "script"];

    public static unsafe ImageData Render(byte[] file)
    {
        var (_, width, height) = Parse(file);
        using var drawing = new SKSvg();
        drawing.FromSvg(Encoding.UTF8.GetString(file));
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        // Skia draws onto premultiplied pixels, so the conversion to straight alpha waits until
        // they are read back below.
        using var canvas = new SKCanvas(bitmap);
        // Flip vertically: our image rows run from bottom to top.
        canvas.Scale(1, -1, 0, height / 2f);
        canvas.DrawPicture(drawing.Picture);
        canvas.Flush();

        var pixels = new byte[width * height * 4];
        var straight = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        // The rows are packed without gaps, as the array expects. Half-transparent red changes
        // here from (128, 0, 0, 128) to (255, 0, 0, 128).
        fixed (byte* into = pixels) bitmap.PeekPixels().ReadPixels(straight, (nint)into, straight.RowBytes, 0, 0);
        return new ImageData(width, height, pixels);
    }

    /// <summary>Checks the file, and returns its root element and its size.</summary>
    public static (XElement Root, int Width, int Height) Parse(byte[] file)
    {
        try
        {
            // Without SetLineInfo, ErrorAt would report position 0 for each element.
            var root = XDocument.Load(new MemoryStream(file), LoadOptions.SetLineInfo).Root!;
            foreach (var element in root.DescendantsAndSelf())
            {
                // The local name ignores a namespace prefix, so "svg:text" is caught too.
                var name = element.Name.LocalName;
                if (ForbiddenElements.Contains(name))
                    throw ErrorAt(element, $"<{name}> looks different on other machines: make it a path.");
            }
            var size = (Root: root, Width: Pixels(root, "width"), Height: Pixels(root, "height"));
            return ImageData.IsValidSize(size.Width, size.Height) ? size : throw ErrorAt(root, "An image can't be that large.");
        }
        catch (XmlException e)
        {
            throw new SourceException(e.Message, e.LineNumber, e.LinePosition);
        }
    }

    public static SourceException ErrorAt(XElement element, string text) =>
        new(text, ((IXmlLineInfo)element).LineNumber, ((IXmlLineInfo)element).LinePosition);

    /// <summary>
    /// Accepts "64", but not "64px", "64.5", "100%", "0" or a missing attribute, which parses as
    /// null.
    /// </summary>
    static int Pixels(XElement root, string side) =>
        int.TryParse((string?)root.Attribute(side), CultureInfo.InvariantCulture, out var pixels) && pixels > 0
            ? pixels
            : throw ErrorAt(root, $"The drawing needs a {side} in whole pixels.");
}
