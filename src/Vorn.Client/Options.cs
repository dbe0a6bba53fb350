using System.Globalization;
using Vorn.Engine.Platform;

namespace Vorn.Client;

/// <summary>What the command line asks for.</summary>
sealed record Options
{
    const string Usage = """
        vorn [--home FOLDER] [--size WIDTHxHEIGHT] [--frame-length]
            --home          where settings and downloads are kept
            --size          the picture's pixels, 720x1280 for example
            --frame-length  counts each frame as 1/60 s, however long it takes
        """;

    public string Home { get; private init; } =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "Vorn");

    public (int Width, int Height)? Size { get; private init; }

    public float? FrameLength { get; private init; }

    /// <exception cref="StartFailure">It asks for something that doesn't exist.</exception>
    public static Options Read(string[] args)
    {
        var options = new Options();
        var left = new Queue<string>(args);
        while (left.TryDequeue(out var name))
        {
            options = name switch
            {
                "--home" when left.TryDequeue(out var folder) => options with { Home = Path.GetFullPath(folder) },
                "--size" when left.TryDequeue(out var value) && ReadSize(value) is { } size => options with { Size = size },
                "--frame-length" => options with { FrameLength = 1 / 60f },
                _ => throw new StartFailure(Usage),
            };
        }
        return options;
    }

    static (int Width, int Height)? ReadSize(string text)
    {
        var sides = text.Split('x');
        return sides.Length == 2 && ReadSide(sides[0]) is { } width && ReadSide(sides[1]) is { } height ? (width, height) : null;
    }

    static int? ReadSide(string text)
    {
        var known = int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var side);
        return known && side is >= 64 and <= 8192 ? side : null;
    }
}
