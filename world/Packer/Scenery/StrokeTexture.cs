using System.Numerics;
using Vorn.Engine;
using Vorn.Engine.Platform;

namespace Vorn.Packing;

/// <summary>
/// Compiles a ".strokes" source: four grey paintings of the unit square become the channels of a tiling texture, which is
/// written in full size and as its "@low" version.
/// </summary>
static class StrokeTexture
{
    public const string Kind = "strokes";

    const int Size = 512, LowSize = 256, Channels = 4;

    public static void Compile(SourceSet sources, Source source)
    {
        sources.Bake($"{source.Id}.repeat.png", [source], () => Paint(source, sources.Palette, Size));
        sources.Bake($"{source.Id}@low.repeat.png", [source], () => Paint(source, sources.Palette, LowSize));
    }

    static byte[] Paint(Source source, Palette palette, int size)
    {
        var definitions = new Dictionary<string, Statement>();
        Expander.Define(definitions, source, "channel", "shape");
        var names = definitions.Where(static pair => pair.Value.Keyword == "channel").Select(static pair => pair.Key).ToList();
        if (names.Count != Channels) throw new SourceException($"Expected {Channels} channels, found {names.Count}.");
        var pixels = new byte[size * size * Channels];
        foreach (var (channel, name) in names.Index())
        {
            var grey = PaintTile(new Brushwork(name, definitions, palette), size).Pixels;
            for (var i = 0; i < pixels.Length; i += Channels) pixels[i + channel] = grey[i];
        }
        return new SkiaImageCodec().EncodePng(new ImageData(size, size, pixels));
    }

    /// <summary>Marks that cross an edge continue at the opposite edge.</summary>
    static ImageData PaintTile(Brushwork brushwork, int size) => Brushwork.Render(size, size, canvas =>
    {
        canvas.Clear(new SkiaSharp.SKColor(0xffbfbfbf));
        for (var copy = 0; copy < 9; copy++) brushwork.Draw(canvas, new Vector2((copy % 3) - 1, (copy / 3) - 1) * size, size);
    });
}
