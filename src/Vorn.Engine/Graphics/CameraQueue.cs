/*
 * Draws a frame by running the enabled cameras in turn; an exception in one is logged and the next
 * still draws. Cameras register through Add and Remove. The parameterless Draw clears the screen
 * target, sorts a copy of the list and ends with the canvases that belong to no camera.
 * Draw(Camera) does the work for one camera and also serves Camera.Render directly. If the camera
 * has image passes, it draws into a rented texture, which RunImagePasses then filters step by step
 * into the real destination.
 */
using System.Numerics;

namespace Vorn.Engine;

/// <summary>Renders the enabled cameras by depth: for each, its meshes, then its canvases, then its image passes.</summary>
sealed class CameraQueue(App app, RenderPipeline pipeline, IGraphicsDevice device)
{
    readonly ShaderGlobals noGlobals = new();
    /// <summary>
    /// The list keeps the order of enabling, which decides between cameras of equal depth and which
    /// of several main cameras FindMain returns.
    /// </summary>
    readonly List<Camera> cameras = [], sorted = [];
    readonly AntiAliaser antiAliaser = new(pipeline, device);
    readonly Batcher canvases = new(pipeline);

    public void Add(Camera camera) => cameras.Add(camera);

    public void Remove(Camera camera) => cameras.Remove(camera);

    public Camera? FindMain()
    {
        foreach (var camera in cameras)
        {
            if (camera.Tag == Camera.MainTag) return camera;
        }
        return null;
    }

    public void Draw()
    {
        device.Begin(PixelView(pipeline.ScreenTarget, camera: null) with { ClearColor = Color.Black, ClearDepth = true });
        // Iterate over a copy: hooks may enable or disable cameras during rendering.
        sorted.Clear();
        foreach (var camera in cameras) Insert(camera);
        foreach (var camera in sorted)
        {
            // Checked at the camera's turn, since a hook of an earlier camera may have disabled
            // it. One enabled meanwhile waits for the next frame.
            if (camera.Running) DrawGuarded(camera);
        }
        // Canvases that have no camera.
        DrawGuarded(null);
    }

    public void Draw(Camera camera)
    {
        var destination = camera.Target ?? pipeline.ScreenTarget;
        // A hook that renders its own camera would recurse forever.
        if (camera.IsRendering || !destination.Exists()) return;
        camera.IsRendering = true;
        try
        {
            CallBeforeRender(camera.Object);
            // Looked up after the hooks above, so that a pass they enable or disable is counted
            // correctly.
            var (last, passCount) = ImagePassesOf(camera.Object);
            var target = last == null
                ? destination
                : pipeline.Rent(destination.Width, destination.Height, destination.DepthBits);
            var view = ViewOf(camera, target);
            // The last pass writes the whole destination, so whatever the camera won't repaint
            // must be in the rented texture first. With a viewport of (0.5, 0, 0.5, 1), for
            // example, the left half has to survive from earlier cameras.
            if (target != destination && (view.ClearColor == null || !camera.FillsTarget)) pipeline.Copy(destination, target);
            device.Begin(view);
            var fxaaPass = last as IFxaaPass;
            // FXAA must not blur the canvases, which are drawn before the image passes.
            var leavesFxaa = fxaaPass != null && passCount == 1 && !app.Canvases.HasLayers(camera);
            var needsFxaa = antiAliaser.Draw(pipeline.Queue.Cull(camera, view.Values), view, leavesFxaa);
            // Assigned on every render, also when false, so that the pass doesn't act on the
            // previous result.
            fxaaPass?.NeedsFxaa = needsFxaa;
            DrawCanvases(camera, target);
            if (last != null) RunImagePasses(camera.Object, target, destination, last);
        }
        finally
        {
            // Reset even after an exception; otherwise the check at the top would skip this camera
            // from then on.
            camera.IsRendering = false;
        }
    }

    /// <summary>A view in screen pixels, with the origin at the lower left and no near or far clipping.</summary>
    public View PixelView(RenderTexture target, Camera? camera)
    {
        // Maps x from 0..width to -1..1, and y likewise: on a screen 1920 wide, x = 960 gives 960
        // * 2 / 1920 - 1 = 0. Z always becomes 0, so depth can't clip anything. The units are
        // screen pixels even if the target has another size.
        var toClip = new Matrix4x4(2f / app.Screen.Width, 0, 0, 0, 0, 2f / app.Screen.Height, 0, 0, 0, 0, 0, 0, -1, -1, 0, 1);
        var values = Values(target, Matrix4x4.Identity, toClip, Vector3.Zero);
        return new View(target, AreaOf(camera, target), camera, ClearColor: null, ClearDepth: false, values, pipeline.Globals);
    }

