/*
 * Tests searches on a baked mesh: nearest and vertical points, paths and landings. Most tests
 * share the query on the rolling ground of Field, while the landing test bakes its own flat floor
 * with a wall.
 */
using System.Drawing;
using System.Numerics;

namespace Vorn.Navigation.Tests;

public sealed class QueryTests : IDisposable
{
    readonly NavMeshQuery query = Field.Load().Query();

    public void Dispose() => query.Dispose();

    [Fact]
    public void Mesh_follows_the_floor_and_avoids_obstacles()
    {
        var random = new Random(1);
        for (var i = 0; i < 2000; i++)
        {
            // A point over the rock or near a border may have no ground close by; such points are
            // skipped.
            if (query.FindNearest(Field.RandomPoint(random)) is not { } point) continue;
            // Floor returns null on the rock, so NotNull also proves that the found point lies
            // outside it.
            Assert.Equal(Assert.NotNull(Field.Floor(new Vector2(point.X, point.Z))), point.Y, 0.06);
        }
    }

    [Fact]
    public void Path_leads_around_the_rock()
    {
        var path = query.FindPath(new Vector3(0, 0, -8), new Vector3(0, 0, 8)).ToArray();

        Assert.Equal((-8, 8), (path[0].Z, path[^1].Z));
        // The rock has radius 2 and lies on the straight line, so the path must swing out at least
        // 2 m, but no more than 3.
        Assert.InRange(path.Max(static corner => Math.Abs(corner.X)), 2, 3);
    }

    // The field reaches to 10 m; a wall divides it from west to east, with a passage at its eastern end.
    [Theory]
    [InlineData(0, 3, 0, 8, 8, 8)]
    [InlineData(0, 7, 0, 13, 9, 10)] // off the mesh
    [InlineData(-9, -2, -9, 3, -2, 0)] // a long way round
    [InlineData(8, -2, 8, 3, 3, 3)] // a short way round
    [InlineData(0, 14, 0, 8, 8, 8)]
    [InlineData(0, 14, 0, 19, 14, 14)]
    public void Leap_lands_on_ground_that_could_be_walked_to(float x, float z, float goalX, float goalZ, float min, float max)
    {
        var floor = new RectangleF(-10, -10, 20, 20);
        // The wall is 0.6 m thick and spans x from -10 to 7, which leaves a passage 3 m wide.
        using var mesh = NavMeshBaker.Bake(floor, static point => Math.Abs(point.Y) < 0.3f && point.X < 7 ? null : 0)!
            .Reconstitute();
        using var walled = new NavMeshQuery(mesh);

        var landing = walled.FindLanding(new Vector3(x, 0, z), new Vector3(goalX, 0, goalZ));

        // From (-9, -2) the way to z 3 leads through the far passage, so the leap must land before
        // the wall. From (8, -2) the passage is straight ahead and the goal itself is reached.
        Assert.InRange(landing.Z, min - 0.01f, max + 0.01f);
    }

    [Theory]
    [InlineData(5, 3, true, true)]
    [InlineData(5, 50, false, true)]
    [InlineData(5, 150, false, false)]
    [InlineData(11, 0, true, false)]
    [InlineData(13, 0, false, false)]
    [InlineData(float.NaN, 0, false, false)]
    [InlineData(5, float.MaxValue, false, false)]
    public void Searches_are_limited_to_their_boxes(float x, float y, bool isNear, bool isAbove)
    {
        // The mesh ends at x 10. A point at 11 is still near but has no ground below it, while one
        // 50 m up has ground below but none near.
        var point = new Vector3(x, y, 0);

        Assert.Equal(isNear, query.FindNearest(point).HasValue);
        Assert.Equal(isAbove, query.FindVertically(point).HasValue);
        // The start is on the mesh, so the path is empty just when the goal has no near ground.
        Assert.Equal(isNear, !query.FindPath(new Vector3(5, 0, 5), point).IsEmpty);
    }

    [Fact]
    public void Floor_too_small_to_stand_on_bakes_nothing()
    {
        Assert.Null(NavMeshBaker.Bake(new RectangleF(0, 0, 5, 5), static _ => null));
        Assert.Null(NavMeshBaker.Bake(new RectangleF(0, 0, 0.5f, 0.5f), static _ => 1));
    }
}
