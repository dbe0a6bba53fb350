/*
 * Turns the command line into an immutable record of start-up settings. Parse begins with the
 * defaults and takes the arguments in order, letting With return a changed copy for each name and
 * value, so a repeated option keeps its last value. With answers null for what it can't accept,
 * which Parse turns into a StartFailure carrying the usage text. ToDesktop passes the result on to
 * the platform.
 */
using System.Globalization;
using Vorn.Engine;
using Vorn.Engine.Platform;

namespace Vorn.Client;

/// <summary>The command-line options.</summary>
sealed record Options
{
    const string Usage = """
        vorn [--package PATH] [--home FOLDER] [--size WIDTHxHEIGHT] [--servers-here]
            --package       the installed content: a folder or a zip file; by default "package" beside the program
            --home          where settings and downloads are kept
            --size          the render resolution, 720x1280 for example
            --servers-here  all servers run on this machine, so it needs no network
        """;

    /// <summary>The ink of the interface's frames, #26313a.</summary>
    static readonly Color32 ink = new(0x26, 0x31, 0x3a);

    public string Package { get; private init; } = Path.Combine(AppContext.BaseDirectory, "package");

    public string Home { get; private init; } =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "Vorn");

    public (int Width, int Height)? Size { get; private init; }

    public bool LocalServers { get; private init; }

    /// <exception cref="StartFailure">An option is unknown or invalid, or the package doesn't exist.</exception>
    public static Options Parse(string[] args)
    {
        var options = new Options();
        var queue = new Queue<string>(args);
        while (queue.TryDequeue(out var name))
        {
            // This option takes no value, so it must be matched before the next argument is
            // dequeued as one.
            if (name == "--servers-here") options = options with { LocalServers = true };
            else options = (queue.TryDequeue(out var value) ? options.With(name, value) : null) ?? throw new StartFailure(Usage);
        }
        // Checked after the loop, so that the default path is tested too and an overridden one is
        // not.
        if (!Path.Exists(options.Package)) throw new StartFailure($"There is no package '{options.Package}'.");
        return options;
    }

    public DesktopOptions ToDesktop() => new("Vorn", Home)
    {
        Package = Package,
        Size = Size,
        BarColor = ink,
        LocalServers = LocalServers,
    };

    /// <summary>
    /// A size that ReadSize rejects falls through to the last arm, giving the same null as an
    /// unknown name.
    /// </summary>
    Options? With(string name, string value) => name switch
    {
        "--package" => this with { Package = Path.GetFullPath(value) },
        "--home" => this with { Home = Path.GetFullPath(value) },
        "--size" when ReadSize(value) is { } size => this with { Size = size },
        _ => null,
    };

    static (int Width, int Height)? ReadSize(string text)
    {
        // "720x1280" gives two parts, but "720" gives one and "1x2x3" three, so both are refused.
        var sides = text.Split('x');
        if (sides.Length != 2) return null;
        return ReadNumber(sides[0], 64, 8192) is { } width && ReadNumber(sides[1], 64, 8192) is { } height
            ? (width, height)
            : null;
    }

    static int? ReadNumber(string text, int min, int max)
    {
        // NumberStyles.None accepts digits only: "+720" and " 720" fail, as does a number too
        // large for an int.
        var parsed = int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var number);
        return parsed && number >= min && number <= max ? number : null;
    }
}
