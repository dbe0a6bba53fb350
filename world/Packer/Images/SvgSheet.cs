using System.Text;
using System.Xml;
using System.Xml.Linq;

namespace Vorn.Packing;

/// <summary>
/// An SVG file with several images: each top-level "g" or "use" element with an id is one image, named by that id.
/// </summary>
static class SvgSheet
{
    const string Kind = "sheet.svg";

    /// <summary>Returns one source per image of a sheet; any other source is returned unchanged.</summary>
    public static IEnumerable<Source> Split(Source source)
    {
        if (source.Kind != Kind) return [source];
        try
        {
            var root = XElement.Parse(source.Text);
            return [.. root.Elements().Where(IsImage).Select(image => Extract(source, root, image))];
        }
        catch (Exception e) when (e is XmlException or SourceException)
        {
            // The error is reported, with its position, when the source is rendered.
            return [source];
        }
    }

    static bool IsImage(XElement element) => element.Name.LocalName is "g" or "use" && element.Attribute("id") != null;

    static Source Extract(Source source, XElement root, XElement image)
    {
        var others = root.Elements().Where(element => element != image && IsImage(element));
        var alone = new XElement(root.Name, root.Attributes(), root.Elements().Except(others));
        return source.Part((string)image.Attribute("id")!, "svg", Encoding.UTF8.GetBytes(alone.ToString()));
    }
}
