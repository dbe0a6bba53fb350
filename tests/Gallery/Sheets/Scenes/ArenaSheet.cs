using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Protocol;

namespace Vorn.Gallery.Sheets;

/// <summary>The arena with three fighters, from each of its two fixed cameras in turn.</summary>
sealed class ArenaSheet : Sheet
{
    const float SecondsPerShot = 2;

    /// <summary>The row of the constants table that holds the position and angles of the summit's camera.</summary>
    const int SummitCameraRow = 94908;

    static readonly (string Look, Vector3 Position, float Yaw)[] Fighters =
    [
        ("person_sword+sword_1", new(-1.7f, 0, -1), 50),
        ("person_caster+brush_1", new(0, 0, 0.4f), 230),
        ("person_sword+sword_1", new(1.8f, 0, 1.9f), 230),
    ];

    CamPosData[] shots = [];
    SceneView view = null!;
    float elapsed;

    public override bool IsFullScreen => true;

    /// <summary>The index of the camera in use.</summary>
    public int Shot
    {
        get => (int)(elapsed / SecondsPerShot) % shots.Length;
        set => elapsed = value * SecondsPerShot;
    }

    public override void Build(Transform area)
    {
        shots = [DuelCamera(), SummitCamera()];
        view = new SceneView("arena", Transform);
        view.Follow(Vector3.Zero);
        foreach (var (look, position, yaw) in Fighters)
        {
            var fighter = Figure.Create(look, Transform).Transform;
            fighter.Position = position;
            fighter.Rotation = Rotation.FromYaw(yaw);
        }
        OnUpdate();
    }

    protected override void OnUpdate()
    {
        elapsed += App.Clock.Delta;
        var (camera, shot) = (view.Camera, shots[Shot]);
        camera.Transform.Position = shot.offset;
        camera.Transform.Euler = shot.angle;
        camera.FieldOfView = shot.fieldOfView;
    }

    protected override void OnDestroyed() => SceneView.Leave();

    /// <summary>The map gives its offset from the player, who is the first fighter.</summary>
    static CamPosData DuelCamera()
    {
        var camera = SceneView.CameraOf("duel");
        return camera with { offset = Fighters[0].Position + camera.offset };
    }

    static CamPosData SummitCamera()
    {
        var table = File.ReadAllBytes(Path.Combine(Art.Folder, "world", "exlfile", "constecont.bytes"));
        var row = MessageCodec.Decode<ConstECont_Assemble>(table).constEContList.Single(static row => row.id == SummitCameraRow);
        var vectors = Records.Read<Vector3[]>($"[{row.content}]")!;
        return SceneView.CameraOf("summit") with { offset = vectors[0], angle = vectors[1] };
    }
}
