using System.Numerics;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;

namespace Vorn.Packing;

/// <summary>
/// An SVG whose groups move and fade. Each run of still elements is recorded once and replayed in every frame. Svg.Skia's own
/// animation rebuilds the document for each frame, which took 90 ms a frame for the sample film.
/// </summary>
sealed class AnimatedSvg : IDisposable
{
    readonly XElement root;
    readonly List<SKSvg> stills = [];
    readonly Layer top;

    public AnimatedSvg(byte[] file)
    {
        var (parsed, width, height) = SvgRasterizer.Parse(file);
        root = parsed;
        Width = width;
        Height = height;
        top = ReadGroup(root);
    }

    delegate void Layer(SKCanvas canvas, float time);

    public int Width { get; }

    public int Height { get; }

    /// <summary>Returns the frame at this time in seconds: RGBA, top row first. Thread-safe.</summary>
    public byte[] Render(float time)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.White);
        top(canvas, time);
        return bitmap.Bytes;
    }

    public void Dispose() => stills.ForEach(static still => still.Dispose());

    static bool IsAnimated(XElement element) => element.Descendants().Any(SvgTrack.Matches);

    static bool IsDefinition(XElement element) => element.Name.LocalName is "defs" or "style";

    Layer ReadGroup(XElement group)
    {
        if (group != root && group.Name.LocalName != "g") throw SvgRasterizer.ErrorAt(group, "Only a <g> can be animated.");
        var tracks = group.Elements().Where(SvgTrack.Matches).Select(static element => new SvgTrack(element)).ToList();
        var (motion, fade) = (tracks.Find(static track => !track.IsOpacity), tracks.Find(static track => track.IsOpacity));
        if (group.Attribute("opacity") != null || (motion != null && group.Attribute("transform") != null))
        {
            throw SvgRasterizer.ErrorAt(group, "Move this group's opacity or transform to a group inside it.");
        }
        var (placement, children) = (SvgTrack.ReadTransform(group), ReadChildren(group));
        return (canvas, time) =>
        {
            var opacity = Math.Min(fade?.At(time).X ?? 1, 1);
            if (opacity <= 0) return;
            using var blend = new SKPaint { ColorF = new SKColorF(0, 0, 0, opacity) };
            _ = opacity < 1 ? canvas.SaveLayer(blend) : canvas.Save();
            canvas.Concat(ToSkia(motion?.TransformAt(time) ?? placement));
            foreach (var child in children) child(canvas, time);
            canvas.Restore();
        };

        static SKMatrix ToSkia(Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);
    }

    List<Layer> ReadChildren(XElement group)
    {
        List<Layer> layers = [];
        var rest = group.Elements().Where(static child => !SvgTrack.Matches(child)).ToList();
        while (rest.Count > 0)
        {
            var run = rest.TakeWhile(static child => !IsAnimated(child)).ToList();
            layers.Add(run.Count > 0 ? Record(run) : ReadGroup(rest[0]));
            rest.RemoveRange(0, Math.Max(run.Count, 1));
        }
        return layers;
    }

    /// <summary>Records siblings with the definitions and the attributes that they inherit.</summary>
    Layer Record(List<XElement> run)
    {
        object content = run.Where(static element => !IsDefinition(element));
        foreach (var group in run[0].Ancestors().SkipLast(1))
        {
            content = new XElement(group.Name, group.Attributes().Where(static item => item.Name != "transform"), content);
        }
        // A frame of margin on each side, for what is drawn outside and moves in.
        var document = new XElement(
            root.Name,
            new XAttribute("width", 3 * Width),
            new XAttribute("height", 3 * Height),
            new XAttribute("viewBox", FormattableString.Invariant($"{-Width} {-Height} {3 * Width} {3 * Height}")),
            root.Elements().Where(IsDefinition),
            content);
        stills.Add(new SKSvg());
        var picture = stills[^1].FromSvg(document.ToString());
        return (canvas, _) => canvas.DrawPicture(picture, -Width, -Height);
    }
}
