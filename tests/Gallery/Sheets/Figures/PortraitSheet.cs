using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>
/// One figure close up, turning slowly after the first second. Arguments: the figure, the clip, the height that the
/// camera looks at, and the metres from the top of the screen to the bottom.
/// </summary>
sealed class PortraitSheet : Sheet
{
    const float FieldOfView = 30, StartYaw = 168, DegreesPerSecond = 45;

    Figure figure = null!;
    float age;

    public override bool IsFullScreen => true;

    public override void Build(Transform area)
    {
        figure = Figure.Create(Arguments.ElementAtOrDefault(0) ?? "person_sword+sword_1", Transform);
        figure.Play(Arguments.ElementAtOrDefault(1) ?? "idle");
        area.PutText(new Rect(0, -100, 300, 24), 16, $"{figure.TriangleCount} triangles").Color = Palette.WetInk;
        var (center, height) = (Vector3.UnitY * Number(2, 1.05f), Number(3, 2.7f));
        var camera = App.World.Create("camera", Transform).Add<Camera>();
        camera.Layers = Layers.Default;
        camera.Background = Palette.Paper;
        camera.FieldOfView = FieldOfView;
        camera.Transform.Euler = new Vector3(6, 0, 0);
        var distance = height / 2 / MathF.Tan(float.DegreesToRadians(FieldOfView / 2));
        camera.Transform.Position = center - (camera.Transform.Forward * distance);
    }

    protected override void OnUpdate()
    {
        age += App.Clock.Delta;
        figure.Transform.Euler = new Vector3(0, StartYaw - (MathF.Max(0, age - 1) * DegreesPerSecond), 0);
    }

    float Number(int index, float fallback) =>
        index < Arguments.Count ? float.Parse(Arguments[index], CultureInfo.InvariantCulture) : fallback;
}
