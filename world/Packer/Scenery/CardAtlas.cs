/*
 * Reads the images in its constructor, measures what each one paints, packs them into one sheet
 * and records each image's place there as its Uv. Brushwork does the painting, inside the delegate
 * that Arrange gives to Bake. The Uvs are set outside that delegate, so they are ready for Find's
 * callers as soon as the constructor returns.
 */
using System.Numerics;
using Vorn.Engine.Platform;

namespace Vorn.Packing;

/// <summary>Paints all "image" statements of the ".cards" sources into the one texture that every card uses.</summary>
sealed class CardAtlas
{
    public const string Kind = "cards";

    const string TexturePath = "scene/tex/foliage.png";

    // In pixels; keeps neighbours apart down to the fourth mipmap.
    const int Padding = 8;

    readonly Dictionary<string, CardImage> images = [];

    public CardAtlas(SourceSet sources)
    {
        Inputs = sources.OfKind(Kind);
        var definitions = new Dictionary<string, Statement>();
        // All definitions are gathered before any image is read, so an image can use a shape from
        // another source.
        sources.ForEach(Kind, source => Expander.Define(definitions, source, "image", "shape"));
        sources.ForEach(Kind, source =>
        {
            foreach (var (name, statement) in definitions.Where(pair => pair.Value.Source == source))
            {
                if (statement.Keyword != "image") continue;
                images[name] = Read(statement, new Brushwork(name, definitions, sources.Palette));
            }
        });
        if (images.Count > 0) Arrange(sources);
    }

    public IReadOnlyList<Source> Inputs { get; }

    public CardImage? Find(string name) => images.GetValueOrDefault(name);

    static CardImage Read(Statement statement, Brushwork brushwork)
    {
        var (image, words) = (new CardImage(brushwork), statement.Arguments());
        // Skips the name, which the caller already has as the key.
        words.Word();
        while (!words.AtEnd)
        {
            switch (words.Word())
            {
                case "pixels": image.PixelsPerUnit = words.Integer(8, 1024); break;
                case "sway": image.Sway = float.DegreesToRadians(words.Number()); break;
                case "depth": image.Depth = words.Number(); break;
                case "fog": image.Fog = words.Number(); break;
                case "shadow": image.CastsShadow = true; break;
                default: throw words.UnknownOption();
            }
        }
        return image;
    }

    void Arrange(SourceSet sources)
    {
        var all = images.Values.ToArray();
        var sizes = Array.ConvertAll(all, static image => (image.Brushwork.Max - image.Brushwork.Min) * image.PixelsPerUnit);
        // Sizes are cut to whole pixels; the lost fraction of a pixel falls in the padding.
        var padded = Array.ConvertAll(sizes, static size => ((int)size.X + (2 * Padding), (int)size.Y + (2 * Padding)));
        var (width, height, cells) = AtlasLayout.Arrange(padded);
        var corners = Array.ConvertAll(cells, static cell => new Vector2(cell.X + Padding, cell.Y + Padding));
        var atlasSize = new Vector2(width, height);
        // The coordinates use the exact size without padding, so a card's quad covers just the
        // bounds of its brushwork.
        foreach (var (i, image) in all.Index()) image.Uv = (corners[i] / atlasSize, (corners[i] + sizes[i]) / atlasSize);

        // The file keeps the premultiplied colours, so that filtering and mipmaps leave no fringes.
        sources.Bake(TexturePath, Inputs, () => new SkiaImageCodec().EncodePng(Brushwork.Render(width, height, canvas =>
        {
            foreach (var (i, image) in all.Index())
            {
                // Shifts the image so that its Min lands on its corner: with Min.X = -0.5 at 256
                // pixels per unit, (0, 0) is drawn 128 pixels to the right of it.
                image.Brushwork.Draw(canvas, corners[i] - (image.Brushwork.Min * image.PixelsPerUnit), image.PixelsPerUnit);
            }
        })));
    }
}
