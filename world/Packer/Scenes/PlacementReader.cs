/*
 * Turns hand-written statements into placed objects and adds them to the scene contents. ReadPut
 * makes one object for each row, ReadLine one for each gap between evenly spaced joints of a
 * course. Both start from the terrain's surface at the object's ground point.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Reads the statements that place pieces by hand: "put" and "line".</summary>
sealed class PlacementReader(Terrain terrain, SceneContents contents)
{
    /// <summary>"put [X Z [turn DEGREES]]" with one row for each piece. The rows are relative to the header.</summary>
    public void ReadPut(Statement statement)
    {
        var header = statement.Arguments();
        var origin = header.AtNumber ? header.Vector2() : Vector2.Zero;
        var yaw = header.NumberAfter("turn");
        header.ExpectEnd();
        foreach (var row in statement.Children)
        {
            var words = row.Words();
            var template = words.Word();
            // The row's offset is turned before the origin is added, so the whole group turns
            // around the header's point.
            var point = origin + Vector3.Transform(words.Vector2().AtHeight(0), Rotation.FromYaw(yaw)).OnGround();
            var placed = new PlacedObject(template, terrain.Surface(point), row) { Rotation = Rotation.FromYaw(yaw) };
            while (!words.AtEnd) placed = ReadOption(words, placed);
            // No option moves a piece in x or z, so testing the point covers the finished object.
            if (!terrain.Extent.Contains(point)) throw row.Error("This is outside the ground.");
            contents.Add(placed);
        }
    }

    /// <summary>"line PIECE SPACING" with the rows of a course. The piece's x axis follows the course.</summary>
    public void ReadLine(Statement statement)
    {
        var header = statement.Arguments();
        var (template, spacing) = (header.Word(), header.Positive());
        header.ExpectEnd();
        // A straight course of length 10 with spacing 3 has joints at 0, 3, 6 and 9: three pieces,
        // and the last metre stays empty.
        var joints = Course.Parse(statement, radius: 0).Steps(spacing).ToList();
        foreach (var (from, to) in joints.Zip(joints.Skip(1)))
        {
            // The ground vector's Y is world z. A gap along +x gives yaw 0, one along +z gives
            // -90.
            var yaw = float.RadiansToDegrees(MathF.Atan2(from.Y - to.Y, to.X - from.X));
            var position = terrain.Surface((from + to) / 2);
            contents.Add(new PlacedObject(template, position, statement) { Rotation = Rotation.FromYaw(yaw) });
        }
    }

    /// <summary>
    /// Options apply in the order written: "y 3 up 1" ends at height 4, "up 1 y 3" at 3. A turn
    /// adds to the header's.
    /// </summary>
    static PlacedObject ReadOption(WordReader words, PlacedObject placed) => words.Word() switch
    {
        "turn" => placed with { Rotation = placed.Rotation * Rotation.FromYaw(words.Number()) },
        "size" => placed with { Scale = ReadSize(words) },
        "up" => placed with { Position = placed.Position + (Vector3.UnitY * words.Number()) },
        "y" => placed with { Position = placed.Position with { Y = words.Number() } },
        "importance" => placed with { Importance = words.Choice<Importance>() },
        _ => throw words.UnknownOption(),
    };

    /// <summary>
    /// One number scales all axes; a second one sets the height, so "size 2 3" gives (2, 3, 2).
    /// </summary>
    static Vector3 ReadSize(WordReader words)
    {
        var width = words.Positive();
        return new Vector3(width, words.AtNumber ? words.Positive() : width, width);
    }
}
