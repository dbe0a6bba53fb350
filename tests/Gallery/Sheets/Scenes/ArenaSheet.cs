using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>The arena with three fighters, from each of its two fixed cameras in turn.</summary>
sealed class ArenaSheet : Sheet
{
    const float SecondsPerShot = 2;

    // The duel's camera, and that of the other server's map.
    static readonly (Vector3 Position, float Pitch, float FieldOfView)[] Shots =
        [(new(0, 6.2f, -12.4f), 20, 48), (new(0, 19, -19.5f), 44, 60)];

    static readonly (string Look, Vector3 Position, float Yaw)[] Fighters =
    [
        ("person_sword+sword_1", new(-1.7f, 0, -1), 50),
        ("person_caster+brush_1", new(0, 0, 0.4f), 230),
        ("person_sword+sword_1", new(1.8f, 0, 1.9f), 230),
    ];

    SceneView view = null!;
    float elapsed;

    public override bool IsFullScreen => true;

    /// <summary>The index of the camera in use.</summary>
    public int Shot
    {
        get => (int)(elapsed / SecondsPerShot) % Shots.Length;
        set => elapsed = value * SecondsPerShot;
    }

    public override void Build(Transform area)
    {
        view = new SceneView("arena", Transform);
        view.Follow(Vector3.Zero);
        foreach (var (look, position, yaw) in Fighters)
        {
            var fighter = Figure.Create(look, Transform).Transform;
            (fighter.Position, fighter.Rotation) = (position, Rotation.FromYaw(yaw));
        }
        OnUpdate();
    }

    protected override void OnUpdate()
    {
        elapsed += App.Clock.Delta;
        var (position, pitch, fieldOfView) = Shots[Shot];
        (view.Camera.Transform.Position, view.Camera.Transform.Euler) = (position, new Vector3(pitch, 0, 0));
        view.Camera.FieldOfView = fieldOfView;
    }

    protected override void OnDestroyed() => SceneView.Leave();
}
