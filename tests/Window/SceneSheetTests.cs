/*
 * Loads the packed scenes and checks them in two ways: by the share of pixels whose colour passes
 * a rough test, and by the number of triangles in visible renderers. Fraction takes a predicate on
 * the colour channels, because lighting and fog spread a surface over many shades that one
 * reference colour would miss. VisibleTriangles reads the current visibility, so tests that move
 * the hero or change the camera step a few frames before counting.
 */
using System.Numerics;
using Vorn.Engine;
using Vorn.Gallery;
using Vorn.Gallery.Sheets;

namespace Vorn.Window.Tests;

/// <summary>Draws the packed scenes on a real graphics driver. Screenshots are saved to out/pictures.</summary>
[Collection(nameof(GalleryWindow))]
public sealed class SceneSheetTests
{
    // What software rendering can draw of the scenery in a frame, leaving room for the figures.
    const int TriangleBudget = 40_000;

    [Fact]
    public void Hero_runs_over_the_bridge_between_grass_and_water()
    {
        using var gallery = new GalleryWindow("valley");
        var hero = ((WalkSheet)gallery.Sheet).Hero;
        // Waits for the hero to run there unaided; StepUntil fails after 3000 frames if he is
        // stuck.
        gallery.StepUntil(() => hero.Position.Z > 0.8f);
        Assert.InRange(hero.Position.Y, 0.3f, 0.8f);
        var colors = gallery.TakeScreenshot().Colors(Screenshot.Whole);
        // Grass is any pixel whose green leads both other channels by more than 8, such as (90,
        // 120, 80).
        Assert.InRange(Fraction(colors, static color => color.G > color.R + 8 && color.G > color.B + 8), 0.15f, 0.7f);
        // Water must be bluish and also bright, which keeps dark blue shadows out.
        Assert.InRange(Fraction(colors, static color => color.B > color.R + 20 && color.B > 170), 0.02f, 0.25f);
    }

    [Fact]
    public void Valley_keeps_to_its_triangle_budget_in_the_busiest_views()
    {
        using var gallery = new GalleryWindow("valley");
        // Places on the map where the hero is put in turn, so that the view from each is counted.
        Vector3[] views =
        [
            new(0, 0, -3), new(3, 0, 12), new(2, 0, 21), new(-23, 0, 0), new(-23, 0, 24), new(20, 0, -20), new(8, 0, -11),
        ];
        var counts = Array.ConvertAll(views, view =>
        {
            ((WalkSheet)gallery.Sheet).Hero.Position = view;
            gallery.Step(4);
            return VisibleTriangles(gallery);
        });
        // The lower limit catches a view in which the scenery is missing, which would otherwise
        // meet the budget easily.
        Assert.All(counts, static count => Assert.InRange(count, 5_000, TriangleBudget));
    }

    [Fact]
    public void Cave_fades_into_its_dark_fog()
    {
        using var gallery = new GalleryWindow("cave");
        var screenshot = gallery.TakeScreenshot();
        // The strip from y = 1180 to 1280 must be almost without light pixels, while the square
        // lower down is mostly light.
        Assert.True(Fraction(screenshot.Colors(new Rect(0, 1180, 720, 100)), IsLight) < 0.05f);
        Assert.True(Fraction(screenshot.Colors(new Rect(260, 400, 200, 200)), IsLight) > 0.5f);

        static bool IsLight(Color32 color) => color.G > 160;
    }

    [Fact]
    public void Arena_shows_its_far_sun_and_keeps_to_the_triangle_budget_from_both_cameras()
    {
        using var gallery = new GalleryWindow("arena");
        var sky = gallery.TakeScreenshot().Colors(new Rect(385, 1105, 30, 30));
        // The patch has 900 pixels, so more than 810 must be clearly red.
        Assert.True(Fraction(sky, static color => color.R > color.G + 50) > 0.9f);
        Assert.InRange(VisibleTriangles(gallery), 5_000, TriangleBudget);
        ((ArenaSheet)gallery.Sheet).Shot = 1;
        // Visibility still belongs to the first camera until frames have run with the new shot.
        gallery.Step(2);
        Assert.InRange(VisibleTriangles(gallery), 5_000, TriangleBudget);
    }

    [Fact]
    public void Login_camera_shows_the_hero_under_a_paper_sky()
    {
        using var gallery = new GalleryWindow("terrace");
        var screenshot = gallery.TakeScreenshot();
        Assert.True(screenshot.Fraction(new Rect(460, 1220, 260, 60), Palette.Paper) > 0.9f);
        Assert.True(Fraction(screenshot.Colors(new Rect(320, 860, 80, 80)), static color => color.R < 100) > 0.2f);
    }

    /// <summary>
    /// Three indices make a triangle, so submeshes of 36 and 12 indices add 12 + 4 = 16. A mesh
    /// shared by several visible renderers counts once for each, as it is drawn.
    /// </summary>
    static int VisibleTriangles(GalleryWindow gallery) =>
        gallery.Sheet.Object.GetAll<MeshRenderer>().Where(static renderer => renderer.IsVisible)
            .Sum(static renderer => renderer.Mesh!.Submeshes.Sum(static indices => indices.Length / 3));

    /// <summary>
    /// The cast avoids integer division, which would give 0 for any share below one. The list must
    /// not be empty, or the result is NaN.
    /// </summary>
    static float Fraction(List<Color32> colors, Func<Color32, bool> matches) => colors.Count(matches) / (float)colors.Count;
}
