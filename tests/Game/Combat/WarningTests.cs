/*
 * Checks the ground warnings of the AlarmManager singleton through what the stage draws. A test
 * calls ShowWarnings, adds a request derived from Disc, steps the stage and inspects the resulting
 * draws, their meshes and their transforms. The order matters: a request made before ShowWarnings
 * is never drawn.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class WarningTests : IDisposable
{
    /// <summary>
    /// The base request, a full disc lasting one second; tests copy it and change only what they
    /// examine.
    /// </summary>
    static readonly ShowAlarmRequest Disc = new()
    {
        theAlarmType = EAlarmType.circle,
        miniDis = -1,
        maxDis = 4,
        lastTime = 1,
        pos = MotionStage.Start,
        dir = Vector3.UnitZ,
    };

    readonly HitStage stage = new();

    static AlarmManager Warnings => AlarmManager.Instance;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The outer edge grows by 0.592 while the inner one stays. The square covers (6.592 − 2) × 3 ≈
    /// 13.78. A circle is a ring of 72 sectors with two triangles each: 36 × sin 5° × (6.592² − 2²)
    /// ≈ 123.79. An inner distance of -1 counts as radius 0 and gives 66.16.
    /// </summary>
    [Theory]
    [InlineData(EAlarmType.square, 2, 6, 3, 2, 6.592f, 13.78f)]
    [InlineData(EAlarmType.fan, 0, 4, 62, 24, 4.592f, 11.39f)]
    [InlineData(EAlarmType.circle, -1, 4, 0, 144, 4.592f, 66.16f)]
    [InlineData(EAlarmType.circle, 2, 6, 0, 144, 6.592f, 123.79f)]
    public void Shape_faces_up_and_covers_its_enlarged_area(
        EAlarmType type, float inner, float outer, float width, int triangles, float reach, float area)
    {
        stage.ShowWarnings();
        Warnings.AddAlarmTask(Disc with { theAlarmType = type, miniDis = inner, maxDis = outer, width = width });
        stage.Step();

        var mesh = Assert.Single(stage.Warnings()).Mesh!;
        // Resolves the index list into corner positions, three per triangle.
        var corners = mesh.Submeshes[0].Select(index => mesh.Vertices[index]).Chunk(3).ToArray();
        Assert.Equal(triangles, corners.Length);
        // A triangle that faces down would subtract its area.
        Assert.Equal(area, corners.Sum(static c => Vector3.Cross(c[1] - c[0], c[2] - c[0]).Y / 2), 0.02f);
        // Shapes are built facing positive Z and must be symmetrical in X.
        Assert.Equal(reach, mesh.Bounds.Max.Z, 0.001f);
        Assert.Equal(-mesh.Bounds.Min.X, mesh.Bounds.Max.X, 0.001f);
    }

    [Fact]
    public void Each_warning_has_its_own_fill_and_a_finished_one_is_reused()
    {
        stage.ShowWarnings();
        Warnings.AddAlarmTask(Disc);
        stage.Step(0.5f);
        var first = stage.Warnings()[0].Mesh!;
        Warnings.AddAlarmTask(Disc);
        stage.Step(16 * MotionStage.Frame);
        // The Z part of _MainTex carries the elapsed share of the duration: the older warning is
        // at three quarters, the newer at one quarter. Sorting keeps draw order out of the
        // comparison.
        Assert.Equal([0.25, 0.75], stage.Warnings().Select(draw => Math.Round(draw.GetVector("_MainTex").Z, 2)).Order());

        stage.Step(1);
        Assert.Empty(stage.Warnings());
        var elsewhere = new Vector3(-5, 1, 5);
        Warnings.AddAlarmTask(Disc with { pos = elsewhere });
        stage.Step();
        var reused = Assert.Single(stage.Warnings());
        // The finished warning's mesh object serves the new request at its new position, since the
        // shape is the same.
        Assert.Equal((first, elsewhere), (reused.Mesh, reused.ToWorld.Translation));

        Warnings.Reset();
        stage.Step();
        // Reset also destroys the mesh, not just the draw.
        Assert.Equal((0, false), (stage.Warnings().Length, first.Exists()));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Warning_ends_when_its_caster_dies_or_is_stunned(bool dies)
    {
        stage.ShowWarnings();
        Warnings.AddAlarmTask(Disc with { caster = stage.Monster });
        stage.Step(0.2f);
        Assert.Single(stage.Warnings());

        // One flag drives both causes in opposite ways, so each case tests exactly one of them.
        stage.Monster.IsDead = dies;
        stage.Monster.ActData.IsDizzy = !dies;
        stage.Step();
        Assert.Empty(stage.Warnings());

        // A caster who is neither dead nor stunned still gets a warning, so the manager itself was
        // not stopped.
        Warnings.AddAlarmTask(Disc with { caster = stage.Player });
        stage.Step();
        Assert.Single(stage.Warnings());
    }

    [Fact]
    public void Warning_lies_along_a_hillside()
    {
        var hillside = Navigation.NavMeshBaker.Bake(new(-10, -10, 20, 20), static point => 1 + (point.X * 0.2f));
        // The baked mesh must be installed before the lookup below can find the foot of the slope.
        NavmeshManager.Instance.NavFinish("hillside", new NavmeshVOData { serializer = hillside! });
        stage.ShowWarnings();
        var foot = NavmeshManager.Instance.FindNearestPt(Vector3.UnitY);
        Warnings.AddAlarmTask(Disc with { theAlarmType = EAlarmType.square, width = 2, pos = foot, dir = Vector3.UnitX });
        stage.Step();

        var ahead = Vector3.Transform(Vector3.UnitZ * 4, stage.Warnings()[0].ToWorld) - foot;
        // The full 4 units lie along X while the height rises by 4 × 0.2 = 0.8. Tilting the shape
        // by a pure rotation would shorten X to about 3.92 and fail.
        Assert.Equal(4, ahead.X, 0.001f);
        Assert.Equal(0.8f, ahead.Y, 0.15f);
    }

    [Fact]
    public void Warning_without_a_material_a_shape_or_a_duration_ends_quietly()
    {
        // Has no material yet. It would last a full second, so the empty result below shows that
        // it was dropped and did not wait for ShowWarnings.
        Warnings.AddAlarmTask(Disc);
        stage.Step();
        stage.ShowWarnings();
        Warnings.AddAlarmTask(Disc with { theAlarmType = EAlarmType.nune });
        // Its 0.01 s are over within the single 0.1 s step below.
        Warnings.AddAlarmTask(Disc with { theAlarmType = EAlarmType.fan, width = 4, lastTime = 0.01f });
        Warnings.AddAlarmTask(Disc with { lastTime = 0 });
        stage.Step(0.1f);

        Assert.Empty(stage.Warnings());
        Assert.Empty(stage.Content.Stage.Errors);
    }
}
