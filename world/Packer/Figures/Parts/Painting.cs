using System.Globalization;
using System.Numerics;
using System.Xml.Linq;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>An SVG texture with the faces and hems of figures. Its &lt;view&gt; elements name the painted regions.</summary>
sealed class Painting
{
    readonly Dictionary<string, Rect> regions = [];

    public Painting(Source source)
    {
        Source = source;
        var root = XDocument.Load(new MemoryStream(source.TextBytes)).Root!;
        var size = new Vector2((float?)root.Attribute("width") ?? 1, (float?)root.Attribute("height") ?? 1);
        foreach (var view in root.Descendants(root.Name.Namespace + "view"))
        {
            var box = ((string?)view.Attribute("viewBox") ?? "").Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
            var numbers = Array.ConvertAll(box, static text => float.Parse(text, CultureInfo.InvariantCulture));
            if ((string?)view.Attribute("id") is not { } id || numbers is not [var x, var y, var width, var height])
            {
                throw new SourceException("A <view> needs an id and a viewBox.") { Path = source.Path };
            }
            // SVG rows run downwards, texture rows upwards.
            regions[id] = Rect.Between(new Vector2(x, size.Y - y - height) / size, new Vector2(x + width, size.Y - y) / size);
        }
    }

    public Source Source { get; }

    /// <summary>Reads a region's name and returns its texture coordinates.</summary>
    public Rect ReadRegion(WordReader words)
    {
        var name = words.Word();
        return regions.TryGetValue(name, out var region) ? region : throw words.Error($"{Source.Path} has no view '{name}'.");
    }
}
