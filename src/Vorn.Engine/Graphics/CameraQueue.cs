using System.Numerics;

namespace Vorn.Engine;

/// <summary>Draws what each camera shows: its meshes, the canvases over them, and the image passes beside it.</summary>
sealed class CameraQueue(App app, Renderer renderer, IGraphicsDevice device)
{
    readonly List<Camera> cameras = [], order = [];
    readonly Batcher canvases = new(renderer);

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
        device.Begin(PixelView(renderer.Picture, camera: null) with { Color = Color.Black, ClearDepth = true });
        // Hooks may switch cameras on and off meanwhile.
        order.Clear();
        foreach (var camera in cameras) Insert(camera);
        foreach (var camera in order)
        {
            if (camera.Running) DrawGuarded(camera);
        }
        // The canvases that belong to no camera.
        DrawGuarded(null);
    }

    public void Draw(Camera camera)
    {
        var destination = camera.Target ?? renderer.Picture;
        // A hook that has its own camera draw again would never end.
        if (camera.Drawing || !destination.Exists()) return;
        camera.Drawing = true;
        try
        {
            CallBeforeRender(camera.Object);
            var last = LastImagePass(camera.Object);
            var target = last == null
                ? destination
                : renderer.Borrow(destination.Width, destination.Height, destination.DepthBits);
            var view = ViewOf(camera, target);
            if (target != destination && (view.Color == null || !camera.FillsTarget)) renderer.Copy(destination, target);
            device.Begin(view);
            renderer.Meshes.Draw(camera, view.Values, device);
            DrawCanvases(camera, target);
            if (last != null) RunImagePasses(camera.Object, target, destination, last);
        }
        finally
        {
            camera.Drawing = false;
        }
    }

    /// <summary>Shows the screen's pixels, counted from the lower left corner. In it, nothing is too near or too far.</summary>
    public View PixelView(RenderTexture target, Camera? camera)
    {
        var toClip = new Matrix4x4(2f / app.Screen.Width, 0, 0, 0, 0, 2f / app.Screen.Height, 0, 0, 0, 0, 0, 0, -1, -1, 0, 1);
        var values = Values(target, Matrix4x4.Identity, toClip, Vector3.Zero);
        return new View(target, AreaOf(camera, target), camera, Color: null, ClearDepth: false, values, renderer.Globals);
    }

    static PixelArea AreaOf(Camera? camera, RenderTexture target)
    {
        if (camera == null) return new PixelArea(0, 0, target.Width, target.Height);
        var size = new Vector2(target.Width, target.Height);
        var (from, to) = (Vector2.Round(camera.Viewport.Min * size), Vector2.Round(camera.Viewport.Max * size));
        return new PixelArea((int)from.X, (int)from.Y, (int)(to.X - from.X), (int)(to.Y - from.Y));
    }

    static Component? LastImagePass(SceneObject beside)
    {
        for (var i = beside.Components.Count - 1; i >= 0; i--)
        {
            if (beside.Components[i] is { Running: true } component && component.Type.Has(Hook.ImagePass)) return component;
        }
        return null;
    }

    /// <summary>By insertion: there are few, and equal ones keep their order.</summary>
    void Insert(Camera camera)
    {
        var place = order.Count;
        while (place > 0 && order[place - 1].Depth > camera.Depth) place--;
        order.Insert(place, camera);
    }

    View ViewOf(Camera camera, RenderTexture target)
    {
        var values = Values(target, camera.View, camera.ToClip, camera.Transform.Position);
        Color? color = camera.Clear == CameraClear.Color ? camera.Background : null;
        var clearDepth = camera.Clear != CameraClear.Nothing;
        return new View(target, AreaOf(camera, target), camera, color, clearDepth, values, renderer.Globals);
    }

    ViewValues Values(RenderTexture target, in Matrix4x4 toCamera, in Matrix4x4 toClip, Vector3 place)
    {
        var light = renderer.Light;
        return new ViewValues
        {
            WorldToClip = toCamera * toClip,
            WorldToCamera = toCamera,
            CameraPosition = new Vector4(place, app.Clock.Time),
            LightDirection = new Vector4(light?.Transform.Forward ?? -Vector3.UnitY, 0),
            LightColor = light == null ? default : light.Color.ToVector() * light.Intensity,
            Ambient = renderer.Ambient.ToVector(),
            TargetSize = new Vector4(target.Width, target.Height, 1f / target.Width, 1f / target.Height),
        };
    }

    void DrawGuarded(Camera? camera)
    {
        try
        {
            if (camera != null) Draw(camera);
            else DrawCanvases(null, renderer.Picture);
        }
        catch (Exception e)
        {
            app.Log.Exception(e);
        }
    }

    void CallBeforeRender(SceneObject beside)
    {
        for (var i = 0; i < beside.Components.Count; i++)
        {
            var component = beside.Components[i];
            if (!component.Running || !component.Type.Has(Hook.BeforeRender)) continue;
            try
            {
                component.OnBeforeRender();
            }
            catch (Exception e)
            {
                app.Log.Exception(e);
            }
        }
    }

    void DrawCanvases(Camera? camera, RenderTexture target)
    {
        app.Canvases.Draw(camera!, canvases);
        if (canvases.IsEmpty) return;
        device.Begin(PixelView(target, camera));
        canvases.Flush(device);
    }

    /// <summary>Each takes what the one before has made; the last one draws into the camera's own target.</summary>
    void RunImagePasses(SceneObject beside, RenderTexture source, RenderTexture destination, Component last)
    {
        for (var i = 0; source != destination; i++)
        {
            // A last one that was switched off or taken away meanwhile is made up for by a plain copy.
            var component = i < beside.Components.Count ? beside.Components[i] : last;
            if (component != last && !(component.Running && component.Type.Has(Hook.ImagePass))) continue;
            var next = component == last ? destination : renderer.Borrow(destination.Width, destination.Height);
            try
            {
                if (component.Running) component.OnImagePass(source, next);
                else renderer.Copy(source, next);
            }
            catch (Exception e)
            {
                app.Log.Exception(e);
                renderer.Copy(source, next);
            }
            renderer.Return(source);
            source = next;
        }
    }
}
