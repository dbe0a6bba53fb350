/*
 * Lays out many scene models in a grid that fills the screen, all drawn by one camera. Build lists
 * the names, picks the grid and writes a label at the foot of each cell; Show then copies each
 * model, measures it and scales and places it so that it lands in its cell. The camera has to be
 * set up first, because Show reads its rotation.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>
/// Every piece in scene/go except the scenes' ground chunks, each scaled to fill its cell and seen at the game camera's angle.
/// Arguments select pieces by the start of their names.
/// </summary>
sealed class ScenerySheet : Sheet
{
    const float Pitch = 40, Distance = 60, FieldOfView = 16, LabelHeight = 18;

    public override bool IsFullScreen => true;

    public override void Build(Transform area)
    {
        var camera = App.World.Create("camera", Transform).Add<Camera>();
        camera.FieldOfView = FieldOfView;
        // The pieces are centred 60 metres away, so this range of 30 to 120 leaves room on both
        // sides.
        camera.Near = Distance / 2;
        camera.Far = Distance * 2;
        camera.Clear = CameraClear.Color;
        camera.Background = Palette.Paper;
        camera.Layers = ~Layers.UI;
        camera.Transform.Euler = new Vector3(Pitch, 0, 0);

        var names = PieceNames();
        // 100 pieces give sqrt(62), rounded to 8 columns, and so 13 rows. At least one column
        // keeps the divisions below valid when nothing matches.
        var columns = Math.Max(1, (int)MathF.Round(MathF.Sqrt(names.Count * 0.62f)));
        var cell = new Vector2(SheetBrowser.Width / columns, SheetBrowser.Height / MathF.Ceiling((float)names.Count / columns));
        foreach (var (index, name) in names.Index())
        {
            // Y grows upwards, so the first row is measured down from the top of the screen.
            var corner = new Vector2(index % columns * cell.X, SheetBrowser.Height - (((index / columns) + 1) * cell.Y));
            area.Parent!.PutText(new Rect(corner.X, corner.Y, cell.X, LabelHeight), 12, name, TextAnchor.MiddleCenter);
            Show(name, camera, new Rect(corner.X, corner.Y + LabelHeight, cell.X, cell.Y - LabelHeight));
        }
    }

    /// <summary>
    /// Loads each candidate to leave out those without a renderer, which have no bounds to scale
    /// by.
    /// </summary>
    List<string> PieceNames() =>
    [
        .. Directory.EnumerateFiles(Path.Combine(Art.Folder, "world", "scene", "go"))
            .Select(static file => Path.GetFileNameWithoutExtension(file))
            .Where(static name => !name.Contains("_chunk"))
            .Where(name => Arguments.Count == 0 || Arguments.Any(start => name.StartsWith(start, StringComparison.Ordinal)))
            .Where(static name => Art.Find<SceneObject>($"scene/go/{name}").GetAll<Renderer>(includeInactive: true).Count > 0)
            .Order(StringComparer.Ordinal),
    ];

    /// <param name="cell">In screen pixels.</param>
    void Show(string name, Camera camera, Rect cell)
    {
        // Uses the angle in place of its tangent, because a constant can't call a method. At 8
        // degrees that is 0.1396 for 0.1405, under one percent off.
        const float MetresPerPixel = 2 * Distance * (FieldOfView / 2 * MathF.PI / 180) / SheetBrowser.Height;
        var piece = Art.Find<SceneObject>($"scene/go/{name}").Copy(Transform);
        var renderers = piece.GetAll<Renderer>();
        var min = renderers.Select(static renderer => renderer.Bounds.Min).Aggregate(Vector3.Min);
        var max = renderers.Select(static renderer => renderer.Bounds.Max).Aggregate(Vector3.Max);
        var size = max - min;
        // Height as the tilted camera sees it, where depth counts too: a size of (2, 1, 4) gives
        // 0.77 + 2.57 = 3.34. A tall, thin piece keeps its plain height, which is then larger.
        var onScreen = new Vector2(size.X, Math.Max(size.Y, Vector3.Dot(size, camera.Transform.Up)));
        // The tighter direction decides, and 5 percent stays free as a margin.
        var scale = 0.95f * MetresPerPixel * Math.Min(cell.Size.X / onScreen.X, cell.Size.Y / onScreen.Y);
        var screen = new Vector2(SheetBrowser.Width, SheetBrowser.Height);
        var fromCenter = (cell.Min + ((cell.Size - screen) / 2)) * MetresPerPixel;
        // A point on the plane 60 metres ahead. The camera's position isn't added, so the camera
        // must stay at the origin.
        var center = Vector3.Transform(new Vector3(fromCenter, Distance), camera.Transform.Rotation);
        piece.Transform.LocalScale = new Vector3(scale);
        // Scaling moves the middle of the bounds along with the pivot's offset, so the scaled
        // middle is subtracted to centre the piece.
        piece.Transform.Position = center - ((min + max) / 2 * scale);
    }
}
