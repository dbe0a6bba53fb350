/*
 * Collects quads in one shared vertex array and hands them to a painter sorted by depth. Boxes,
 * glyphs and textures all end in Add, which clips a quad, transforms its corners and appends them
 * to the newest run or starts another. Depth, Tint, Matrix and Clip are read as each quad is
 * added, so they must be set before the drawing they affect. DrawTo sorts the runs, paints them
 * and empties the batch for the next use.
 */
using System.Numerics;

namespace Vorn.Engine;

/// <summary>Buffers a pass's quads so they can be sorted by depth. Positions are pixels from the upper left.</summary>
sealed class GuiBatch
{
    readonly GuiShapes shapes = new();
    readonly List<Run> runs = [];
    Vertex[] vertices = new Vertex[1024];
    /// <summary>
    /// Indices that depend only on a quad's position within its run, so all runs share them.
    /// </summary>
    int[] triangles = [];
    int count;

    public int Depth { get; set; }
    public Color Tint { get; set; }

    /// <summary>Transform applied to all vertices.</summary>
    public Matrix3x2 Matrix { get; set; }

    /// <summary>
    /// Applied before Matrix, so under a rotation the clip area turns with the drawing. Null means
    /// no clipping.
    /// </summary>
    public Rect? Clip { get; set; }

    /// <param name="uvRect">UV rectangle, origin at the lower left.</param>
    public void DrawTexture(Texture texture, Rect area, Rect uvRect, Color color) => Add(texture, area, uvRect, Tinted(color));

    /// <summary>Draws a filled rounded box, snapped to whole pixels.</summary>
    public void Box(Rect area, int radius, Color color)
    {
        var tinted = Tinted(color);
        var (left, top) = (MathF.Round(area.X), MathF.Round(area.Y));
        var (right, bottom) = (MathF.Round(area.Right), MathF.Round(area.Max.Y));
        // Corners may not overlap, so a 30 by 11 box asked for radius 8 gets 11 / 2 = 5.
        radius = Math.Min(radius, (int)Math.Min(right - left, bottom - top) / 2);
        var disc = GuiShapes.Disc(radius);
        if (radius <= 0)
        {
            Add(shapes.Texture, new Rect(left, top, right - left, bottom - top), disc, tinted);
            return;
        }
        // Nine-slice: the disc's quadrants form the corners, and its centre lines are stretched between them.
        ReadOnlySpan<float> x = [left, left + radius, right - radius, right];
        ReadOnlySpan<float> y = [top, top + radius, bottom - radius, bottom];
        ReadOnlySpan<float> u = [disc.X, disc.Center.X, disc.Center.X, disc.Right];
        // Starts at the disc's top because v runs upwards while y runs down. The repeated centre
        // gives the middle slices a zero-size UV range, which stretches without distortion.
        ReadOnlySpan<float> v = [disc.Top, disc.Center.Y, disc.Center.Y, disc.Y];
        for (var row = 0; row < 3; row++)
        {
            for (var column = 0; column < 3; column++)
            {
                var quad = Rect.Between(new Vector2(x[column], y[row]), new Vector2(x[column + 1], y[row + 1]));
                var uvRect = Rect.Between(new Vector2(u[column], v[row + 1]), new Vector2(u[column + 1], v[row]));
                Add(shapes.Texture, quad, uvRect, tinted);
            }
        }
    }

    /// <param name="origin">Screen position of the text's pivot. Glyphs are snapped to whole pixels.</param>
    public void Text(TextGenerator text, Vector2 origin, Color color)
    {
        var tinted = Tinted(color);
        // Needs at least one glyph, since the first is read before the loop.
        var glyphs = text.Vertices;
        // Glyph vertices are whole pixels apart, so snapping the first one snaps them all.
        var first = glyphs[0].Position;
        // With origin 10.3 and first glyph at 0.5, Round(10.8) - 0.5 = 10.5, which puts that glyph
        // at 11.
        var left = MathF.Round(origin.X + first.X) - first.X;
        var top = MathF.Round(origin.Y - first.Y) + first.Y;
        for (var i = 0; i < glyphs.Length; i += 4)
        {
            // Each glyph has four vertices; the first and third are opposite corners.
            var (from, to) = (glyphs[i], glyphs[i + 2]);
            var quad = Rect.Between(
                new Vector2(left + from.Position.X, top - from.Position.Y),
                new Vector2(left + to.Position.X, top - to.Position.Y));
            Add(text.Atlas!, quad, new Rect(from.Uv.X, to.Uv.Y, to.Uv.X - from.Uv.X, from.Uv.Y - to.Uv.Y), tinted);
        }
    }

