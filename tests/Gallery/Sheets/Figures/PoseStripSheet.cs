using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>
/// One clip as rows of poses: from the side, from the front and from the game's camera. Arguments: the figure, the clip, the
/// metres that each cell shows across, and the seconds to show.
/// </summary>
sealed class PoseStripSheet : Sheet
{
    const int Columns = 4, Rows = 6, Poses = 8;
    const int CellWidth = SheetBrowser.Width / Columns, CellHeight = SheetBrowser.Height / Rows;

    // As far away as the game's camera, so that the outlines are as wide.
    const float Distance = 14;

    // Pitch of the camera and yaw of the figure.
    static readonly Vector2[] Views = [new(0, 90), new(0, 180), new(40, 140)];

    readonly List<RenderTexture> targets = [];

    public override bool IsFullScreen => true;

    public override void Build(Transform area)
    {
        var (look, state) = (Arguments.ElementAtOrDefault(0) ?? "person_sword+sword_1", Arguments.ElementAtOrDefault(1) ?? "run");
        var numbers = Arguments.Skip(2).Select(static text => float.Parse(text, CultureInfo.InvariantCulture)).ToList();
        for (var cell = 0; cell < Views.Length * Poses; cell++)
        {
            var (view, pose) = (Views[cell / Poses], cell % Poses);
            var figure = Figure.Create(look, Transform);
            // Far enough apart that each camera sees only its own figure.
            figure.Transform.Position = new(cell * 20, 0, 0);
            figure.Transform.Euler = new(0, view.Y, 0);
            var clip = figure.Animator.Controller!.Find(Animator.StringToHash(state))?.Clip ??
                throw new InvalidDataException($"There is no clip '{state}'.");
            var seconds = pose + 1 < numbers.Count ? numbers[pose + 1] : clip.Length * pose / (clip.Loop ? Poses : Poses - 1);
            figure.Freeze(state, seconds / clip.Length);

            targets.Add(AddCamera(figure.Transform.Position, view.X, numbers.Count > 0 ? numbers[0] : 2.1f));
            AddCell(area, cell, FormattableString.Invariant($"{state} {seconds:0.00}"));
        }
    }

    protected override void OnDestroyed() => targets.ForEach(static target => target.Destroy());

    void AddCell(Transform area, int cell, string label)
    {
        var corner = new Vector2(cell % Columns * CellWidth, (Rows - 1 - (cell / Columns)) * CellHeight) - Bounds.Min;
        var node = area.Put("cell", new Rect(corner.X, corner.Y, CellWidth, CellHeight));
        node.Object.Add<RawImage>().Texture = targets[cell];
        node.PutText(new Rect(4, CellHeight - 20, CellWidth, 20), 13, label);
    }

    RenderTexture AddCamera(Vector3 feet, float pitch, float metresAcross)
    {
        var camera = App.World.Create("camera", Transform).Add<Camera>();
        camera.Layers = Layers.Default;
        camera.Background = Palette.Paper;
        camera.Target = new RenderTexture(CellWidth, CellHeight);
        var halfHeight = metresAcross / 2 * CellHeight / CellWidth;
        camera.FieldOfView = float.RadiansToDegrees(2 * MathF.Atan(halfHeight / Distance));
        camera.Transform.Euler = new Vector3(pitch, 0, 0);
        var center = feet + (Vector3.UnitY * halfHeight * (pitch > 0 ? 0.65f : 0.93f));
        camera.Transform.Position = center - (camera.Transform.Forward * Distance);
        return camera.Target;
    }
}
