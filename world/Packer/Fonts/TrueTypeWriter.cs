/*
 * Builds a font file in memory from a sorted map of characters to outlines. Write puts an empty
 * glyph before the others and derives the tables from that one array, so a glyph's index means the
 * same in each of them. Assemble then places a directory in front of the padded tables. Numbers
 * pass through Int16s, which writes them big-endian, as the format demands.
 */
using System.Buffers.Binary;
using System.Numerics;
using System.Text;

namespace Vorn.Packing;

/// <summary>A glyph in font units. Its contours are clockwise polygons, which may overlap.</summary>
sealed record GlyphOutline(int Advance, Vector2[][] Contours)
{
    /// <summary>
    /// Rounding the points before the bounds and steps are taken keeps both whole, so the steps add
    /// up to the exact positions. This is computed at construction, so a "with" copy that changes
    /// Contours would keep the old points.
    /// </summary>
    public Vector2[] Points { get; } = [.. Contours.SelectMany(static contour => contour).Select(Vector2.Round)];

    /// <summary>
    /// A glyph without strokes, such as a space, has no points, and Aggregate would throw on an
    /// empty sequence.
    /// </summary>
    public Vector2 Min => Points.Length == 0 ? Vector2.Zero : Points.Aggregate(Vector2.Min);

    public Vector2 Max => Points.Length == 0 ? Vector2.Zero : Points.Aggregate(Vector2.Max);
}

/// <summary>Writes a minimal TrueType file: straight, unhinted outlines, without names, kerning or checksums.</summary>
static class TrueTypeWriter
{
    const int UnitsPerEm = 1000, Ascent = 1000, Descent = -200;

    public static byte[] Write(SortedDictionary<char, GlyphOutline> characters)
    {
        // Glyph 0 stands for missing characters.
        GlyphOutline[] glyphs = [new(0, []), .. characters.Values];
        var outlines = Array.ConvertAll(glyphs, Outline);
        // Entry n is the total size of the outlines before glyph n, and one extra entry marks the
        // end. Sizes 0, 40 and 24 give 0, 0, 40 and 64; two equal neighbours mean a glyph without
        // an outline.
        var offsets = Enumerable.Range(0, glyphs.Length + 1)
            .Select(count => outlines.Take(count).Sum(static data => data.Length));
        var (widest, points) = (glyphs.Max(static glyph => glyph.Advance), glyphs.Max(static glyph => glyph.Points.Length));
        // The tags must stay in ascending order, because Assemble writes the directory in the
        // order given.
        return Assemble(
            ("cmap", CharacterMap(characters.Keys)),
            ("glyf", [.. outlines.SelectMany(static data => data)]),
            ("head", Head(widest)),
            ("hhea", Int16s([1, 0, Ascent, Descent, 0, widest, 0, 0, widest, 1, .. new int[7], glyphs.Length])),
            ("hmtx", Int16s([.. glyphs.SelectMany(static glyph => new[] { glyph.Advance, (int)glyph.Min.X })])),
            ("loca", Int32s([.. offsets])),
            ("maxp", Int16s([1, 0, glyphs.Length, points, glyphs.Max(static glyph => glyph.Contours.Length), .. new int[11]])));
    }

    static byte[] Head(int widest) =>
    [
        .. Int32s(0x10000, 0x10000, 0, 0x5F0F3CF5), // version, revision, checksum adjustment, magic number
        .. Int16s(0, UnitsPerEm), .. new byte[16], // flags, em size, dates
        .. Int16s(0, Descent, widest, Ascent), // bounds
        .. Int16s(0, 8, 2, 1, 0), // style, smallest size, direction, 32-bit offsets in "loca", glyph format
    ];

    /// <summary>One Unicode subtable of format 12, with a group for each character.</summary>
    static byte[] CharacterMap(IReadOnlyCollection<char> characters) =>
    [
        .. Int16s(0, 1, 3, 10), .. Int32s(12),
        .. Int16s(12, 0), .. Int32s(16 + (12 * characters.Count), 0, characters.Count),
        .. characters.SelectMany(static (character, index) => Int32s(character, character, index + 1)),
    ];

    static byte[] Outline(GlyphOutline glyph)
    {
        // No flag for short or repeated coordinates is set, so each step is stored as a full
        // 16-bit number. The overlap flag belongs on the first point only.
        const byte OnCurve = 1, Overlaps = 0x40;
        if (glyph.Points.Length == 0) return [];
        // The running "end" becomes the index of each contour's last point: contours of 4 and 3
        // points give 3 and 6.
        var (min, max, end) = (glyph.Min, glyph.Max, -1);
        // Coordinates are stored as steps from the previous point, across contours too, and the
        // first is taken from the origin. Zip drops the surplus last point.
        var steps = glyph.Points.Zip(glyph.Points.Prepend(Vector2.Zero), static (point, previous) => point - previous).ToArray();
        return Pad(
        [
            .. Int16s(glyph.Contours.Length, (int)min.X, (int)min.Y, (int)max.X, (int)max.Y),
            .. Int16s([.. glyph.Contours.Select(contour => end += contour.Length)]),
            .. Int16s(0), // no instructions
            OnCurve | Overlaps, .. Enumerable.Repeat(OnCurve, steps.Length - 1),
            .. Int16s(Array.ConvertAll(steps, static step => (int)step.X)),
            .. Int16s(Array.ConvertAll(steps, static step => (int)step.Y)),
        ]);
    }

    /// <param name="tables">Sorted by tag.</param>
    static byte[] Assemble(params (string Tag, byte[] Data)[] tables)
    {
        // These are the format's binary search hints. Seven tables give 2 levels, a range of 16 <<
        // 2 = 64 and a remainder of 112 - 64 = 48.
        var levels = BitOperations.Log2((uint)tables.Length);
        List<byte> directory = [.. Int16s(1, 0, tables.Length, 16 << levels, levels, (16 * tables.Length) - (16 << levels))];
        // Offsets count from the start of the file. The directory holds only its 12-byte header
        // here, so this must run before entries are added: for seven tables, 12 + 112 = 124.
        var (body, bodyOffset) = (new List<byte>(), directory.Count + (16 * tables.Length));
        foreach (var (tag, data) in tables)
        {
            // The entry records the length without padding, and the offset is taken before the
            // table is appended.
            directory.AddRange([.. Encoding.ASCII.GetBytes(tag), .. Int32s(0, bodyOffset + body.Count, data.Length)]);
            body.AddRange(Pad(data));
        }
        return [.. directory, .. body];
    }

    /// <summary>
    /// Fills up to a multiple of four: 5 bytes get 3 more, and 8 get none.
    /// </summary>
    static byte[] Pad(byte[] data) => [.. data, .. new byte[-data.Length & 3]];

    /// <summary>
    /// The cast keeps the low 16 bits. Int32s relies on that when it passes a number's upper half
    /// and then the whole number.
    /// </summary>
    static byte[] Int16s(params int[] values)
    {
        var bytes = new byte[values.Length * 2];
        for (var i = 0; i < values.Length; i++) BinaryPrimitives.WriteInt16BigEndian(bytes.AsSpan(i * 2), (short)values[i]);
        return bytes;
    }

    static byte[] Int32s(params int[] values) => Int16s([.. values.SelectMany(static value => new[] { value >> 16, value })]);
}
