using System.Diagnostics;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Bench;

/// <summary>The <see cref="Crowd"/> as the game builds figures: copies of a template with an animator and a skeleton.</summary>
sealed class VornCrowd : Component
{
    long updated, drawn;

    /// <summary>Runs one frame.</summary>
    public FrameTimes Draw()
    {
        var start = Stopwatch.GetTimestamp();
        drawn = 0;
        App.Step();
        var submit = Stopwatch.GetElapsedTime(updated, drawn);
        return new FrameTimes(submit.TotalMilliseconds, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
    }

    protected internal override void OnCreated()
    {
        // No anti-aliasing, like the other renderer.
        App.RenderPipeline.MaximumDetail = RenderPipeline.LowestDetail;
        var camera = Object.Add<Camera>();
        camera.FieldOfView = Crowd.FieldOfView;
        camera.Near = Crowd.Near;
        camera.Far = Crowd.Far;

        Transform.Position = new Vector3(0, 0, -Crowd.CameraDistance);
        Object.Add<DirectionalLight>();
        var template = CreateTemplate();
        for (var i = 0; i < Crowd.Figures; i++)
        {
            var figure = template.Copy();
            figure.Transform.Position = Crowd.PositionOf(i);
            figure.Get<Animator>()!.Play("sway", Crowd.PhaseOf(i));
        }
    }

    /// <summary>Like the other renderer's, the time starts after the window's events have been read.</summary>
    protected internal override void OnUpdate() => updated = Stopwatch.GetTimestamp();

    /// <summary>The first GUI pass follows the cameras' last draw call.</summary>
    protected internal override void OnGui()
    {
        if (drawn == 0) drawn = Stopwatch.GetTimestamp();
    }

    SceneObject CreateTemplate()
    {
        var template = App.World.CreateTemplate("figure");
        var bones = new Transform[Crowd.Bones];
        for (var i = 0; i < bones.Length; i++)
        {
            bones[i] = App.World.Create("bone", i == 0 ? template.Transform : bones[i - 1]).Transform;
            bones[i].LocalPosition = Crowd.OffsetOf(i);
        }
        template.Add<Skeleton>().Bones = bones;
        template.Add<Animator>().Controller = new AnimatorController([new AnimatorState("sway", Crowd.Clip)]);
        var renderer = template.Add<SkinnedMeshRenderer>();
        renderer.Mesh = Crowd.Mesh;
        renderer.SharedMaterial = new Material(App.RenderPipeline.Shaders.Find(ShaderLibrary.Diffuse)!);
        return template;
    }
}
