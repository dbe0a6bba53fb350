/*
 * Checks rendering helpers by what they leave behind: recorded draws, shader globals, mesh
 * geometry and rotation. Each test adds a component to an object of the stage or asks the camera
 * manager for one, steps frames where needed and reads the result.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class PostEffectTests : IDisposable
{
    readonly SceneStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The target is 720 wide, and 720 / 8 = 90. Pass 0 shrinks the picture, pass 1 blurs it along
    /// y and then along x, and pass 2 draws at full size with the second blur's target as its
    /// input.
    /// </summary>
    [Fact]
    public void Bloom_blurs_both_ways_at_an_eighth_of_the_size()
    {
        stage.Camera.Object.Add<BloomEffect>();
        stage.Step();

        var passes = stage.Content.Graphics.Draws.Where(static draw => draw.Shader.Name == "PostEffect/BloomEffect").ToList();
        Assert.Equal([(0, 90), (1, 90), (1, 90), (2, 720)], passes.Select(static draw => (draw.Pass, draw.Target.Width)));
        Assert.Equal([Vector4.UnitY, Vector4.UnitX], passes[1..3].Select(static draw => draw.GetVector("_Offsets")));
        Assert.Same(passes[2].Target, passes[3].GetTexture("_BlurTex"));
    }

    [Fact]
    public void Shadow_camera_publishes_its_projection_and_never_paints_the_screen()
    {
        var focus = new Vector3(3, 1, 4);
        stage.Cameras.CreateShadowCam();
        var camera = stage.Game.App.World.Find("ShadowCreator")!.Get<Camera>()!;
        Assert.False(camera.Enabled);
        stage.Step();
        stage.Cameras.UpdateShadowCamPos(focus);
        stage.Step();

        // This point lies half the view's height to the right of the focus. It lands at 0.95,
        // which is 0.45 from the centre instead of 0.5, so a margin remains at the texture's
        // border.
        var edge = focus + (camera.Transform.Right * camera.HalfHeight);
        Assert.Equal([(0.5, 0.5), (0.95, 0.5)], new[] { focus, edge }.Select(ToTexture));
        Assert.Same(camera.Target, stage.Globals.GetTexture("_ShadowProjTex"));
        camera.Object.Get<RealtimeShadow>()!.DestroyNow();
        Assert.Equal((false, null), (camera.Enabled, stage.Globals.GetTexture("_ShadowProjTex")));

        (double, double) ToTexture(Vector3 point)
        {
            // Transform does not divide by w, which is enough only as long as the matrix is
            // affine, as in an orthographic projection.
            var uv = Vector3.Transform(point, stage.Globals.GetMatrix("_ShadowProjectM"));
            return (Math.Round(uv.X, 3), Math.Round(uv.Y, 3));
        }
    }

    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 1.35)]
    public void Blob_shadow_is_a_closed_ring_that_faces_up(bool isDisc, double areaOverPi)
    {
        var shadow = stage.Game.App.World.Create("owner").Add<CircleShadow>();
        if (isDisc) shadow.Init(1);
        else shadow.CreateCircle();

        var mesh = shadow.Transform.Find("CircleGO")!.Object.Get<MeshRenderer>()!.Mesh!;
        // Half the y part of the cross product is a triangle's signed area seen from above.
        // Triangles that face down would subtract and gaps would be missing from the sum, so one
        // number checks both.
        var area = mesh.Submeshes[0].Select(index => mesh.Vertices[index]).Chunk(3)
            .Sum(static corners => Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]).Y / 2);
        // A polygon of 24 corners covers 98.86 % of its circle.
        Assert.Equal(areaOverPi * Math.PI * 0.9886, area, 0.001);
    }

    /// <summary>
    /// Sixty frames make one second, so a speed of 90 turns the wheel by 90 degrees. Axis 3 must
    /// leave the yaw at 0.
    /// </summary>
    [Theory]
    [InlineData(1, 90)]
    [InlineData(3, 0)]
    public void Spinning_object_turns_about_a_valid_axis_only(int axis, float yaw)
    {
        var wheel = stage.Game.App.World.Create("wheel").Add(new RotateGoInScene { axis = axis, speed = 90 });
        stage.Step(60);

        Assert.Equal(yaw, wheel.Transform.Euler.Y, 0.1f);
    }
}
