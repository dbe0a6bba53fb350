/*
 * Parses one primitive statement into a function that generates its mesh later. Read picks a
 * reader by keyword; the reader takes the required values in a fixed order, then loops over named
 * options until the words run out. Values, options and random seeds are all fixed by the time Read
 * returns, so the function needs neither the source nor the shared Random.
 */
using System.Numerics;

namespace Vorn.Packing;

/// <summary>Reads the solid primitives of a scenery source.</summary>
static class SolidSyntax
{
    const float TubeTilesPerMetre = 0.45f;

    /// <summary>Checks the statement at once, and returns the function that builds its mesh.</summary>
    public static Func<MeshBuilder> Read(Statement statement, Palette palette, Random random) => statement.Keyword switch
    {
        "tube" => ReadTube(statement, palette),
        "box" => ReadBox(statement.Arguments(), palette).Build,
        "rock" => ReadRock(statement.Arguments(), palette, random).BuildBoulder,
        "peak" => ReadRock(statement.Arguments(), palette, random).BuildPeak,
        "roof" => ReadRoof(statement.Arguments(), palette).Build,
        _ => throw statement.UnknownKeyword(),
    };

    static Func<MeshBuilder> ReadTube(Statement statement, Palette palette)
    {
        var surface = Surface.Plain;
        // TubeSyntax offers options to this callback, whose result tells whether it took the
        // option. It sets the captured surface, which the mesh function below uses.
        var tube = TubeSyntax.Read(statement, palette, (option, words) =>
        {
            if (option == "surface") surface = words.Choice<Surface>();
            return option == "surface";
        });
        // A whole number of tiles around the tube hides the seam; a thin branch gets a strip of one.
        var girth = MathF.PI * tube.Rings.Max(static ring => ring.Radius.X + ring.Radius.Y) * TubeTilesPerMetre;
        // The girth is that of the widest ring, in tiles. A radius of 1 gives 2.83, rounded to 3;
        // a radius of 0.1 gives 0.28, widened to 0.35. At the limit both branches agree, as 0.8 *
        // 1.25 is 1.
        var around = girth < 0.8f ? girth * 1.25f : MathF.Round(girth);
        return () => tube.Build((vertex, _) => vertex with
        {
            Uv = vertex.Uv * new Vector2(around, TubeTilesPerMetre),
            Uv2 = SurfaceCode.Smooth(surface),
        });
    }

    static Box ReadBox(WordReader words, Palette palette)
    {
        var box = new Box(words.Vector3(), words.Vector3(), words.Color(palette));
        // Each option replaces the box with a changed copy, so the last one wins if an option is
        // repeated.
        while (!words.AtEnd)
        {
            box = words.Word() switch
            {
                "surface" => box with { Surface = words.Choice<Surface>() },
                "outline" => box with { Outline = words.Number() },
                "taper" => box with { Taper = words.Number() },
                "foot" => box with { FootColor = words.Color(palette) },
                _ => throw words.UnknownOption(),
            };
        }
        return box;
    }

    /// <summary>
    /// Takes one number from the shared Random as the rock's own seed. Rocks with equal arguments
    /// thus still differ, while each can be rebuilt identically.
    /// </summary>
    static Rock ReadRock(WordReader words, Palette palette, Random random)
    {
        var rock = new Rock(words.Vector3(), words.Number(), words.Number(), random.Next())
        {
            Colors = (words.Color(palette), words.Color(palette), words.Color(palette)),
        };
        while (!words.AtEnd)
        {
            rock = words.Word() switch
            {
                "sides" => rock with { Sides = words.Integer(3, 32) },
                "taper" => rock with { Taper = words.Number() },
                _ => throw words.UnknownOption(),
            };
        }
        return rock;
    }

    /// <summary>
    /// The three colours are those of the slopes, the eaves and the ridge, in that order. Without
    /// options the ridge follows from the size: a width of 10 and a depth of 5 leave 10 - 0.8 * 5 =
    /// 6 metres.
    /// </summary>
    static Roof ReadRoof(WordReader words, Palette palette)
    {
        var roof = new Roof(words.Vector3(), words.Vector3(), words.Color(palette), words.Color(palette), words.Color(palette));
        while (!words.AtEnd)
        {
            roof = words.Word() switch
            {
                "sides" => roof with { Sides = words.Integer(4, 12), Ridge = 0 },
                "ridge" => roof with { Ridge = words.Number() },
                "lift" => roof with { Lift = words.Number() },
                "sag" => roof with { Sag = words.Number() },
                "trim" => roof with { Trim = words.Number() },
                "surface" => roof with { Surface = words.Choice<Surface>() },
                _ => throw words.UnknownOption(),
            };
        }
        return roof;
    }
}
