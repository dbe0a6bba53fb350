using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Reads a "tube" statement. Its options follow the keyword, and each child is a ring:
/// "x y z radius [radius] [colour | ~colour] [bone]". Colour and bone hold until changed.
/// </summary>
static class TubeSyntax
{
    /// <param name="readOption">Reads an option that only the caller knows; returns false for an unknown one.</param>
    /// <param name="findBone">Null for a tube that is not skinned.</param>
    public static Tube Read(
        Statement statement, Palette palette, Func<string, WordReader, bool>? readOption = null,
        Func<string, int?>? findBone = null)
    {
        var tube = new Tube(ReadRings(statement, palette, findBone));
        for (var words = statement.Arguments(); !words.AtEnd;)
        {
            tube = words.Word() switch
            {
                "sides" => tube with { Sides = words.Integer(2, 128) },
                "steps" => tube with { Steps = words.Integer(1, 32) },
                "side" => tube with { SideAxis = words.Vector3() },
                "facing" => tube with { RingNormal = words.Vector3() },
                "folds" => tube with { Folds = (words.Integer(1, 64), words.Number()) },
                "open" => tube with { Opening = words.Number() },
                "outline" => tube with { Outline = words.Number() },
                var option => readOption?.Invoke(option, words) == true ? tube : throw words.UnknownOption(),
            };
        }
        return tube;
    }

    static List<Ring> ReadRings(Statement statement, Palette palette, Func<string, int?>? findBone)
    {
        if (statement.Children.Count < 2) throw statement.Error("A tube needs at least two rings.");
        var rings = new List<Ring>();
        var ring = new Ring(default, default, Color.White);
        foreach (var words in statement.Children.Select(static child => child.Words()))
        {
            var (center, radius) = (words.Vector3(), words.Number());
            ring = ring with { Center = center, Radius = new(radius, words.NumberOr(radius)), Fades = false };
            while (!words.AtEnd)
            {
                var word = words.Word();
                var fades = word.StartsWith('~');
                if (findBone?.Invoke(word) is { } bone) ring = ring with { Bone = bone };
                else if (palette.Find(word.TrimStart('~')) is { } color) ring = ring with { Color = color, Fades = fades };
                else throw words.Error($"Unknown colour{(findBone == null ? "" : " or bone")} '{word}'.");
            }
            if (findBone != null && ring.Bone == null) throw words.Error("The first ring needs a bone.");
            rings.Add(ring);
        }
        return rings;
    }
}
