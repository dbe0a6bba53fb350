using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class FontTests : IDisposable
{
    readonly Typefaces typefaces = new();
    readonly List<LogEntry> lines = [];
    readonly App app;

    public FontTests() => app = new App(new AppSetup { Typefaces = typefaces, Echo = lines.Add });

    public void Dispose() => app.Dispose();

    /// <summary>The machine's own typeface has Latin letters and 中, another one the rest of Chinese.</summary>
    sealed class Typefaces : ITypefaces
    {
        public List<string> Asked { get; } = [];
        public bool Empty { get; set; }

        public IGlyphSource? Default => Empty ? null : new Typeface("default", codePoint => codePoint is < 0x250 or '中', Asked);

        public IGlyphSource? Read(byte[] file) =>
            file.Length == 0 ? null : new Typeface("file", codePoint => codePoint == 'x', Asked);

        public IGlyphSource? FindFor(int codePoint)
        {
            Asked.Add($"find {char.ConvertFromUtf32(codePoint)}");
            return Characters.IsWide(codePoint) ? new Typeface("found", Characters.IsWide, Asked) : null;
        }
    }

    sealed class Typeface(string name, Func<int, bool> has, List<string> asked) : IGlyphSource
    {
        static readonly BoxTypefaces Boxes = new();

        public bool Has(int codePoint) => has(codePoint);

        public GlyphShape Measure(in GlyphRequest glyph) => Boxes.Measure(glyph);

        public void Draw(in GlyphRequest glyph, in GlyphShape shape, Span<byte> pixels, int stride)
        {
            if (glyph.Quarter == 0) asked.Add($"{name} {char.ConvertFromUtf32(glyph.CodePoint)}");
            Boxes.Draw(glyph, shape, pixels, stride);
        }

        public void Dispose() => asked.Add($"{name} closed");
    }

    static string Chinese(int count, int from = 0x5000) =>
        string.Concat(Enumerable.Range(from, count).Select(code => (char)code));

    [Fact]
    public void Characters_that_a_typeface_lacks_come_from_others()
    {
        var font = Font.Read([1]);
        font.Request("xa勇者勇\u20AC", 20);
        Assert.Equal(["file x", "default a", "find 勇", "found 勇", "found 者", "find €"], typefaces.Asked);
        Assert.True(font.Has('x') && font.Has('a') && font.Has('勇'));
        Assert.False(font.Has('€') || font.Has('\n') || font.Has('\uD83D'));
        font.Destroy();
        Assert.Equal("file closed", typefaces.Asked[^1]);
    }

    [Theory]
    [InlineData(true, "This machine has no typeface")]
    [InlineData(false, "Font 'fnt_main' is no typeface")]
    public void A_missing_typeface_is_told_once_and_texts_are_laid_out(bool empty, string message)
    {
        typefaces.Empty = empty;
        var font = empty ? Font.BuiltIn : Font.Read([]);
        font.Name = "fnt_main";
        var generator = new TextGenerator();
        generator.Populate("ab", new TextSettings(font, 20, new Vector2(100)));
        generator.Populate("bc勇", new TextSettings(font, 30, new Vector2(100)));
        Assert.Equal(60, generator.PreferredWidth("bc勇", new TextSettings(font, 30, default)));
        Assert.StartsWith(message, Assert.Single(lines).Text);
    }

    [Fact]
    public void Only_rows_with_new_glyphs_are_handed_on()
    {
        var font = Font.BuiltIn;
        font.Request("中", 20);
        Assert.Equal((0, font.Atlas.Height), font.Atlas.ChangedRows);
        font.Atlas.TakeChanges();
        font.Request("中a", 20);
        var (from, to) = font.Atlas.ChangedRows;
        Assert.InRange(to - from, 1, 20);
        font.Atlas.TakeChanges();
        font.Request("中a", 20);
        Assert.Equal(default, font.Atlas.ChangedRows);
    }

    /// <summary>Each row holds the pixels around a glyph that its quad shows: a frame of full ones in a clear margin.</summary>
    static void AssertShowsBoxes(TextGenerator generator, int length)
    {
        var atlas = generator.Atlas!;
        Assert.Equal(0, atlas.Pixels[0]);
        for (var i = 0; i < length; i++)
        {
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
                    Assert.InRange(x, left + 3, right - 4);
                }
            }
            // A frame of 198 by 150 pixels.
            Assert.Equal((2 * 198) + (2 * 148), covered);
        }
    }

    [Fact]
    public void Texts_stay_right_when_the_texture_is_exchanged()
    {
        var rebuilt = new List<int>();
        Font.Rebuilt += font => rebuilt.Add(font.Atlas.Width);
        var settings = new TextSettings(Font.BuiltIn, 200, new Vector2(100000));
        var (early, late) = (new TextGenerator(), new TextGenerator());
        early.Populate("中勇", settings);
        var first = Font.BuiltIn.Atlas;

        late.Populate(Chinese(30), settings);
        Assert.Equal([2048], rebuilt);
        AssertShowsBoxes(early, 2);
        AssertShowsBoxes(late, 30);
        early.Populate("中勇", settings);
        Assert.NotSame(first, early.Atlas);
        AssertShowsBoxes(early, 2);

        // More than the greatest texture holds: what came first makes room.
        Font.BuiltIn.Request(Chinese(300, from: 0x6000), 200);
        Font.BuiltIn.Request(Chinese(30, from: 0x6200), 200);
        app.Step();
        Assert.False(first.Exists());
        late.Populate(Chinese(40, from: 0x7000), settings);
        AssertShowsBoxes(late, 40);
        early.Populate(Chinese(2, from: 0x6120), settings);
        AssertShowsBoxes(early, 2);
        Assert.Equal([2048, 4096, 4096], rebuilt);
        Assert.Empty(lines);
    }
}
