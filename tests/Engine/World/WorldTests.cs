/*
 * Checks two promises of the world on a Stage that is fresh for each test, because xUnit makes a
 * new instance of the class per test and disposes it afterwards.
 */
namespace Vorn.Engine.Tests;

public sealed class WorldTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Searches_that_miss_do_not_allocate()
    {
        var parent = stage.World.Create("root").Transform;
        for (var i = 0; i < 50; i++) parent = stage.World.Create("node", parent).Transform;
        bool Search() => stage.World.Find("node/node/other") != null || stage.World.FindComponent<Camera>() != null;

        // The first search is not measured, so one-time allocations of a first call stay out of
        // the difference.
        Assert.False(Search());
        var before = GC.GetAllocatedBytesForCurrentThread();
        Search();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void Copies_share_assets_but_not_the_arrays_that_hold_them()
    {
        var material = stage.App.RenderPipeline.DefaultMaterial;
        var template = stage.World.CreateTemplate("rock");
        template.Add<MeshRenderer>().SharedMaterials = [material];
        // One copy's slot is set to null; a second copy must still hold the material.
        template.Copy().Get<MeshRenderer>()!.SharedMaterials[0] = null;
        Assert.Same(material, template.Copy().Get<MeshRenderer>()!.SharedMaterial);
    }
}
