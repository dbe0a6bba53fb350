/*
 * Checks the Text component: the triangles it builds, its preferred size, pixel snapping and its
 * reaction to font atlas changes. Most tests create a Probe through Add, change its properties and
 * call Build, which runs Populate directly without stepping a frame. Probe also counts how often
 * its vertices are marked dirty. The snapping test draws through a canvas instead, and the
 * allocation test uses a TextGenerator on its own.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

public sealed class TextTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Gives the tests access to Populate and counts calls that mark the vertices dirty. Setting
    /// properties may raise the count too, so tests compare it with an earlier value instead of
    /// zero.
    /// </summary>
    sealed class Probe : Text
    {
        readonly Geometry geometry = new();

        public int Dirty { get; private set; }

        public override void MarkVerticesDirty()
        {
            Dirty++;
            base.MarkVerticesDirty();
        }

        /// <summary>Returns the positions of all triangle vertices, in order.</summary>
        public string Build()
        {
            geometry.Clear();
            Populate(geometry);
            // Looks up each triangle index, so a quad gives six positions and its shared corners
            // appear twice.
            var corners = geometry.Triangles.ToArray().Select(index => geometry.Vertices[index]);
            return string.Join(" ", corners.Select(static corner =>
                FormattableString.Invariant($"{corner.Position.X},{corner.Position.Y}")));
        }
    }

    Probe Add(string content, float width = 100, float height = 22)
    {
        var text = stage.World.Create("text").Add<Probe>();
        text.Font = Font.BuiltIn;
        text.Size = 20;
        text.Content = content;
        text.Transform.Rect!.SizeDelta = new Vector2(width, height);
        // With a zero pivot the rectangle starts at the local origin, so a 22 high line has its
        // top at 22 and its padded quad reaches 25.
        text.Transform.Rect.Pivot = Vector2.Zero;
        return text;
    }

    [Fact]
    public void Text_draws_two_triangles_per_glyph_and_none_for_markup()
    {
        // The tags and the space have no visible quad and add no triangles. The space still
        // advances by 10, so "a" starts at 20 + 10 = 30 and its padded quad at 27.
        var text = Add("<b>中</b> a");
        Assert.Equal("-3,25 23,25 23,-3 23,-3 -3,-3 -3,25 27,25 43,25 43,-3 43,-3 27,-3 27,25", text.Build());
        text.Font = null;
        Assert.Equal("", text.Build());
        Assert.Equal(0, text.PreferredWidth);
    }

    /// <summary>
    /// The text origin is rounded to whole pixels before drawing. X 10.25 becomes 10, less 3
    /// padding gives 7. Y 20.75 becomes 21, plus 22 and 3 gives 46.
    /// </summary>
    [Fact]
    public void Text_snaps_to_screen_pixels_at_any_position()
    {
        var text = Add("中");
        text.Transform.SetParent(stage.World.Create("canvas").Add<Canvas>().Transform);
        Vector2 Move(float x, float y)
        {
            text.Transform.Position = new Vector3(x, y, 0);
            stage.Step();
            var painter = new RecordingPainter();
            stage.App.Canvases.Draw(null, painter);
            return painter.Vertices.First().Position.Xy();
        }

        Assert.Equal(new Vector2(7, 46), Move(10.25f, 20.75f));
        Assert.Equal(new Vector2(8, 45), Move(10.75f, 20.25f));
    }

    /// <summary>
    /// At two pixels per unit the 3 pixel padding is only 1.5 units, so the quad runs from -1.5 to
    /// 21.5. The preferred size stays in units and does not grow.
    /// </summary>
    [Fact]
    public void Scaled_text_uses_larger_glyphs_at_the_same_position()
    {
        var text = Add("中");
        text.Transform.LocalScale = new Vector3(2);
        text.PixelsPerUnit = 2;
        Assert.StartsWith("-1.5,23.5 21.5,23.5 ", text.Build());
        Assert.Equal((20, 22), (text.PreferredWidth, text.PreferredHeight));
        text.Content = "中<size=10>中</size>";
        Assert.Equal(30, text.PreferredWidth);
    }

    /// <summary>
    /// The preferred width ignores wrapping, while the preferred height depends on the current
    /// width. Line spacing applies between lines but not after the last one, so three lines need 33
    /// + 33 + 22.
    /// </summary>
    [Fact]
    public void Preferred_size_updates_immediately()
    {
        var text = Add("勇者大陆");
        Assert.Equal((80, 22), (text.PreferredWidth, text.PreferredHeight));
        text.Transform.Rect!.SetWidth(40);
        Assert.Equal((80, 44), (text.PreferredWidth, text.PreferredHeight));
        text.LineSpacing = 1.5f;
        text.Content = "勇者大陆勇者";
        Assert.Equal((120, 33 + 33 + 22), (text.PreferredWidth, text.PreferredHeight));
        text.Wrap = false;
        Assert.Equal((120, 22), (text.PreferredWidth, text.PreferredHeight));
    }

    [Fact]
    public void Text_is_rebuilt_when_the_font_atlas_changes()
    {
        var (text, hidden, busy) = (Add("中"), Add("中"), Add("中"));
        // The first build ties each text to the current atlas, so the stale texture can be told
        // apart below.
        foreach (var each in new[] { text, hidden, busy }) each.Build();
        hidden.Object.Active = false;
        busy.IgnoresFont = true;
        // Taken after the setup changes, so that only marks caused by the font are counted.
        int[] before = [text.Dirty, hidden.Dirty, busy.Dirty];

        // These large glyphs make the font replace its atlas. Only the active text that listens to
        // the font is marked, and it keeps the old texture until it is built again.
        Font.BuiltIn.Request("一二三四五六七八九十百千万亿零甲乙丙丁", 200);
        Assert.Equal([before[0] + 1, before[1], before[2]], [text.Dirty, hidden.Dirty, busy.Dirty]);
        Assert.NotSame(Font.BuiltIn.Atlas, text.MainTexture);
        text.Build();
        Assert.Same(Font.BuiltIn.Atlas, text.MainTexture);

        // Activation marks the text dirty by itself, which makes up for the atlas change it
        // missed. RebuildTexts then adds the second mark.
        hidden.Object.Active = true;
        Assert.Equal(before[1] + 1, hidden.Dirty);
        Font.BuiltIn.RebuildTexts();
        Assert.Equal([before[0] + 2, before[1] + 2, before[2]], [text.Dirty, hidden.Dirty, busy.Dirty]);
    }

    [Fact]
    public void Changing_text_does_not_allocate_once_its_glyphs_are_cached()
    {
        var generator = new TextGenerator();
        var settings = new TextSettings(Font.BuiltIn, 20, new Vector2(60, 100)) { Anchor = TextAnchor.MiddleCenter };
        string[] texts = ["攻击力 <color=#ff8800>+128</color>", "Level 60", "勇者大陆\n欢迎"];
        // Warm-up rounds let glyphs and buffers reach their final size, so the measured round
        // shows only repeated costs.
        for (var round = 0; round < 3; round++) Populate();
        var before = GC.GetAllocatedBytesForCurrentThread();
        Populate();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        // Called directly and not through a delegate, so the helper adds no allocation to the
        // measurement.
        void Populate()
        {
            foreach (var text in texts)
            {
                generator.Populate(text, settings);
                generator.PreferredHeight(text, settings);
            }
        }
    }
}
