/*
 * Checks how a font picks a typeface for each character and keeps its glyphs in an atlas texture.
 * Fake typefaces draw simple boxes and write every lookup, drawing and closing to one shared call
 * list, so tests can compare the exact sequence. Log output goes to a second list. Text generators
 * then turn strings into quads, whose texture coordinates are checked against the atlas pixels.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class FontTests : IDisposable
{
    readonly Typefaces typefaces = new();
    readonly List<LogEntry> lines = [];
    readonly App app;

    public FontTests() => app = new App(new AppSetup { Typefaces = typefaces, Echo = lines.Add });

    public void Dispose() => app.Dispose();

    /// <summary>The default typeface has Latin letters and 中; a fallback has the other Chinese characters.</summary>
    sealed class Typefaces : ITypefaces
    {
        public List<string> Calls { get; } = [];
        public bool Empty { get; set; }

        /// <summary>
        /// Setting Empty makes the default typeface disappear, as on a machine without fonts.
        /// </summary>
        public IGlyphSource? Default => Empty ? null : new Typeface("default", codePoint => codePoint is < 0x250 or '中', Calls);

        public IGlyphSource? Read(byte[] file) =>
            file.Length == 0 ? null : new Typeface("file", codePoint => codePoint == 'x', Calls);

        /// <summary>
        /// Records the lookup even when it finds nothing. The typeface returned covers all wide
        /// characters, so a single lookup for 勇 can serve 者 as well.
        /// </summary>
        public IGlyphSource? FindFor(int codePoint)
        {
            Calls.Add($"find {char.ConvertFromUtf32(codePoint)}");
            return Characters.IsWide(codePoint) ? new Typeface("found", Characters.IsWide, Calls) : null;
        }
    }

    sealed class Typeface(string name, Func<int, bool> has, List<string> calls) : IGlyphSource
    {
        static readonly BoxTypefaces Boxes = new();

        public bool Has(int codePoint) => has(codePoint);

        public GlyphShape Measure(in GlyphRequest glyph) => Boxes.Measure(glyph);

        public void Draw(in GlyphRequest glyph, in GlyphShape shape, Span<byte> pixels, int stride)
        {
            // A glyph can be drawn at several quarter offsets; logging just the first keeps one
            // entry per glyph.
            if (glyph.Quarter == 0) calls.Add($"{name} {char.ConvertFromUtf32(glyph.CodePoint)}");
            Boxes.Draw(glyph, shape, pixels, stride);
        }

        public void Dispose() => calls.Add($"{name} closed");
    }

    /// <summary>
    /// Returns consecutive characters, so different start values give sets of glyphs that do not
    /// overlap. The cast to char limits the range to code points below 0x10000.
    /// </summary>
    static string Chinese(int count, int from = 0x5000) =>
        string.Concat(Enumerable.Range(from, count).Select(code => (char)code));

    [Fact]
    public void Missing_characters_come_from_fallback_typefaces()
    {
        var font = Font.Read([1]);
        font.Request("xa勇者勇\u20AC", 20);
        // The order of search is the font's own file, the default typeface, then a lookup. 者
        // reuses the typeface found for 勇, the second 勇 is already in the atlas, and the euro sign
        // is looked up without success and so not drawn.
        Assert.Equal(["file x", "default a", "find 勇", "found 勇", "found 者", "find €"], typefaces.Calls);
        // The line break is left out although the default typeface claims it, and the euro sign
        // because no typeface has it.
        Assert.Equal("xa勇", string.Concat("xa勇€\n".EnumerateRunes().Where(font.Has)));
        font.Destroy();
        Assert.Equal("file closed", typefaces.Calls[^1]);
    }

    [Theory]
    [InlineData(true, "No font is installed")]
    [InlineData(false, "Font 'fnt_main' is not a valid font file")]
    public void Missing_typeface_is_logged_once_and_text_is_still_laid_out(bool empty, string message)
    {
        typefaces.Empty = empty;
        var font = empty ? Font.BuiltIn : Font.Read([]);
        font.Name = "fnt_main";
        var generator = new TextGenerator();
        generator.Populate("ab", new TextSettings(font, 20, new Vector2(100)));
        generator.Populate("bc勇", new TextSettings(font, 30, new Vector2(100)));
        // Without any typeface, Latin letters still take half the font size and wide characters
        // all of it: 15 + 15 + 30 = 60.
        Assert.Equal(60, generator.PreferredWidth("bc勇", new TextSettings(font, 30, default)));
        Assert.StartsWith(message, Assert.Single(lines).Text);
    }

    [Fact]
    public void Only_atlas_rows_with_new_glyphs_are_uploaded()
    {
        var font = Font.BuiltIn;
        font.Request("中", 20);
        // A new atlas has to be uploaded whole, so its changed rows start out as the full height.
        Assert.Equal((0, font.Atlas.Height), font.Atlas.ChangedRows);
        font.Atlas.ClearChangedRows();
        font.Request("中a", 20);
        var (from, to) = font.Atlas.ChangedRows;
        // 中 is already present, so the changed rows span just the new letter, at most 20 of them
        // at this size.
        Assert.InRange(to - from, 1, 20);
        font.Atlas.ClearChangedRows();
        font.Request("中a", 20);
        Assert.Equal(default, font.Atlas.ChangedRows);
    }

    /// <summary>Checks that each quad maps to a box glyph in the atlas: an opaque outline inside a transparent margin.</summary>
    static void AssertShowsBoxes(TextGenerator generator, int length)
    {
        var atlas = generator.Atlas!;
        Assert.Equal(0, atlas.Pixels[0]);
        for (var i = 0; i < length; i++)
        {
            // Every character owns four vertices; the fourth holds the lower texture corner and
            // the second the upper one.
            var (min, max) = (generator.Vertices[(i * 4) + 3].Uv, generator.Vertices[(i * 4) + 1].Uv);
            var (left, bottom) = ((int)MathF.Round(min.X * atlas.Width), (int)MathF.Round(min.Y * atlas.Height));
            var (right, top) = ((int)MathF.Round(max.X * atlas.Width), (int)MathF.Round(max.Y * atlas.Height));
            var covered = 0;
            for (var y = bottom; y < top; y++)
            {
                for (var x = left; x < right; x++)
                {
                    if (atlas.Pixels[(y * atlas.Width) + x] == 0) continue;
                    covered++;
                    // At least three columns on either side stay transparent, so neighbouring
                    // glyphs cannot bleed in. The count below is 396 for the two long edges plus
                    // 296 for the short ones without their corners, 692 in total.
                    Assert.InRange(x, left + 3, right - 4);
                }
            }
            // An outline of 198 x 150 pixels.
            Assert.Equal((2 * 198) + (2 * 148), covered);
        }
    }

    [Fact]
    public void Text_stays_correct_when_the_atlas_texture_is_replaced()
    {
        var rebuilt = new List<int>();
        Font.Rebuilt += font => rebuilt.Add(font.Atlas.Width);
        var settings = new TextSettings(Font.BuiltIn, 200, new Vector2(100000));
        var (early, late) = (new TextGenerator(), new TextGenerator());
        early.Populate("中勇", settings);
        var first = Font.BuiltIn.Atlas;

        late.Populate(Chinese(30), settings);
        Assert.Equal([2048], rebuilt);
        // The early text was laid out before the atlas was replaced and must still show its
        // glyphs. Populating it again with equal text and settings has to move it to the new
        // texture instead of reusing the old layout.
        AssertShowsBoxes(early, 2);
        AssertShowsBoxes(late, 30);
        early.Populate("中勇", settings);
        Assert.NotSame(first, early.Atlas);
        AssertShowsBoxes(early, 2);

        // More glyphs than the largest atlas holds: the oldest are evicted.
        Font.BuiltIn.Request(Chinese(300, from: 0x6000), 200);
        Font.BuiltIn.Request(Chinese(30, from: 0x6200), 200);
        app.Step();
        Assert.False(first.Exists());
        late.Populate(Chinese(40, from: 0x7000), settings);
        AssertShowsBoxes(late, 40);
        // These two belong to the 300 characters requested earlier. They must show correctly
        // whether or not they were evicted in between.
        early.Populate(Chinese(2, from: 0x6120), settings);
        AssertShowsBoxes(early, 2);
        // The last rebuild keeps the width of 4096: at the largest size, room is made by eviction
        // and not by growth.
        Assert.Equal([2048, 4096, 4096], rebuilt);
        Assert.Empty(lines);
    }
}
