using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>
/// Every figure from the game's camera, each playing the clips of its skeleton in turn. Arguments: a clip to repeat instead,
/// and the figures to show.
/// </summary>
sealed class FigureSheet : Sheet
{
    const int Columns = 4;
    const float ColumnWidth = 1.55f, RowDepth = 2.5f, Yaw = 155;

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
        var camera = App.World.Create("camera", Transform).Add<Camera>();
        (camera.Layers, camera.Background, camera.FieldOfView) = (Layers.Default, Palette.Paper, 48);
        camera.Transform.Position = new Vector3(0, 9, -10.7f);
        camera.Transform.LookAt(Vector3.Zero);

        var looks = Arguments.Count > 1 ? Arguments.Skip(1) : Figure.AllNames().Select(Armed);
        foreach (var (index, look) in looks.Index())
        {
            var figure = Figure.Create(look, Transform);
            var (row, column) = Math.DivRem(index, Columns);
            var x = (column - ((Columns - 1) / 2f)) * ColumnWidth * (0.85f + (0.13f * row));
            (figure.Transform.Position, figure.Transform.Euler) = (new(x, 0, (row * RowDepth) - 4.5f), new(0, Yaw, 0));
            var feet = camera.WorldToScreen(figure.Transform.Position).Xy() - Bounds.Min;
            cast.Add((figure, area.PutText(new Rect(feet.X - 80, feet.Y - 58, 160, 24), 15, "", TextAnchor.UpperCenter)));
            Play(cast[^1], Arguments.Count > 0 ? Arguments[0] : "idle");
        }
    }

    protected override void OnUpdate()
    {
        foreach (var member in cast)
        {
            var (states, current) = (member.Figure.Animator.Controller!.States, member.Figure.Animator.CurrentState);
            if (current.NormalizedTime < 1) continue;
            var next = states.SkipWhile(state => state != current.State).ElementAtOrDefault(1) ?? states[0];
            Play(member, Arguments.Count > 0 ? current.State!.Name : next.Name);
        }
    }

    static string Armed(string name) => name + Weapons.GetValueOrDefault(name);

    static void Play((Figure Figure, Text Label) member, string state)
    {
        if (!member.Figure.Animator.HasState(state)) return;
        member.Figure.Animator.Play(state);
        member.Label.Content = state;
    }
}
