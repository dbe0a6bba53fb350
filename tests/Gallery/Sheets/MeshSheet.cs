/*
 * Shows a small still life of revolved meshes on a turning table. Build puts the light, the table
 * and two cameras under one room: the front camera draws straight into the sheet's part of the
 * screen, and the top camera draws into a texture shown in a round window. OnUpdate turns the
 * table, by the mouse during a drag and by the clock otherwise. The sheet owns the top camera's
 * texture and destroys it at the end.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>Lit meshes, seen from the front and, through a render texture, from above. Dragging rotates them.</summary>
sealed class MeshSheet : Sheet
{
    const float IdleDegreesPerSecond = 12, DegreesPerPixel = 0.5f;

    Transform table = null!;
    float lastX;

    public Camera TopCamera { get; private set; } = null!;

    public override void Build(Transform area)
    {
        var room = App.World.Create("room", Transform).Transform;
        var light = App.World.Create("light", room).Add<DirectionalLight>();
        light.Transform.Euler = new Vector3(40, 40, 0);
        light.Color = Color.White;
        table = App.World.Create("table", room).Transform;
        AddMeshes();
        // Must precede the window, which takes the texture of TopCamera.
        AddCameras(room);

        area.PutImage("moon", new Rect(400, 700, 180, 180), Art.Sprite("moon")).Object.Add<Mask>();
        var window = area.Find("moon")!.Put("window", new Rect(0, 0, 180, 180)).Object.Add<RawImage>();
        window.Texture = TopCamera.Target;
        area.PutImage("ring", new Rect(382, 682, 216, 216), Art.Sprite("ring"));
        area.PutText(new Rect(382, 650, 216, 30), 18, "from above", TextAnchor.UpperCenter).Color = Palette.WetInk;
    }

    protected override void OnUpdate()
    {
        var (input, x) = (App.Input, App.Input.MousePosition.X);
        // The frame of the press doesn't count as dragging, because the distance since lastX was
        // covered before the button went down.
        var dragged = input.MouseHeld && !input.MouseDown && Bounds.Contains(input.MousePosition);
        // Moving 10 pixels to the right turns the table by -5 degrees.
        table.Rotate(Vector3.UnitY, dragged ? (lastX - x) * DegreesPerPixel : IdleDegreesPerSecond * App.Clock.Delta);
        // Kept up to date without a drag too, so that a new drag starts from the current position
        // and doesn't jump.
        lastX = x;
    }

    protected override void OnDestroyed() => TopCamera.Target!.Destroy();

    void AddMeshes()
    {
        // The outline rises along the outside to 3.17, then goes down inside the neck, so the
        // opening shows an inner wall.
        Add("vase", "vase", Vector3.Zero, Lathe.Revolve(
            new(0, 0), new(0.42f, 0), new(0.46f, 0.08f), new(0.55f, 0.45f), new(0.95f, 1.3f), new(0.88f, 1.9f), new(0.42f, 2.35f),
            new(0.3f, 2.75f), new(0.36f, 3.05f), new(0.5f, 3.15f), new(0.46f, 3.17f), new(0.3f, 3), new(0.24f, 2.7f)));
        var cup = Lathe.Revolve(
            new(0, 0), new(0.2f, 0), new(0.21f, 0.08f), new(0.36f, 0.3f), new(0.4f, 0.58f), new(0.38f, 0.6f), new(0.33f, 0.34f),
            new(0.16f, 0.14f), new(0, 0.12f));
        Add("cup", "cup", new Vector3(1.35f, 0, -0.5f), cup);
        // Both cups use the same mesh, so changing it alters both.
        Add("cup", "cup", new Vector3(-0.7f, 0, -1.35f), cup);
        // The tray's inner floor is at 0.2 in its outline, so this offset puts it at -0.02, just
        // beneath the vase and cups that stand at 0.
        Add("tray", "tray", new Vector3(0, -0.22f, 0), Lathe.Revolve(
            new(0, 0), new(1.9f, 0), new(2.1f, 0.05f), new(2.25f, 0.24f), new(2.16f, 0.26f), new(2.05f, 0.2f), new(1.9f, 0.2f),
            new(1, 0.2f), new(0, 0.2f)));
    }

    void Add(string name, string texture, Vector3 position, Mesh mesh)
    {
        var renderer = App.World.Create(name, table).Add<MeshRenderer>();
        // Relative to the table, so the piece travels round with it.
        renderer.Transform.LocalPosition = position;
        renderer.Mesh = mesh;
        renderer.SharedMaterial = new Material(Art.Find<Shader>("shader/ink"))
        {
            MainTexture = Art.Find<Texture2D>(texture),
        };
    }

    void AddCameras(Transform room)
    {
        var front = App.World.Create("front", room).Add<Camera>();
        front.Clear = CameraClear.DepthOnly;
        front.Layers = Layers.Default;
        front.FieldOfView = 30;

        var screen = new Vector2(SheetBrowser.Width, SheetBrowser.Height);
        // The viewport is a fraction of the screen, so the sheet's bounds are divided by the
        // screen's size.
        front.Viewport = Rect.Between(Bounds.Min / screen, Bounds.Max / screen);
        front.Transform.Position = new Vector3(0, 5.4f, -13);
        front.Transform.LookAt(new Vector3(0, 1.9f, 0));

        TopCamera = App.World.Create("from above", room).Add<Camera>();
        TopCamera.Depth = -1;
        TopCamera.Layers = Layers.Default;
        TopCamera.Background = Palette.LightPorcelain;
        TopCamera.Orthographic = true;
        TopCamera.HalfHeight = 2.5f;
        // Matches the window's 180 by 180, one texel for each unit.
        TopCamera.Target = new RenderTexture(180, 180);
        TopCamera.Transform.Position = new Vector3(0, 10, 0);
        TopCamera.Transform.Euler = new Vector3(90, 0, 0);
    }
}
