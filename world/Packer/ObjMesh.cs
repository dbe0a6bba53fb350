using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Reads a mesh from OBJ text: positions (with colours, if they are there), texture places, normals, polygons, smoothing, and
/// a submesh for each material. Its right-handed world becomes our left-handed one by mirroring x.
/// </summary>
sealed class ObjMesh
{
    const string Flat = "off";

    readonly Dictionary<string, Action<string[]>> statements;
    readonly List<Vector3> positions = [], normals = [];
    readonly List<Vector2> places = [];
    readonly List<Color32> colors = [];

    // Of corners that have no normal written. These are numbered down from -1.
    readonly List<Vector3> ownNormals = [];
    readonly Dictionary<(int Position, string Smoothing), int> smoothNormals = [];

    readonly Dictionary<Corner, int> corners = [];
    readonly Dictionary<string, List<int>> submeshes = [];
    string material = "", smoothing = Flat;

    ObjMesh() => statements = new()
    {
        ["v"] = AddPosition,
        ["vt"] = words => places.Add(new Vector2(Number(words[1]), Number(words[2]))),
        ["vn"] = words => normals.Add(Mirrored(words)),
        ["f"] = AddPolygon,
        ["s"] = words => smoothing = words[1] == "0" ? Flat : words[1],
        ["usemtl"] = words => material = words[1],
        // Names and files that only modelling programs need.
        ["o"] = static _ => { },
        ["g"] = static _ => { },
        ["mtllib"] = static _ => { },
    };

    /// <param name="Place">-1 for none.</param>
    readonly record struct Corner(int Position, int Place, int Normal);

    public static Mesh Read(string text)
    {
        var reader = new ObjMesh();
        var line = 0;
        foreach (var written in text.Split('\n'))
        {
            line++;
            var words = written.Split('#')[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0) continue;
            var read = reader.statements.GetValueOrDefault(words[0]) ??
                throw new SourceException($"A mesh has no '{words[0]}'.", line);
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
        colors.Add(words.Length < 7 ? Color32.White : new Color(Number(words[4]), Number(words[5]), Number(words[6])));
    }

    void AddPolygon(string[] words)
    {
        var polygon = words[1..].Select(ReadCorner).ToArray();
        if (polygon.Length < 3) throw new FormatException();
        var normal = NormalOf(polygon);
        var faceNormal = 0;
        for (var i = 0; i < polygon.Length; i++)
        {
            if (polygon[i].Normal >= 0) continue;
            polygon[i] = polygon[i] with { Normal = OwnNormal(polygon[i].Position, normal, ref faceNormal) };
        }
        if (!submeshes.TryGetValue(material, out var triangles)) submeshes.Add(material, triangles = []);
        // Mirrored, the corners run the other way round.
        for (var i = 2; i < polygon.Length; i++)
        {
            triangles.AddRange([IndexOf(polygon[0]), IndexOf(polygon[i]), IndexOf(polygon[i - 1])]);
        }
    }

    Corner ReadCorner(string text)
    {
        var parts = text.Split('/');
        return new Corner(
            Index(parts[0], positions.Count),
            parts.Length > 1 && parts[1].Length > 0 ? Index(parts[1], places.Count) : -1,
            parts.Length > 2 ? Index(parts[2], normals.Count) : -1);
    }

    /// <summary>As long as the polygon is large, so that large ones count for more where several meet.</summary>
    Vector3 NormalOf(Corner[] polygon)
    {
        var sum = Vector3.Zero;
        for (var i = 0; i < polygon.Length; i++)
        {
            sum += Vector3.Cross(positions[polygon[(i + 1) % polygon.Length].Position], positions[polygon[i].Position]);
        }
        return sum;
    }

    int OwnNormal(int position, Vector3 polygonNormal, ref int faceNormal)
    {
        if (smoothing == Flat)
        {
            if (faceNormal == 0) faceNormal = AddOwnNormal();
            ownNormals[~faceNormal] = polygonNormal;
            return faceNormal;
        }
        if (!smoothNormals.TryGetValue((position, smoothing), out var normal))
        {
            smoothNormals.Add((position, smoothing), normal = AddOwnNormal());
        }
        ownNormals[~normal] += polygonNormal;
        return normal;
    }

    int AddOwnNormal()
    {
        ownNormals.Add(Vector3.Zero);
        return -ownNormals.Count;
    }

    int IndexOf(Corner corner)
    {
        if (!corners.TryGetValue(corner, out var index)) corners.Add(corner, index = corners.Count);
        return index;
    }

    Mesh Finish()
    {
        var all = corners.Keys.ToArray();
        var mesh = new Mesh
        {
            Vertices = Array.ConvertAll(all, corner => positions[corner.Position]),
            Normals = Array.ConvertAll(all, corner => NormalAt(corner.Normal).Normalized()),
        };
        if (places.Count > 0) mesh.Uv = Array.ConvertAll(all, corner => corner.Place < 0 ? Vector2.Zero : places[corner.Place]);
        var colored = colors.Exists(static color => color != Color32.White);
        if (colored) mesh.Colors = Array.ConvertAll(all, corner => colors[corner.Position]);
        mesh.Submeshes.AddRange(submeshes.Values.Select(static triangles => triangles.ToArray()));
        return mesh;
    }

    Vector3 NormalAt(int index) => index < 0 ? ownNormals[~index] : normals[index];

    /// <summary>Numbers count from 1, or backwards from the last one with -1.</summary>
    static int Index(string text, int count)
    {
        var number = int.Parse(text, CultureInfo.InvariantCulture);
        var index = number < 0 ? count + number : number - 1;
        return index >= 0 && index < count ? index : throw new FormatException();
    }

    static Vector3 Mirrored(string[] words) => new(-Number(words[1]), Number(words[2]), Number(words[3]));

    static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
