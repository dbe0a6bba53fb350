/*
 * Reads the text in one pass, then assembles the mesh in Finish. Read picks a handler by the first
 * word of each line; handlers append to the shared lists or change the current material and
 * smoothing group. Line order therefore matters: a face sees only the elements above it.
 * AddPolygon fills in missing normals, splits the face into triangles and lets IndexOf merge equal
 * corners into one vertex. Smoothed normals grow with each face, so they are complete only in
 * Finish. An instance serves a single text.
 */
using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Parses an OBJ mesh: positions (with optional colours), UVs, normals, polygons, smoothing groups, and one submesh per
/// material. Mirrors x to convert from OBJ's right-handed coordinates to our left-handed ones.
/// </summary>
sealed class ObjMesh
{
    const string Flat = "off";

    /// <summary>
    /// Handlers receive the whole line, so their arguments start at words[1].
    /// </summary>
    readonly Dictionary<string, Action<string[]>> statements;
    readonly List<Vector3> positions = [], normals = [];
    readonly List<Vector2> uvs = [];
    /// <summary>
    /// Parallel to positions: AddPosition adds to both.
    /// </summary>
    readonly List<Color32> colors = [];

    // Computed for corners that have no normal in the file. Corners refer to these by negative indices, from -1 down.
    readonly List<Vector3> autoNormals = [];
    /// <summary>
    /// A position on the border of two smoothing groups gets one normal per group, which keeps the
    /// edge between them sharp.
    /// </summary>
    readonly Dictionary<(int Position, string Smoothing), int> smoothNormals = [];

    /// <summary>
    /// Each distinct corner and its vertex index. Finish relies on the keys coming out in the order
    /// they were added, so never remove one.
    /// </summary>
    readonly Dictionary<Corner, int> corners = [];
    /// <summary>
    /// Triangle indices by material. Faces before the first "usemtl" share a submesh of their own.
    /// </summary>
    readonly Dictionary<string, List<int>> submeshes = [];
    string material = "", smoothing = Flat;

    ObjMesh() => statements = new()
    {
        ["v"] = AddPosition,
        ["vt"] = words => uvs.Add(new Vector2(Number(words[1]), Number(words[2]))),
        ["vn"] = words => normals.Add(Mirrored(words)),
        ["f"] = AddPolygon,
        ["s"] = words => smoothing = words[1] == "0" ? Flat : words[1],
        ["usemtl"] = words => material = words[1],
        // Ignored: only modelling tools need these.
        ["o"] = static _ => { },
        ["g"] = static _ => { },
        ["mtllib"] = static _ => { },
    };

    /// <param name="Uv">The UV index, or -1 for none.</param>
    readonly record struct Corner(int Position, int Uv, int Normal);

    public static Mesh Read(string text)
    {
        var reader = new ObjMesh();
        var line = 0;
        foreach (var written in text.Split('\n'))
        {
            line++;
            // Splitting at any white space also drops the carriage return of Windows line ends.
            var words = written.Split('#')[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0) continue;
            var read = reader.statements.GetValueOrDefault(words[0]) ??
                throw new SourceException($"A mesh has no '{words[0]}'.", line);
            // Handlers don't check their words. "vt 0.5" fails at words[2], and the exception
            // becomes an error with the line number.
            try
            {
                read(words);
            }
            catch (Exception e) when (e is FormatException or IndexOutOfRangeException or ArgumentOutOfRangeException)
            {
                throw new SourceException($"'{written.Trim()}' lacks something, or names what isn't there.", line);
            }
        }
        return reader.submeshes.Count > 0 ? reader.Finish() : throw new SourceException("It has no faces.");
    }

    void AddPosition(string[] words)
    {
        positions.Add(Mirrored(words));
        // Seven words are "v", three coordinates and three colour parts. With fewer, the vertex is
        // white, so that colors stays in step with positions.
        colors.Add(words.Length < 7 ? Color32.White : new Color(Number(words[4]), Number(words[5]), Number(words[6])));
    }

    void AddPolygon(string[] words)
    {
        var polygon = words[1..].Select(ReadCorner).ToArray();
        // Read turns this into an error that shows the line.
        if (polygon.Length < 3) throw new FormatException();
        var normal = NormalOf(polygon);
        // 0 means that this polygon has no flat normal yet; real automatic indices start at -1.
        var faceNormal = 0;
        for (var i = 0; i < polygon.Length; i++)
        {
            // Corners with a normal in the file keep it, even beside corners without one.
            if (polygon[i].Normal >= 0) continue;
            polygon[i] = polygon[i] with { Normal = AutoNormal(polygon[i].Position, normal, ref faceNormal) };
        }
        if (!submeshes.TryGetValue(material, out var triangles)) submeshes.Add(material, triangles = []);
        // Mirroring reverses the winding order.
        for (var i = 2; i < polygon.Length; i++)
        {
            // A fan around the first corner: a quad 0 1 2 3 becomes 0 2 1 and 0 3 2. This presumes
            // convex polygons.
            triangles.AddRange([IndexOf(polygon[0]), IndexOf(polygon[i]), IndexOf(polygon[i - 1])]);
        }
    }