    static PixelArea AreaOf(Camera? camera, RenderTexture target)
    {
        if (camera == null) return new PixelArea(0, 0, target.Width, target.Height);
        var size = new Vector2(target.Width, target.Height);
        // Rounds the edges rather than the size, so that adjacent viewports neither overlap nor
        // leave a gap. Thirds of 100 pixels get the edges 0, 33, 67 and 100, hence widths of 33,
        // 34 and 33.
        var (from, to) = (Vector2.Round(camera.Viewport.Min * size), Vector2.Round(camera.Viewport.Max * size));
        return new PixelArea((int)from.X, (int)from.Y, (int)(to.X - from.X), (int)(to.Y - from.Y));
    }

    static (Component? Last, int Count) ImagePassesOf(SceneObject cameraObject)
    {
        var (last, count) = ((Component?)null, 0);
        for (var i = 0; i < cameraObject.Components.Count; i++)
        {
            if (cameraObject.Components[i] is not { Running: true } component || !component.Type.Has(Hook.ImagePass)) continue;
            last = component;
            count++;
        }
        return (last, count);
    }

    /// <summary>Insertion sort by depth: it is stable, and there are few cameras.</summary>
    void Insert(Camera camera)
    {
        // With depths 0 and 2 in the list, a camera of depth 1 starts at index 2, moves before the
        // 2 and stops at index 1.
        var index = sorted.Count;
        while (index > 0 && sorted[index - 1].Depth > camera.Depth) index--;
        sorted.Insert(index, camera);
    }

    View ViewOf(Camera camera, RenderTexture target)
    {
        var values = Values(target, camera.ViewMatrix, camera.ProjectionMatrix, camera.Transform.Position);
        Color? color = camera.Clear == CameraClear.Color ? camera.Background : null;
        var clearDepth = camera.Clear != CameraClear.Nothing;
        var globals = pipeline.Globals;
        if (camera.StudioLight is { } light)
        {
            // The studio light is given in camera space but shaders get a world direction, so it
            // turns with the camera. The scene's ambient light still applies.
            var direction = Vector3.Transform(light.Normalized(), camera.Transform.Rotation);
            values = values with { LightDirection = new Vector4(direction, 1), LightColor = Vector4.One };
            globals = noGlobals;
        }
        return new View(target, AreaOf(camera, target), camera, color, clearDepth, values, globals);
    }

    /// <summary>
    /// Vectors are rows, so the camera matrix comes first in the product. Without a light, the
    /// direction points down with a W of 0 and the colour is zero.
    /// </summary>
    ViewConstants Values(RenderTexture target, in Matrix4x4 toCamera, in Matrix4x4 toClip, Vector3 cameraPosition)
    {
        var light = pipeline.Light;
        return new ViewConstants
        {
            WorldToClip = toCamera * toClip,
            WorldToCamera = toCamera,
            CameraPosition = new Vector4(cameraPosition, app.Clock.ShaderTime),
            LightDirection = light == null ? -Vector4.UnitY : new Vector4(light.Transform.Forward, 1),
            LightColor = light == null ? default : light.Color.ToVector() * light.Intensity,
            Ambient = pipeline.Ambient.ToVector(),
            TargetSize = new Vector4(target.Width, target.Height, 1f / target.Width, 1f / target.Height),
        };
    }

    void DrawGuarded(Camera? camera)
    {
        try
        {
            if (camera != null) Draw(camera);
            else DrawCanvases(null, pipeline.ScreenTarget);
        }
        catch (Exception e)
        {
            app.Log.Exception(e);
        }
    }

    void CallBeforeRender(SceneObject cameraObject)
    {
        for (var i = 0; i < cameraObject.Components.Count; i++)
        {
            var component = cameraObject.Components[i];
            if (component.Running && component.Type.Has(Hook.BeforeRender)) app.Guard(component, static c => c.OnBeforeRender());
        }
    }

    void DrawCanvases(Camera? camera, RenderTexture target)
    {
        app.Canvases.Draw(camera!, canvases);
        if (canvases.IsEmpty) return;
        device.Begin(PixelView(target, camera));
        canvases.Flush(device);
    }

    /// <summary>Chains the image passes: each reads the previous output, and the last writes to the destination.</summary>
    void RunImagePasses(SceneObject cameraObject, RenderTexture source, RenderTexture destination, Component last)
    {
        // Ends once the last pass has made the destination the new source. With passes A and B, A
        // reads the camera's texture and writes a rented one, then B reads that and writes the
        // destination. Each source is returned after use, including the one that Draw rented, so
        // the caller must not touch it afterwards.
        for (var i = 0; source != destination; i++)
        {
            // If the last pass was disabled or removed in the meantime, a plain copy replaces it.
            var component = i < cameraObject.Components.Count ? cameraObject.Components[i] : last;
            if (component != last && !(component.Running && component.Type.Has(Hook.ImagePass))) continue;
            var next = component == last ? destination : pipeline.Rent(destination.Width, destination.Height);
            try
            {
                if (component.Running) component.OnImagePass(source, next);
                else pipeline.Copy(source, next);
            }
            catch (Exception e)
            {
                app.Log.Exception(e);
                // Passes the unfiltered image on, so that a failing pass loses only its own
                // effect.
                pipeline.Copy(source, next);
            }
            pipeline.Return(source);
            source = next;
        }
    }
}
