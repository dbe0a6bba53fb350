/*
 * Tests the stored form of a navigation mesh: that it survives loading and saving, and that
 * damaged input does no harm. Damage is tried on three levels: a single wrong value in one tile, a
 * file cut short, and random bytes. Tiles with a defect are dropped alone, whereas an unreadable
 * file raises InvalidDataException. One test also adds an off-mesh connection by hand and walks
 * over it.
 */
using System.Drawing;
using System.Numerics;

namespace Vorn.Navigation.Tests;

public sealed class StoredMeshTests
{
    /// <summary>
    /// Each entry breaks one value of an otherwise valid tile. Indices are set just past the end:
    /// neighbours count from 1 in Detour, so the first wrong one is the polygon count plus 1.
    /// </summary>
    static readonly Dictionary<string, Action<NavMeshBuilder>> Defects = new()
    {
        ["magic"] = static tile => tile.Header.Magic = 2,
        ["count"] = static tile => tile.Header.VertCount++,
        ["no links"] = static tile =>
        {
            tile.Header.MaxLinkCount = 0;
            tile.NavLinks = [];
        },
        ["vertex"] = static tile => tile.NavVerts[0].Y = float.NaN,
        ["vertex index"] = static tile => tile.NavPolys[0].Verts[0] = tile.NavVerts.Length,
        ["neighbour"] = static tile => tile.NavPolys[0].Neis[0] = tile.NavPolys.Length + 1,
        ["detail range"] = static tile => tile.NavDMeshes[0].TriBase = long.MaxValue,
        ["no boundary edge"] = static tile => Array.Clear(tile.NavDTris),
        ["tree"] = static tile => tile.NavBvTree[0].I = int.MinValue,
    };

    /// <summary>
    /// Passes the names rather than the delegates, so each defect appears as a readable test case.
    /// </summary>
    public static TheoryData<string> DefectNames => [.. Defects.Keys];

    [Fact]
    public void Mesh_survives_a_round_trip_through_Detour()
    {
        using var mesh = Field.Load().Reconstitute();

        Assert.Equal(Field.File, new NavMeshSerializer(mesh).ToArray());
    }

    [Theory]
    [MemberData(nameof(DefectNames))]
    public void Refused_tile_is_left_out_and_the_others_stay(string defect)
    {
        var stored = Field.Load();
        var second = NavMeshBaker.Bake(new RectangleF(10, -10, 20, 20), static _ => 0)!.NavMeshBuilders[0]!;
        // Puts the second tile in the next grid column, matching its floor from x 10 to 30.
        second.Header.X = 1;

        // The stored limits must leave room for two tiles, or the second could be missing for a
        // reason other than the defect.
        stored.Param.MaxTiles = 2;
        stored.Param.MaxPolys = 1024;
        stored.NavMeshBuilders = [stored.NavMeshBuilders[0], second];
        Defects[defect](stored.NavMeshBuilders[0]!);

        using var query = stored.Query();

        // x 5 lies on the broken tile and x 20 in the middle of the intact one.
        Assert.Null(query.FindNearest(new Vector3(5, 0, 0)));
        Assert.NotNull(query.FindNearest(new Vector3(20, 0, 0)));
    }

    [Fact]
    public void Off_mesh_connection_is_walked()
    {
        // The floor has a gap from x 8 to 12, which the connection bridges from x 7 to 13.
        var stored = NavMeshBaker.Bake(new RectangleF(0, 0, 20, 8), static point => point.X is > 8 and < 12 ? null : 0)!;
        var tile = stored.NavMeshBuilders[0]!;
        // The new polygon is appended last, so its index equals the present polygon count.
        var (connection, polygon) = (new OffMeshConnection { Rad = 1, Poly = tile.NavPolys.Length, Side = 0xff }, new Poly());
        connection.Pos[0] = new Vector3(7, 0, 4);
        connection.Pos[1] = new Vector3(13, 0, 4);

        polygon.VertCount = 2;
        polygon.Flags = 1;
        // Detour keeps the polygon type in the upper two bits, where 1 means an off-mesh
        // connection; the area below stays 0.
        polygon._areaAndType = 1 << 6;
        // The two end points are appended later, so these indices must be taken before NavVerts
        // grows.
        polygon.Verts[0] = tile.NavVerts.Length;
        polygon.Verts[1] = tile.NavVerts.Length + 1;

        tile.NavVerts = [.. tile.NavVerts, .. connection.Pos];
        tile.NavPolys = [.. tile.NavPolys, polygon];
        tile.OffMeshCons = [connection];
        tile.Header.OffMeshConCount = 1;
        // The header repeats the array lengths and must be updated after both arrays have grown.
        tile.Header.VertCount = tile.NavVerts.Length;
        tile.Header.PolyCount = tile.NavPolys.Length;
        stored.Param.MaxPolys = 256;

        using var query = NavMeshSerializer.Read(stored.ToArray()).Query();

        // The goal lies beyond the gap, so only a path over the connection ends at x 18.
        Assert.Equal(18, query.FindPath(new Vector3(2, 0, 4), new Vector3(18, 0, 4))[^1].X);
    }

    [Fact]
    public void Truncated_file_is_refused()
    {
        for (var length = 0; length < Field.File.Length; length += 97)
        {
            Assert.Throws<InvalidDataException>(() => NavMeshSerializer.Read(Field.File.AsSpan(0, length)));
        }
    }

    [Fact]
    public void Corrupted_file_is_refused_or_safe_to_query()
    {
        const int Runs = 3000, HeaderLength = 150;
        var (random, refused) = (new Random(1), 0);
        for (var run = 0; run < Runs; run++)
        {
            // Works on a copy, since the other tests share Field.File.
            var file = Field.File.ToArray();
            // Changes one to four bytes, as Next(4) gives 0 to 3 and the loop includes 0.
            for (var i = random.Next(4); i >= 0; i--)
            {
                // Every fourth run hits only the first 150 bytes. Even runs write any byte value,
                // odd runs only 0 to 7, which are more likely to pass as plausible counts or
                // indices.
                file[random.Next(run % 4 == 0 ? HeaderLength : file.Length)] = (byte)random.Next(run % 2 == 0 ? 256 : 8);
            }
            try
            {
                using var query = NavMeshSerializer.Read(file).Query();
                // A file that was accepted must also survive path searches; any exception but
                // InvalidDataException fails the test.
                for (var i = 0; i < 10; i++) query.FindPath(Field.RandomPoint(random), Field.RandomPoint(random));
            }
            catch (InvalidDataException)
            {
                refused++;
            }
        }
        // Between 300 and 2700 of the 3000 runs must be refused, which proves that both outcomes
        // are really exercised.
        Assert.InRange(refused, Runs / 10, Runs * 9 / 10);
    }
}
