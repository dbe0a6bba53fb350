/*
 * Checks how TextGenerator turns a string into quads, lines and characters. Each case fills the
 * shared generator through Populate, which replaces the previous result, and then reads Vertices,
 * Lines, Characters or VisibleCount. Quad and Lines turn that state into short strings to compare.
 * The stage is held for the lifetime of the test class and disposed with it. Y points up, so later
 * lines have smaller Y values.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

/// <summary>
/// Uses box glyphs: at size 20 a Chinese character is 20 pixels wide, other characters are 10, and a line is 22 high. Quads have
/// 3 pixels of padding on each side.
/// </summary>
public sealed class TextGeneratorTests : IDisposable
{
    readonly Stage stage = new();
    readonly TextGenerator generator = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The default area is large enough that these short texts neither wrap nor get truncated
    /// unless a test passes a smaller size.
    /// </summary>
    static TextSettings Plain(float width = 1000, float height = 1000) => new(Font.BuiltIn, 20, new Vector2(width, height));

    /// <summary>Returns the left, top, right and bottom of a character's quad, and asserts that it is a rectangle.</summary>
    string Quad(int character)
    {
        // A character owns four consecutive vertices, clockwise from the top left, so opposite
        // corners 0 and 2 describe the whole rectangle.
        var quad = generator.Vertices.Slice(character * 4, 4);
        var (first, third) = (quad[0].Position, quad[2].Position);
        Assert.Equal(new Vector3(third.X, first.Y, 0), quad[1].Position);
        Assert.Equal(new Vector3(first.X, third.Y, 0), quad[3].Position);
        return FormattableString.Invariant($"{first.X} {first.Y} {third.X} {third.Y}");
    }

    IEnumerable<string> Lines(string text)
    {
        for (var i = 0; i < generator.Lines.Length; i++)
        {
            // A line stores only its start, so it ends where the next one starts. The last line
            // ends at VisibleCount, which leaves out truncated characters.
            var end = i + 1 < generator.Lines.Length ? generator.Lines[i + 1].Start : generator.VisibleCount;
            yield return text[generator.Lines[i].Start..end].Replace('\n', '¶');
        }
    }

    /// <summary>
    /// The pivot (0, 1) puts the origin at the top left. 中 advances 20, so with padding its quad
    /// runs from -3 to 23, and from 3 down to -25 (22 + 3). Tags, spaces, line breaks and the
    /// second half of a surrogate pair keep a zero-size quad at the current position, so quad
    /// indices match string indices.
    /// </summary>
    [Theory]
    [InlineData("中a", "-3 3 23 -25", "17 3 33 -25", "30 0 30 0")]
    [InlineData("<i>a</i>", "0 0 0 0", "0 0 0 0", "0 0 0 0", "-3 3 13 -25",
        "10 0 10 0", "10 0 10 0", "10 0 10 0", "10 0 10 0", "10 0 10 0")]
    [InlineData("a b\n中", "-3 3 13 -25", "10 0 10 0", "17 3 33 -25", "30 0 30 0", "-3 -19 23 -47", "20 -22 20 -22")]
    [InlineData("\U0001F600a\u0301", "-3 3 13 -25", "10 0 10 0", "7 3 23 -25", "17 3 33 -25", "30 0 30 0")]
    [InlineData("", "0 0 0 0")]
    public void One_quad_is_generated_per_character_plus_a_terminator(string text, params string[] quads)
    {
        generator.Populate(text, Plain() with { Pivot = new Vector2(0, 1) });
        Assert.Equal((text.Length + 1) * 4, generator.Vertices.Length);
        Assert.Equal(quads, Enumerable.Range(0, text.Length + 1).Select(Quad));
    }

    /// <summary>
    /// Closing punctuation may not start a line and opening punctuation may not end one. At width
    /// 60, 勇者《 would fit exactly, but 《 moves down with 大. Spaces before a wrap take no room: "the
    /// old " fits in 70 although it has eight characters. A word too long for a line is split, and
    /// a line holds at least one character even when that is too wide.
    /// </summary>
    [Theory]
    [InlineData("勇者大陆", 50, "勇者", "大陆")]
    [InlineData("勇者，大陆", 40, "勇", "者，", "大陆")]
    [InlineData("大勇者<b>。</b>」陆", 80, "大勇", "者<b>。</b>」陆")]
    [InlineData("勇者《大陆》", 60, "勇者", "《大", "陆》")]
    [InlineData("勇者,大", 40, "勇", "者,", "大")]
    [InlineData("！！！", 40, "！！", "！")]
    [InlineData("the old city", 70, "the old ", "city")]
    [InlineData("the old    city", 70, "the old    ", "city")]
    [InlineData("在old城里", 50, "在old", "城里")]
    [InlineData("ab勇cd", 30, "ab", "勇", "cd")]
    [InlineData("abcdefgh", 35, "abc", "def", "gh")]
    [InlineData("a\n\nb\n", 100, "a¶", "¶", "b¶", "")]
    [InlineData("勇<color=red>者</color>大陆", 40, "勇<color=red>者</color>", "大陆")]
    [InlineData("中", 5, "中")]
    public void Lines_break_between_words_and_Chinese_characters_but_not_at_punctuation(
        string text, float width, params string[] lines)
    {
        generator.Populate(text, Plain(width));
        Assert.Equal(lines, Lines(text));
        // Without wrapping only line breaks start a new line, so the width no longer matters.
        generator.Populate(text, Plain(width) with { Wrap = false });
        Assert.Equal(text.Split('\n').Length, generator.Lines.Length);
    }

    /// <summary>
    /// The widest line is 40 and two lines are 44 high, which leaves 60 and 56 free in a 100 x 100
    /// area. Centring uses half of that: 30 across, 28 down. The second line starts at index 3,
    /// after two characters and the line break.
    /// </summary>
    [Theory]
    [InlineData(TextAnchor.UpperLeft, 0, 0)]
    [InlineData(TextAnchor.UpperCenter, 30, 0)]
    [InlineData(TextAnchor.MiddleRight, 60, -28)]
    [InlineData(TextAnchor.LowerCenter, 30, -56)]
    public void Text_is_aligned_to_its_anchor(TextAnchor anchor, float left, float top)
    {
        generator.Populate("勇者\nab", Plain(100, 100) with { Anchor = anchor, Pivot = new Vector2(0, 1) });
        Assert.Equal(new TextCharacter(new Vector2(left, top), 20), generator.Characters[0]);
        Assert.Equal([new TextLine(0, top, 22), new TextLine(3, top - 22, 22)], generator.Lines.ToArray());
    }

    [Fact]
    public void Spaces_at_a_line_wrap_do_not_affect_alignment()
    {
        // The three spaces at the wrap are ignored, so "ab" starts at 30 - 20 = 10. The space that
        // ends the text does count, so "cd " fills all 30 and starts at 0.
        generator.Populate("ab   cd ", Plain(30) with { Anchor = TextAnchor.UpperRight });
        Assert.Equal((10, 0), (generator.Characters[0].Position.X, generator.Characters[5].Position.X));
    }

    [Fact]
    public void Vertices_are_relative_to_the_pivot_and_whole_pixels_apart()
    {
        // Centring leaves 6.5 pixels at the left and 1.5 at the top, which become 6 and 2. The
        // text then starts at -16.5 + 6 = -10.5, and padding moves the quad to -13.5.
        generator.Populate("ab", Plain(33, 25) with { Anchor = TextAnchor.MiddleCenter, Pivot = new Vector2(0.5f) });
        Assert.Equal(new Rect(-16.5f, -12.5f, 33, 25), generator.Area);
        Assert.Equal("-13.5 13.5 2.5 -14.5", Quad(0));
        Assert.Equal("-3.5 13.5 12.5 -14.5", Quad(1));
    }

    [Fact]
    public void Lines_that_do_not_fit_are_truncated_unless_overflow_is_allowed()
    {
        const string Text = "勇者大陆勇者";
        // Two characters fit per line, so the text needs three lines, or 66 pixels. Only two fit
        // in 50. Hidden characters collapse to zero size at the end of the last visible line, at X
        // 40 and Y 50 - 22 = 28.
        generator.Populate(Text, Plain(40, 50));
        Assert.Equal((2, 4), (generator.Lines.Length, generator.VisibleCount));
        Assert.Equal("40 28 40 28", Quad(5));
        Assert.Equal(0, generator.Characters[5].Width);

        generator.Populate(Text, Plain(40, 50) with { Truncate = false });
        Assert.Equal((3, 6), (generator.Lines.Length, generator.VisibleCount));

        // The first line stays even when the area is lower than one line.
        generator.Populate(Text, Plain(40, 10));
        Assert.Equal((1, 2), (generator.Lines.Length, generator.VisibleCount));
    }
}
