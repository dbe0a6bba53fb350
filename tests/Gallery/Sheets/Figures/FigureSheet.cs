/*
 * Shows figures in a grid before one distant camera and keeps them moving. Build turns each cell's
 * place in pixels into metres on the plane through the origin that faces the camera, and puts a
 * figure and its label there. OnUpdate goes through the cast list and starts another clip for each
 * figure whose clip has ended. Both use the static Play, which keeps label and clip in step.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>
/// Every figure as the game's camera sees it, each playing the clips of its skeleton in turn. Arguments: a clip to repeat
/// instead, and the figures to show.
/// </summary>
sealed class FigureSheet : Sheet
{
    const int Columns = 4;
    const float Yaw = 150, FeetBelowCenter = 50;

    // How the game's camera sees the player.
    const float Pitch = 40, PixelsPerMetre = 103;

    // Much further away than the game's camera, so that every figure is seen from the same angle.
    const float Distance = 50;

    // Metres; a larger figure is scaled down to fit its cell.
    const float MaxSize = 2.2f;

    static readonly Dictionary<string, string> Weapons = new()
    {
        ["person_sword"] = "+sword_1",
        ["person_shimmer"] = "+sword_2+flow",
        ["person_caster"] = "+brush_1",
        ["person_woman"] = "+fan_1",
        ["person_bandit"] = "+dagger_1+dagger_1",
        ["person_elder"] = "+staff_1",
    };

    readonly List<(Figure Figure, Text Label)> cast = [];

    public override bool IsFullScreen => true;

    public override void Build(Transform area)
    {
        var camera = AddCamera();
        // The first argument is the clip, so figures are named from the second on; a clip alone
        // still shows every figure.
        var looks = (Arguments.Count > 1 ? Arguments.Skip(1) : Figure.AllNames().Select(Armed)).ToList();
        // Ten figures need 2.5 rows, rounded up to 3, which makes cells of 180 by about 427
        // pixels. The cast to float prevents an integer division that would drop the last row.
        var cell = new Vector2(SheetBrowser.Width / Columns, SheetBrowser.Height / MathF.Ceiling((float)looks.Count / Columns));
        foreach (var (index, look) in looks.Index())
        {
            var (row, column) = Math.DivRem(index, Columns);
            // Y grows upwards, so row 0 is the bottom one.
            var center = (cell * new Vector2(column + 0.5f, row + 0.5f)) - (Vector2.UnitY * FeetBelowCenter);
            // In the first column the centre is at 90 pixels, which gives (90 - 360) / 103, or
            // about 2.6 metres to the left.
            var offset = (center - (new Vector2(SheetBrowser.Width, SheetBrowser.Height) / 2)) / PixelsPerMetre;
            var figure = Figure.Create(look, Transform);
            figure.Transform.Position = (camera.Transform.Right * offset.X) + (camera.Transform.Up * offset.Y);
            figure.Transform.Euler = new Vector3(0, Yaw, 0);
            // A size of 4.4 metres gives a scale of 0.5; small figures are not enlarged.
            figure.Transform.LocalScale = new Vector3(MathF.Min(1, MaxSize / figure.Size));
            // Labels are placed relative to the area, which starts at Bounds.Min, while the centre
            // is in screen pixels.
            var label = center - Bounds.Min - new Vector2(cell.X / 2, 60);
            cast.Add((figure, area.PutText(new Rect(label.X, label.Y, cell.X, 20), 15, "", TextAnchor.UpperCenter)));
            Play(cast[^1], Arguments.Count > 0 ? Arguments[0] : "idle");
        }
    }

    protected override void OnUpdate()
    {
        foreach (var member in cast)
        {
            var (states, current) = (member.Figure.Animator.Controller!.States, member.Figure.Animator.CurrentState);
            if (current.NormalizedTime < 1) continue;
            // Takes the state after the current one; after the last, it starts again at the first.
            var next = states.SkipWhile(state => state != current.State).ElementAtOrDefault(1) ?? states[0];
            Play(member, Arguments.Count > 0 ? current.State!.Name : next.Name);
        }
    }

    static string Armed(string name) => name + Weapons.GetValueOrDefault(name);

    static void Play((Figure Figure, Text Label) member, string state)
    {
        // A figure that lacks the clip keeps its current state and label.
        if (!member.Figure.Animator.HasState(state)) return;
        member.Figure.Play(state);
        member.Label.Content = state;
    }

    Camera AddCamera()
    {
        var camera = App.World.Create("camera", Transform).Add<Camera>();
        camera.Layers = Layers.Default;
        camera.Background = Palette.Paper;
        camera.Near = 1;
        // The angle at which the screen's height covers 1280 / 103, or about 12.4 metres, at
        // Distance: roughly 14.2 degrees.
        camera.FieldOfView = float.RadiansToDegrees(2 * MathF.Atan(SheetBrowser.Height / PixelsPerMetre / 2 / Distance));
        camera.Transform.Euler = new Vector3(Pitch, 0, 0);
        camera.Transform.Position = camera.Transform.Forward * -Distance;
        return camera;
    }
}
