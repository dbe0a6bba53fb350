/*
 * Turns the bytes of an SVG file into RGBA pixels, as one still picture or as frames of an
 * animation. The constructor checks the XML and takes the size from it before Skia loads the
 * drawing. Both ways of rendering go through Draw, which overwrites the one bitmap of the
 * instance. Render hands out its own array with straight alpha, while RenderPremultiplied hands
 * out a view of that bitmap, which Dispose ends.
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
sealed class SvgRasterizer : IDisposable
{
    // Text renders differently on each machine, and the other elements can reference external resources.
    static readonly string[] ForbiddenElements = ["text", "image", "foreignObject", "script"];

    readonly SKSvg drawing;
    readonly SKBitmap bitmap;

    public SvgRasterizer(byte[] file)
    {
        (Width, Height) = ReadSize(file);
        drawing = new SKSvg();
        drawing.FromSvg(Encoding.UTF8.GetString(file));
        bitmap = new SKBitmap(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul));
    }

    public int Width { get; }

    public int Height { get; }

    public static unsafe ImageData Render(byte[] file)
    {
        using var image = new SvgRasterizer(file);
        image.Draw();
        var pixels = new byte[image.Width * image.Height * 4];
        var straight = new SKImageInfo(image.Width, image.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        // Reading into another alpha type makes Skia convert: half-transparent red is stored as
        // 128, 0, 0, 128 and arrives as 255, 0, 0, 128. The array is pinned because Skia writes
        // through a raw pointer.
        fixed (byte* into = pixels) image.bitmap.PeekPixels().ReadPixels(straight, (nint)into, straight.RowBytes, 0, 0);
        return new ImageData(image.Width, image.Height, pixels);
    }

    /// <summary>Draws the state of the file's SMIL animations at this time. The pixels are valid until the next call.</summary>
    public ReadOnlySpan<byte> RenderPremultiplied(TimeSpan time)
    {
        drawing.SetAnimationTime(time);
        Draw();
        return bitmap.GetPixelSpan();
    }

    public void Dispose()
    {
        bitmap.Dispose();
        drawing.Dispose();
    }

    void Draw()
    {
        using var canvas = new SKCanvas(bitmap);
        // The bitmap still holds the previous frame, which would show through wherever the new one
        // is transparent.
        canvas.Clear();
        // Flip vertically: our image rows run from bottom to top.
        canvas.Scale(1, -1, 0, Height / 2f);
        // The scale turns y into Height - y, so in a drawing 10 high the top edge lands at 10. It
        // only affects what is drawn after it.
        canvas.DrawPicture(drawing.Picture);
        canvas.Flush();
    }

    static (int Width, int Height) ReadSize(byte[] file)
    {
        try
        {
            // Without SetLineInfo the elements would carry no positions for ErrorAt to report.
            var root = XDocument.Load(new MemoryStream(file), LoadOptions.SetLineInfo).Root!;
            foreach (var element in root.DescendantsAndSelf())
            {
                // The local name leaves out the namespace prefix, so "svg:text" is caught as well.
                var name = element.Name.LocalName;
                if (ForbiddenElements.Contains(name))
                    throw ErrorAt(element, $"<{name}> looks different on other machines: make it a path.");
            }
            var size = (Width: Pixels(root, "width"), Height: Pixels(root, "height"));
            return ImageData.IsValidSize(size.Width, size.Height) ? size : throw ErrorAt(root, "A picture can't be that large.");
        }
        catch (XmlException e)
        {
            throw new SourceException(e.Message, e.LineNumber, e.LinePosition);
        }
    }

    /// <summary>
    /// "64" passes, while "64px", "64.5", "100%", "0" and a missing attribute all end in the error.
    /// </summary>
    static int Pixels(XElement root, string side) =>
        int.TryParse((string?)root.Attribute(side), CultureInfo.InvariantCulture, out var pixels) && pixels > 0
            ? pixels
            : throw ErrorAt(root, $"The drawing needs a {side} in whole pixels.");

    static SourceException ErrorAt(XElement element, string text) =>
        new(text, ((IXmlLineInfo)element).LineNumber, ((IXmlLineInfo)element).LinePosition);
}
