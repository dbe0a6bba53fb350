/*
 * Turns the sources of one folder into a single bundle. The constructor separates the settings
 * from the images, splits sheets and fixes the list of assets, so the names are known before any
 * image is decoded. Build then reads the settings and the images, and Write arranges them, copies
 * their pixels and adds the texture, followed by the sprites. Throughout, index i in the sources,
 * images and offsets means the same sprite.
 */
using System.Numerics;
using System.Text.Json;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Packs a folder's images and SVG sheets into a bundle with one texture and a sprite per image. An optional "sprites.json"
/// sets a sprite's "borders" (one number, or left, bottom, right and top) and "pivot".
/// </summary>
sealed class Atlas : Output
{
    // Each sprite's edge pixels are extruded by this much, so that filtering doesn't bleed in its neighbours.
    const int Padding = 1;

    readonly string id;
    readonly Source[] sources;
    readonly Source? settings;

    public Atlas(string id, IReadOnlyList<Source> all) : base(id + PlainBundle.Extension, all)
    {
        this.id = id;
        settings = all.FirstOrDefault(static source => source is { Name: "sprites", Kind: "json" });
        // A sheet that can't be parsed comes back whole, so its error surfaces in Build and not in
        // this constructor.
        sources = [.. all.Where(source => source != settings).SelectMany(SvgSheet.Split)];
        var sprites = sources.Select(static source => new PlannedAsset(source.Name, "sprite", source));
        // Write takes the texture's name from entry 0, so the texture must stay first. Its name is
        // the last segment of the id: "ui/icons" gives "icons".
        Assets = [new PlannedAsset(id[(id.LastIndexOf('/') + 1)..], "texture", all[0]), .. sprites];
    }

    public override IReadOnlyList<PlannedAsset> Assets { get; }

    public override byte[] Build(PackContext context)
    {
        var options = settings == null ? [] : ReadSpriteSettings(settings, context);
        var images = new List<ImageData>();
        foreach (var source in sources)
        {
            if (context.Try(source, () => ImageSource.Read(source, context)) is { } image) images.Add(image);
        }
        // A skipped image would shift the later ones against their sources, so nothing is written
        // unless all were read. The loop still visits every source first.
        return images.Count == sources.Length ? Write(images, options, context) : [];
    }

    /// <summary>
    /// The position is that of the image's own first pixel, so the caller must leave room for the
    /// padding around it.
    /// </summary>
    static void Blit(ImageData image, ImageData into, int left, int bottom)
    {
        for (var y = -Padding; y < image.Height + Padding; y++)
        {
            for (var x = -Padding; x < image.Width + Padding; x++)
            {
                // Clamping repeats the edges: in an image 10 pixels wide, x = -1 reads column 0
                // and x = 10 reads column 9.
                var from = (Math.Clamp(y, 0, image.Height - 1) * image.Width) + Math.Clamp(x, 0, image.Width - 1);
                var to = ((bottom + y) * into.Width) + left + x;
                image.Pixels.AsSpan(from * 4, 4).CopyTo(into.Pixels.AsSpan(to * 4));
            }
        }
    }

    byte[] Write(List<ImageData> images, Dictionary<string, SpriteSettings> options, PackContext context)
    {
        // Padding counts on both sides, so a 30 x 10 image takes up 32 x 12.
        var sizes = images.Select(static image => (image.Width + (2 * Padding), image.Height + (2 * Padding)));
        var (width, height, offsets) = AtlasLayout.Arrange([.. sizes]);
        var texture = new ImageData(width, height, new byte[width * height * 4]);
        for (var i = 0; i < offsets.Length; i++) Blit(images[i], texture, offsets[i].X + Padding, offsets[i].Y + Padding);

        var bundle = new BundleWriter(id);
        var file = context.Codec.EncodePng(texture);
        bundle.Add(Assets[0].Name, "texture", TextureFormat.Write(width, height, TextureFilter.Linear, TextureWrap.Clamp, file));
        for (var i = 0; i < offsets.Length; i++)
        {
            // The sprite's area leaves out the padding: an offset of (0, 0) gives an area that
            // starts at (1, 1).
            var area = new Rect(offsets[i].X + Padding, offsets[i].Y + Padding, images[i].Width, images[i].Height);
            var sprite = options.GetValueOrDefault(sources[i].Name, SpriteSettings.Default);
            bundle.Add(sources[i].Name, "sprite", SpriteFormat.Write(id, area, sprite.Pivot, sprite.Borders));
        }
        return bundle.ToArray();
    }

    Dictionary<string, SpriteSettings> ReadSpriteSettings(Source source, PackContext context)
    {
        var options = new Dictionary<string, SpriteSettings>();
        context.ReadJson(source, (name, value) =>
        {
            // Sheets are already split here, so an image in a sheet is addressed by its own id.
            var known = Array.Exists(sources, image => image.Name == name);
            options.Add(name, known ? SpriteSettings.Read(value) : throw new SourceException($"There is no image '{name}'."));
        });
        return options;
    }

    readonly record struct SpriteSettings(Borders Borders, Vector2 Pivot)
    {
        public static readonly SpriteSettings Default = new(default, new Vector2(0.5f));

        public static SpriteSettings Read(JsonElement json)
        {
            // Members that are left out keep their defaults: with only "borders" set, the pivot
            // stays at (0.5, 0.5).
            var sprite = Default;
            foreach (var member in json.EnumerateObject())
            {
                sprite = member.Name switch
                {
                    "borders" => sprite with { Borders = ReadBorders(member.Value) },
                    "pivot" => sprite with { Pivot = new Vector2(member.Value[0].GetSingle(), member.Value[1].GetSingle()) },
                    _ => throw new SourceException($"A sprite has no '{member.Name}'."),
                };
            }
            return sprite;
        }

        static Borders ReadBorders(JsonElement json)
        {
            if (json.ValueKind != JsonValueKind.Number) return new Borders(At(json, 0), At(json, 1), At(json, 2), At(json, 3));
            var all = json.GetSingle();
            return new Borders(all, all, all, all);
        }

        static float At(JsonElement list, int index) => list[index].GetSingle();
    }
}
