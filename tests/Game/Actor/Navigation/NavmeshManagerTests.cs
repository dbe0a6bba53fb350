/*
 * Tests the loading, the queries and the release of the navigation mesh through the one shared
 * NavmeshManager. StartLoading installs a bundle and only begins the load, so frames must be
 * stepped before the mesh can answer. AssertNoMesh describes the state before loading, after
 * release and after a failed load. Field and Gap also serve other test classes.
 */
using System.Drawing;
using System.Numerics;
using Vorn.Core;
using Vorn.Navigation;

namespace Vorn.Game.Tests;

public sealed class NavmeshManagerTests : IDisposable
{
    /// <summary>Level ground at height 1, from -10 to 10, with a rock of radius 2 in the middle.</summary>
    internal static readonly NavMeshSerializer Field =
        NavMeshBaker.Bake(new RectangleF(-10, -10, 20, 20), static point => point.Length() < 2 ? null : 1)!;

    /// <summary>The same ground, divided by a gap from west to east.</summary>
    internal static readonly NavMeshSerializer Gap =
        NavMeshBaker.Bake(new RectangleF(-10, -10, 20, 20), static point => Math.Abs(point.Y) < 2 ? null : 1)!;

    static readonly Vector3 Ground = new(5, 1, 5), Above = new(5, 3, 5), Outside = new(50, 1, 5);

    readonly ContentStage content = new();

    static NavmeshManager Manager => NavmeshManager.Instance;

    public void Dispose() => content.Dispose();

    [Fact]
    public void Queries_work_between_load_and_release()
    {
        AssertNoMesh();
        StartLoading(Field.ToArray());
        content.Stage.Step(frames: 10);

        Assert.Equal(Ground, Manager.RayCastHitNavmesh(Above with { Y = 50 }));
        // From height 50 the ray reaches the ground, from 150 it does not, and zero stands for no
        // hit.
        Assert.Equal(Vector3.Zero, Manager.RayCastHitNavmesh(Above with { Y = 150 }));
        // Outside lies 40 units beyond the mesh, yet the answer is the point found earlier and not
        // the nearest border, so the queries before this one matter.
        Assert.Equal(Ground, Manager.FindNearestPt(Outside));
        // The start is 0.2 from the goal, so the path holds just the goal, lowered from height 3
        // to the ground.
        Assert.Equal([Ground], Manager.GeneratePath(new Vector3(5.2f, 1, 5), Above));
        Assert.Empty(Manager.GeneratePath(Ground, Outside));
        Manager.DestroyNavRes();
        AssertNoMesh();
    }

    [Fact]
    public void Mesh_that_arrives_after_its_scene_was_left_is_ignored()
    {
        StartLoading(Field.ToArray());
        // Released before a frame has run, while the load is still under way.
        Manager.DestroyNavRes();
        content.Stage.Step(frames: 10);

        AssertNoMesh();
    }

    [Fact]
    public void Damaged_mesh_is_logged_and_not_used()
    {
        // The first 200 bytes are kept, so that reading breaks off inside the data.
        StartLoading(Field.ToArray()[..200]);
        content.Stage.Step(frames: 10);

        AssertNoMesh();
        Assert.Contains(content.Stage.Errors, static error => error.Contains("navigation data ends too soon"));
    }

    static void AssertNoMesh()
    {
        // Above is right over Ground, so with the field loaded both queries would give Ground
        // instead of zero.
        Assert.Equal((Vector3.Zero, Vector3.Zero), (Manager.FindNearestPt(Above), Manager.RayCastHitNavmesh(Above)));
        Assert.Empty(Manager.GeneratePath(Ground, -Ground));
    }

    void StartLoading(byte[] file)
    {
        content.Install("scene/nav/field.bndl", ("field", nameof(NavmeshVOData), file));
        Manager.LoadNavRes("field");
    }
}
