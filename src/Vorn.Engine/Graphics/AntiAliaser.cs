namespace Vorn.Engine;

public enum AntiAliasing
{
    None,

    /// <summary>One full-screen pass that blurs along edges; far cheaper than MSAA under software rendering.</summary>
    Fxaa,
    Msaa,
}

/// <summary>Draws a camera's 3D scene with anti-aliasing, through a temporary render texture.</summary>
sealed class AntiAliaser(RenderPipeline pipeline, IGraphicsDevice device)
{
    const int Samples = 4;

    Material Fxaa => field ??= new Material(pipeline.Shaders.Find(ShaderLibrary.Fxaa)!);

    /// <summary>The device's current view must be <paramref name="view"/>, with nothing drawn yet.</summary>
    /// <param name="leavesFxaa">The caller applies FXAA where it is due, as a part of its own image pass.</param>
    /// <returns>True if FXAA was left to the caller.</returns>
    public bool Draw(DrawList draws, in View view, bool leavesFxaa)
    {
        var method = draws.IsEmpty ? AntiAliasing.None : MethodFor(draws.Camera);
        var isLeft = method == AntiAliasing.Fxaa && leavesFxaa;
        if (method == AntiAliasing.None || isLeft)
        {
            draws.Flush(device);
            return isLeft;
        }
        var target = view.Target;
        var scene = pipeline.Pool.Rent(target.Width, target.Height, target.DepthBits, method == AntiAliasing.Msaa ? Samples : 1);
        device.Begin(view with { Target = scene });
        draws.Flush(device);
        if (method == AntiAliasing.Msaa) device.Resolve(scene, target);
        else pipeline.Blit(scene, target, Fxaa);
        pipeline.Return(scene);
        return false;
    }

    /// <summary>
    /// Only perspective cameras that paint their whole target qualify: the world camera and the previews. The interface, map
    /// and shadow cameras are orthographic or draw over another camera's image.
    /// </summary>
    AntiAliasing MethodFor(Camera camera)
    {
        if (pipeline.MaximumDetail <= RenderPipeline.LowestDetail) return AntiAliasing.None;
        if (camera.Orthographic || camera.Clear != CameraClear.Color || !camera.FillsTarget) return AntiAliasing.None;
        // A preview is small, and its transparent background needs true coverage.
        var isPreview = camera.Target != null;
        return isPreview && device.AntiAliasing != AntiAliasing.None ? AntiAliasing.Msaa : device.AntiAliasing;
    }
}