    public void DrawTo(IPainter painter, int screenHeight)
    {
        // Greater depth first; submission order is kept within a depth.
        runs.Sort(static (a, b) => a.Depth != b.Depth ? b.Depth.CompareTo(a.Depth) : a.First.CompareTo(b.First));
        // Flips y to run upwards: at height 1080, y = 100 becomes 980.
        var toWorld = Matrix4x4.CreateScale(1, -1, 1) * Matrix4x4.CreateTranslation(0, screenHeight, 0);
        foreach (var run in runs)
        {
            // The span starts at the run's first vertex, so its indices count from 0.
            painter.Draw(vertices.AsSpan(run.First, run.Count), TrianglesFor(run.Count / 4), null, run.Texture, toWorld);
        }
        runs.Clear();
        count = 0;
    }

    Color32 Tinted(Color color) => new Color(color.R * Tint.R, color.G * Tint.G, color.B * Tint.B, color.A * Tint.A);

    void Add(Texture texture, Rect area, Rect uvRect, Color32 color)
    {
        if (color.A == 0 || area.Width <= 0 || area.Height <= 0) return;
        if (Clip is { } clip && !ClipQuad(clip, ref area, ref uvRect)) return;
        // Only the newest run may grow: its vertices end at count, and joining an older one would
        // change the drawing order.
        if (runs.Count > 0 && runs[^1] is var last && last.Depth == Depth && last.Texture == texture)
        {
            runs[^1] = last with { Count = last.Count + 4 };
        }
        else
        {
            runs.Add(new Run(Depth, texture, count, 4));
        }
        if (count + 4 > vertices.Length) Array.Resize(ref vertices, 2 * vertices.Length);
        // Corners go clockwise on screen from the upper left, the order that TrianglesFor relies
        // on.
        vertices[count++] = Corner(area.Min, new Vector2(uvRect.X, uvRect.Top), color);
        vertices[count++] = Corner(new Vector2(area.Right, area.Y), uvRect.Max, color);
        vertices[count++] = Corner(area.Max, new Vector2(uvRect.Right, uvRect.Y), color);
        vertices[count++] = Corner(new Vector2(area.X, area.Max.Y), uvRect.Min, color);
    }

    Vertex Corner(Vector2 quad, Vector2 uv, Color32 color) => new(new Vector3(Vector2.Transform(quad, Matrix), 0), uv, color);

    /// <summary>Clips a quad and its UVs. Returns false if nothing is left.</summary>
    static bool ClipQuad(Rect clip, ref Rect area, ref Rect uvRect)
    {
        var (min, max) = (Vector2.Max(clip.Min, area.Min), Vector2.Min(clip.Max, area.Max));
        if (min.X >= max.X || min.Y >= max.Y) return false;
        // The texture's y runs upwards.
        var scale = uvRect.Size / area.Size;
        // Cuts the UVs in proportion: if 25 of 100 pixels go at the bottom, a v range of 0 to 1
        // becomes 0.25 to 1.
        uvRect = Rect.Between(
            uvRect.Min + (scale * new Vector2(min.X - area.X, area.Max.Y - max.Y)),
            uvRect.Max - (scale * new Vector2(area.Right - max.X, min.Y - area.Y)));
        area = Rect.Between(min, max);
        return true;
    }

    ReadOnlySpan<int> TrianglesFor(int quads)
    {
        var existing = triangles.Length / 6;
        if (existing < quads)
        {
            // At least doubles, and fills only the new part; quad 1 gets 4, 5, 6, 4, 6, 7.
            Array.Resize(ref triangles, 6 * Math.Max(quads, 2 * existing));
            for (var quad = existing; quad < triangles.Length / 6; quad++)
            {
                var corner = 4 * quad;
                ReadOnlySpan<int> pair = [corner, corner + 1, corner + 2, corner, corner + 2, corner + 3];
                pair.CopyTo(triangles.AsSpan(6 * quad));
            }
        }
        return triangles.AsSpan(0, 6 * quads);
    }

    /// <summary>
    /// Consecutive quads with one depth and texture. First and Count are in vertices, four per
    /// quad.
    /// </summary>
    readonly record struct Run(int Depth, Texture Texture, int First, int Count);
}