    /// <summary>
    /// Accepts "5", "5/2", "5//3" and "5/2/3". A normal of -1 is provisional: AddPolygon replaces
    /// it before the corner becomes a vertex.
    /// </summary>
    Corner ReadCorner(string text)
    {
        var parts = text.Split('/');
        return new Corner(
            Index(parts[0], positions.Count),
            parts.Length > 1 && parts[1].Length > 0 ? Index(parts[1], uvs.Count) : -1,
            parts.Length > 2 ? Index(parts[2], normals.Count) : -1);
    }

    /// <summary>Not normalized: the length is proportional to the area, which weights the smoothed normals.</summary>
    Vector3 NormalOf(Corner[] polygon)
    {
        var sum = Vector3.Zero;
        for (var i = 0; i < polygon.Length; i++)
        {
            // The next corner comes first in the product because mirroring has reversed the
            // winding. The sum is twice the area: a unit square gives length 2.
            sum += Vector3.Cross(positions[polygon[(i + 1) % polygon.Length].Position], positions[polygon[i].Position]);
        }
        return sum;
    }

    /// <summary>
    /// Returns the negative index of the normal for a corner. With smoothing off, the polygon's
    /// corners share one entry through faceNormal; otherwise the faces of a group add to one entry
    /// per position.
    /// </summary>
    int AutoNormal(int position, Vector3 polygonNormal, ref int faceNormal)
    {
        if (smoothing == Flat)
        {
            if (faceNormal == 0) faceNormal = AddAutoNormal();
            // The complement maps -1 to 0 and -3 to 2.
            autoNormals[~faceNormal] = polygonNormal;
            return faceNormal;
        }
        if (!smoothNormals.TryGetValue((position, smoothing), out var normal))
        {
            smoothNormals.Add((position, smoothing), normal = AddAutoNormal());
        }
        autoNormals[~normal] += polygonNormal;
        return normal;
    }

    int AddAutoNormal()
    {
        autoNormals.Add(Vector3.Zero);
        return -autoNormals.Count;
    }

    /// <summary>
    /// Corners are equal only if position, UV and normal all match, so a position can become
    /// several vertices, for example at a UV seam.
    /// </summary>
    int IndexOf(Corner corner)
    {
        if (!corners.TryGetValue(corner, out var index)) corners.Add(corner, index = corners.Count);
        return index;
    }

    /// <summary>
    /// Call after the last face. The vertex arrays are built from the same key order, so entry i of
    /// each describes vertex i.
    /// </summary>
    Mesh Finish()
    {
        var all = corners.Keys.ToArray();
        var mesh = new Mesh
        {
            Vertices = Array.ConvertAll(all, corner => positions[corner.Position]),
            Normals = Array.ConvertAll(all, corner => NormalAt(corner.Normal).Normalized()),
        };
        // A mesh without any "vt" gets no UVs; in one that has some, corners without a UV get
        // zero.
        if (uvs.Count > 0) mesh.Uv = Array.ConvertAll(all, corner => corner.Uv < 0 ? Vector2.Zero : uvs[corner.Uv]);
        // Colours are left out when every vertex is white.
        var colored = colors.Exists(static color => color != Color32.White);
        if (colored) mesh.Colors = Array.ConvertAll(all, corner => colors[corner.Position]);
        // In the order in which faces first used the materials; the names are not passed on.
        mesh.Submeshes.AddRange(submeshes.Values.Select(static triangles => triangles.ToArray()));
        return mesh;
    }

    Vector3 NormalAt(int index) => index < 0 ? autoNormals[~index] : normals[index];

    /// <summary>OBJ indices are 1-based; negative ones count back from the last element.</summary>
    static int Index(string text, int count)
    {
        // With 8 elements, "1" gives 0 and "-1" gives 7, while "0" and "9" are rejected.
        var number = int.Parse(text, CultureInfo.InvariantCulture);
        var index = number < 0 ? count + number : number - 1;
        return index >= 0 && index < count ? index : throw new FormatException();
    }

    static Vector3 Mirrored(string[] words) => new(-Number(words[1]), Number(words[2]), Number(words[3]));

    /// <summary>
    /// The invariant culture reads "0.5" alike on every machine, whatever its decimal separator.
    /// </summary>
    static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
