/*
 * Plans the texture and its sprites in the constructor, and packs them when Make is called. Make
 * reads each source into a picture; Write then has AtlasLayout place them, lets Draw copy their
 * pixels, and adds the texture and the sprites to one bundle. The sources, pictures and places
 * share one order, so an index means the same picture in all three.
 */
using System.Numerics;
using System.Text.Json;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// A bundle with a texture that holds all pictures of a folder and its sheets, and a sprite for each. "sprites.json" may give a
/// sprite its "borders" (one number, or left, bottom, right and top) and its "pivot".
/// </summary>
sealed class Atlas : Output
{
    // Each sprite's outermost pixels stand there once more, so that nothing of its neighbours shows at its edges.
    const int Rim = 1;

    readonly string id;
    readonly Source[] sources;
    readonly Source? settings;

    public Atlas(string id, IReadOnlyList<Source> all) : base(id + PlainBundle.Ending, all)
    {
        this.id = id;
        settings = all.FirstOrDefault(static source => source is { Name: "sprites", Kind: "json" });
        // One source can yield several pictures here, so sprites are counted by this array and not
        // by the files.
        sources = [.. all.Where(source => source != settings).SelectMany(SvgSheet.Split)];
        var sprites = sources.Select(static source => new PlannedAsset(source.Name, "sprite", source));
        // The texture must stay first, because Write takes its name from Assets[0]. That name is
        // the last part of the id: "ui/icons" gives "icons", and an id without a slash is used
        // whole.
        Assets = [new PlannedAsset(id[(id.LastIndexOf('/') + 1)..], "texture", all[0]), .. sprites];
    }

    public override IReadOnlyList<PlannedAsset> Assets { get; }

    public override byte[] Make(PackContext context)
    {
        var looks = settings == null ? [] : ReadLooks(settings, context);
        var pictures = new List<Picture>();
        foreach (var source in sources)
        {
            if (context.Try(source, () => PictureSource.Read(source, context)) is { } picture) pictures.Add(picture);
        }
        // A picture left out would shift the indices of those after it, so nothing is packed
        // unless all were read.
        return pictures.Count == sources.Length ? Write(pictures, looks, context) : [];
    }

    static void Draw(Picture picture, Picture into, int left, int bottom)
    {
        // Clamping repeats the edge pixels in the rim: for a width of 4, x runs from -1 to 4 and
        // reads columns 0, 0, 1, 2, 3, 3.
        for (var y = -Rim; y < picture.Height + Rim; y++)
        {
            for (var x = -Rim; x < picture.Width + Rim; x++)
            {
                var from = (Math.Clamp(y, 0, picture.Height - 1) * picture.Width) + Math.Clamp(x, 0, picture.Width - 1);
                var to = ((bottom + y) * into.Width) + left + x;
                picture.Pixels.AsSpan(from * 4, 4).CopyTo(into.Pixels.AsSpan(to * 4));
            }
        }
    }

    byte[] Write(List<Picture> pictures, Dictionary<string, Look> looks, PackContext context)
    {
        // Room is reserved for the rim on both sides, so a 10 x 6 picture asks for 12 x 8.
        var sizes = pictures.Select(static picture => (picture.Width + (2 * Rim), picture.Height + (2 * Rim)));
        var (width, height, places) = AtlasLayout.Arrange([.. sizes]);
        var texture = new Picture(width, height, new byte[width * height * 4]);
        for (var i = 0; i < places.Length; i++) Draw(pictures[i], texture, places[i].X + Rim, places[i].Y + Rim);

        var bundle = new BundleWriter(id);
        var file = context.Codec.EncodePng(texture);
        bundle.Add(Assets[0].Name, "texture", TextureFormat.Write(width, height, TextureFilter.Linear, TextureWrap.Clamp, file));
        for (var i = 0; i < places.Length; i++)
        {
            // The area leaves out the rim and must start at the same offset that was passed to
            // Draw.
            var area = new Rect(places[i].X + Rim, places[i].Y + Rim, pictures[i].Width, pictures[i].Height);
            var look = looks.GetValueOrDefault(sources[i].Name, Look.Plain);
            bundle.Add(sources[i].Name, "sprite", SpriteFormat.Write(id, area, look.Pivot, look.Borders));
        }
        return bundle.ToArray();
    }

    Dictionary<string, Look> ReadLooks(Source source, PackContext context)
    {
        var looks = new Dictionary<string, Look>();
        context.ReadJson(source, (name, value) =>
        {
            // An entry for an unknown picture is an error, and Add throws on a name that is
            // already there.
            var known = Array.Exists(sources, picture => picture.Name == name);
            looks.Add(name, known ? Look.Read(value) : throw new SourceException($"There is no picture '{name}'."));
        });
        return looks;
    }

    readonly record struct Look(Borders Borders, Vector2 Pivot)
    {
        /// <summary>
        /// Serves pictures without an entry, and is where Read starts, so a member left out keeps
        /// its value from here.
        /// </summary>
        public static readonly Look Plain = new(default, new Vector2(0.5f));

        public static Look Read(JsonElement json)
        {
            var look = Plain;
            foreach (var member in json.EnumerateObject())
            {
                look = member.Name switch
                {
                    "borders" => look with { Borders = ReadBorders(member.Value) },
                    "pivot" => look with { Pivot = new Vector2(member.Value[0].GetSingle(), member.Value[1].GetSingle()) },
                    _ => throw new SourceException($"A sprite has no '{member.Name}'."),
                };
            }
            return look;
        }

        static Borders ReadBorders(JsonElement json)
        {
            // A single 4 means 4 on all sides. A list needs four numbers, since indexing past its
            // end throws.
            if (json.ValueKind != JsonValueKind.Number) return new Borders(At(json, 0), At(json, 1), At(json, 2), At(json, 3));
            var all = json.GetSingle();
            return new Borders(all, all, all, all);
        }

        static float At(JsonElement list, int index) => list[index].GetSingle();
    }
}
