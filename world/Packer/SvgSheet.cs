using System.Text;
using System.Xml;
using System.Xml.Linq;

namespace Vorn.Packing;

/// <summary>
/// A drawing of several pictures: each "g" or "use" right below its root that has an id is one, and named by that.
/// </summary>
static class SvgSheet
{
    const string Kind = "sheet.svg";

    /// <summary>Answers a source for each picture of a sheet, and any other source as it is.</summary>
    public static IEnumerable<Source> Split(Source source)
    {
        if (source.Kind != Kind) return [source];
        try
        {
            var root = XElement.Parse(Encoding.UTF8.GetString(source.Bytes));
            return [.. root.Elements().Where(IsPicture).Select(picture => Cut(source, root, picture))];
        }
        catch (XmlException)
        {
            // Whoever draws it tells where it is wrong.
            return [source];
        }
    }

    static bool IsPicture(XElement element) => element.Name.LocalName is "g" or "use" && element.Attribute("id") != null;

    static Source Cut(Source source, XElement root, XElement picture)
    {
        var others = root.Elements().Where(element => element != picture && IsPicture(element));
        var alone = new XElement(root.Name, root.Attributes(), root.Elements().Except(others));
        return source.Part((string)picture.Attribute("id")!, "svg", Encoding.UTF8.GetBytes(alone.ToString()));
    }
}
