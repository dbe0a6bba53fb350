/*
 * Checks the tags that style parts of a text, and the parser for the colours they name. A
 * generator lays out the marked-up string and keeps one entry per source character, so tests look
 * characters up by their index in the source. Characters that belong to a recognised tag have no
 * width, while unrecognised tags remain visible text.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class MarkupTests : IDisposable
{
    readonly Stage stage = new();
    readonly TextGenerator generator = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The half-transparent base colour shows whether its alpha survives when a tag sets another
    /// colour.
    /// </summary>
    TextSettings Settings(bool markup = true) =>
        new(Font.BuiltIn, 20, new Vector2(1000)) { Markup = markup, Color = new Color(0, 0, 0, 0.5f) };

    /// <summary>
    /// A closing tag pairs with the nearest open tag of its name. In &lt;b&gt;a&lt;b&gt;b&lt;/b&gt;
    /// the first &lt;b&gt; therefore stays as text, and in &lt;b&gt;&lt;i&gt;a&lt;/b&gt;&lt;/i&gt;
    /// the pair of b tags leaves both i tags unmatched.
    /// </summary>
    [Theory]
    [InlineData("<b>a</b>", "a")]
    [InlineData("<b><i>a</i></b><size=30>b</size>", "ab")]
    [InlineData("a < b > c", "a < b > c")]
    [InlineData("<b>a", "<b>a")]
    [InlineData("a</b>", "a</b>")]
    [InlineData("<b>a<b>b</b>", "<b>ab")]
    [InlineData("<b><i>a</b></i>", "<i>a</i>")]
    [InlineData("<u>a</u><b=1>b</b>", "<u>a</u><b=1>b</b>")]
    [InlineData("<size=big>a</size><size=-3>b</size>", "<size=big>a</size><size=-3>b</size>")]
    [InlineData("<color=#12>c</color>", "<color=#12>c</color>")]
    [InlineData("<<b>a</b>>", "<a>")]
    public void Only_matched_tags_are_parsed_as_markup(string text, string shown)
    {
        generator.Populate(text, Settings());
        var seen = text.Where((_, i) => generator.Characters[i].Width > 0);
        Assert.Equal(shown, string.Concat(seen));

        generator.Populate(text, Settings(markup: false));
        Assert.All(generator.Characters.ToArray(), character => Assert.True(character.Width > 0));
    }

    // In quadratic time, reading such a text would take more than an hour.
    [Theory]
    [InlineData("<b>", "</i>")]
    [InlineData("<", ">")]
    public void A_huge_text_is_read_in_linear_time_and_laid_out_up_to_a_limit(string start, string end)
    {
        // None of the four million pieces finds a partner, which is the worst case for a parser
        // that searches back for an opening tag.
        var text = string.Concat(Enumerable.Repeat(start, 2_000_000).Concat(Enumerable.Repeat(end, 2_000_000)));
        var markup = new Markup();
        markup.Read(text);
        Assert.Empty(markup.Tags);

        generator.Populate(text, Settings());
        // The layout stops at a limit instead of covering millions of characters, and measuring
        // and counting lines must be bounded as well.
        Assert.InRange(generator.Characters.Length, 10_000, 100_000);
        Assert.InRange(generator.PreferredWidth(text, Settings()), 0, 1_000_000);
        Assert.InRange(generator.CountLines(text, Settings()), 1, 100_000);
    }

    [Fact]
    public void Tags_set_colour_and_size_until_they_close()
    {
        generator.Populate("a<color='#f80'>b<color=cyan>c</color>d</color><size=40>e</size>f", Settings());
        Color32 black = new(0, 0, 0, 128), orange = new(255, 136, 0, 128), cyan = new(0, 255, 255, 128);
        // The indexes count tag characters too: <color='#f80'> fills 1 to 14, so "b" is at 15.
        // Closing the inner colour brings orange back for "d", and the tags' opaque colours take
        // the base alpha of 128.
        foreach (var (index, color, width) in new[]
            { (0, black, 10f), (15, orange, 10), (28, cyan, 10), (37, orange, 10), (55, black, 20), (63, black, 10) })
        {
            Assert.Equal(color, generator.Vertices[index * 4].Color);
            Assert.Equal(width, generator.Characters[index].Width);
        }
        // The largest character sets the line height, and all characters share one baseline.
        Assert.Equal(44, generator.Lines[0].Height);
        // The bottom edge lies 8 below the baseline at size 40 and 4 below it at size 20, so
        // adding these back must give the same height.
        Assert.Equal(generator.Vertices[(55 * 4) + 2].Position.Y + 8, generator.Vertices[2].Position.Y + 4);
    }

    /// <summary>
    /// In the short forms each digit is doubled, so #f80 becomes ff, 88, 00, or 255, 136, 0. Alpha
    /// is 255 unless given, and names ignore case.
    /// </summary>
    [Theory]
    [InlineData("#f80", 255, 136, 0, 255)]
    [InlineData("#f808", 255, 136, 0, 136)]
    [InlineData("#32DE52", 50, 222, 82, 255)]
    [InlineData("#FFFFFF99", 255, 255, 255, 153)]
    [InlineData("Yellow", 255, 255, 0, 255)]
    [InlineData("green", 0, 128, 0, 255)]
    [InlineData("darkslategrey", 47, 79, 79, 255)]
    public void HTML_colours_are_parsed(string text, byte r, byte g, byte b, byte a)
    {
        Assert.True(HtmlColor.TryParse(text, out var color));
        Assert.Equal(new Color32(r, g, b, a), color);
    }

    /// <summary>
    /// The cases with a space or a minus sign have a valid length, so they must fail on the
    /// character itself, which a lenient number parser might accept.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("#")]
    [InlineData("#12345")]
    [InlineData("#ggg")]
    [InlineData("# 12")]
    [InlineData("#-12")]
    [InlineData("fcf7f6")]
    [InlineData("ButtonFace")]
    public void Invalid_colour_is_rejected(string text) => Assert.False(HtmlColor.TryParse(text, out _));
}
