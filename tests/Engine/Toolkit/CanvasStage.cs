using System.Numerics;

namespace Vorn.Engine.Tests;

/// <summary>A 100 x 200 pixel stage with a camera and one canvas, for testing canvas rendering.</summary>
sealed class CanvasStage : IDisposable
{
    public CanvasStage()
    {
        Stage = new Stage(100, 200);
        Camera = World.Create("camera").Add<Camera>();
        Camera.Orthographic = true;
        Camera.HalfHeight = 100;
        Camera.Near = -500;
        Camera.Far = 500;
        Camera.Transform.Position = new Vector3(50, 100, 0);
        Canvas = AddCanvas("canvas");
    }

    public Stage Stage { get; }
    public World World => Stage.World;
    public Camera Camera { get; }
    public Canvas Canvas { get; }

    public Canvas AddCanvas(string name, int order = 0, Transform? parent = null)
    {
        var canvas = World.Create(name, parent).Add<Canvas>();
        canvas.Camera = Camera;
        canvas.SortingOrder = order;
        return canvas;
    }

    /// <summary>Adds a plain image with its bottom left corner at (x, y). The name is stored in its red channel.</summary>
    public Image AddImage(byte name, float x = 0, float y = 0, float size = 10, Component? parent = null)
    {
        var image = World.Create(name.ToString(), (parent ?? Canvas).Transform).Add<Image>();
        image.Color = new Color32(name, 0, 0);
        var rect = image.Transform.Rect!;
        rect.Pivot = Vector2.Zero;
        rect.SizeDelta = new Vector2(size);
        image.Transform.Position = new Vector3(x, y, 0);
        return image;
    }

    /// <summary>Steps one frame and records what the canvases draw for a camera.</summary>
    public RecordingPainter Draw(Camera? camera = null)
    {
        Stage.Step();
        var painter = new RecordingPainter();
        Stage.App.Canvases.Draw(camera ?? Camera, painter);
        return painter;
    }

    /// <summary>Returns the image names in draw order, with "(" and ")" around masked content.</summary>
    public string DrawOrder()
    {
        var quads = Draw().Batches.SelectMany(batch => batch.Vertices.Chunk(4), (batch, quad) => Name(batch, quad[0]));
        return string.Join(' ', quads);
    }

    public void Dispose() => Stage.Dispose();

    static string Name(RecordingPainter.Batch batch, Vertex vertex)
    {
        var written = (int)(batch.Material?.GetFloat("_StencilWriteMask") ?? 0);
        if (written == 0) return vertex.Color.R.ToString();
        return ((int)batch.Material!.GetFloat("_Stencil") & written) == 0 ? ")" : $"{vertex.Color.R}(";
    }
}
