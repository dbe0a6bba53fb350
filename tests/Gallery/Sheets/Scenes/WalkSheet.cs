/*
 * Moves a hero over a scene's navigation mesh and lets streaming, fog and camera follow. Build
 * loads the scene, the mesh and the hero, then runs the first update itself. An update either
 * jumps between the fixed stops or calls Run, which uses up a queue of path corners and asks for a
 * new path once it is empty. Only then are the view and the camera moved, so both see the hero's
 * new position.
 */
using System.Globalization;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Navigation;

namespace Vorn.Gallery.Sheets;

/// <summary>
/// A hero runs round a scene on its navigation mesh, seen by the follow camera. With the arguments "X Z ..." the hero stands at
/// each of these points in turn instead. The argument "near" zooms in.
/// </summary>
/// <param name="tour">The x and z of the points that the hero runs through, over and over.</param>
sealed class WalkSheet(string scene, Vector2[] tour) : Sheet, IDisposable
{
    const float Speed = 4.5f, TurnRate = 10, SecondsPerStop = 0.5f;
    const string ZoomedIn = "near";

    readonly Queue<Vector3> corners = [];
    readonly FollowCam follow = new();
    SceneView view = null!;
    NavMesh mesh = null!;
    NavMeshQuery query = null!;
    Vector2[] stops = [];
    int leg;
    float elapsed;

    public override bool IsFullScreen => true;

    public Transform Hero { get; private set; } = null!;

    public static WalkSheet Valley() => new("valley",
    [
        new(0, -3), new(2, 22), new(19, 38), new(0, 27), new(-24, 33), new(-23, 2), new(-18, -16), new(-10, -27), new(10, -27),
        new(20, -16), new(25, 11), new(12, -13),
    ]);

    public static WalkSheet Cave() => new("cave", [new(0, -14), new(0, -2), new(0, 20)]);

    public override void Build(Transform area)
    {
        view = new SceneView(scene, Transform);
        var camera = SceneView.CameraOf(scene);
        view.Camera.FieldOfView = camera.fieldOfView;
        follow.StartState(view.Camera);
        view.Camera.Transform.SetParent(Transform);
        follow.UploadData(camera);
        if (Arguments.Contains(ZoomedIn)) follow.Ratio = 0;
        mesh = Art.Find<NavmeshVOData>($"scene/nav/{scene}").serializer.Reconstitute();
        query = new NavMeshQuery(mesh);
        var numbers = Arguments.Where(static word => word != ZoomedIn)
            .Select(static word => float.Parse(word, CultureInfo.InvariantCulture));
        // An odd last number serves as both x and z: "3 4 5" gives the stops (3, 4) and (5, 5).
        stops = [.. numbers.Chunk(2).Select(static pair => new Vector2(pair[0], pair[^1]))];
        var figure = Figure.Create("person_sword+sword_1", Transform);
        figure.Animator.Play(stops.Length > 0 ? "idle" : "run");
        Hero = figure.Transform;
        Hero.Position = OnFloor(tour[0]);
        if (stops.Length > 0) Hero.Rotation = Rotation.FromYaw(160);
        // Streams in the objects and places the camera before the first regular update.
        OnUpdate();
    }

    public void Dispose()
    {
        query.Dispose();
        mesh.Dispose();
    }

    protected override void OnUpdate()
    {
        elapsed += App.Clock.Delta;
        // With three stops, 1.6 s gives (int)3.2 = 3, and 3 % 3 leads back to the first stop.
        if (stops.Length > 0) Hero.Position = OnFloor(stops[(int)(elapsed / SecondsPerStop) % stops.Length]);
        else Run(App.Clock.Delta);
        view.Follow(Hero.Position);
        follow.Follow(Hero.Position, Hero.Position);
    }

    protected override void OnDestroyed()
    {
        SceneView.Leave();
        Dispose();
    }

    void Run(float seconds)
    {
        if (corners.Count == 0)
        {
            // The leg is raised before use because the hero already stands at tour[0]; the modulo
            // closes the loop.
            foreach (var corner in query.FindPath(Hero.Position, OnFloor(tour[++leg % tour.Length]))) corners.Enqueue(corner);
        }
        // Without a path the hero stands still for this frame, and the next update tries the
        // following point.
        if (!corners.TryPeek(out var next)) return;
        var ahead = (next - Hero.Position) with { Y = 0 };
        // At 60 frames a second a step is 0.075 m. A corner within one step is taken exactly,
        // which prevents overshooting and keeps a zero vector from being normalized.
        if (ahead.Length() <= Speed * seconds)
        {
            Hero.Position = corners.Dequeue();
            return;
        }
        var position = Hero.Position + (ahead.Normalized() * Speed * seconds);
        Hero.Position = query.FindVertically(position) ?? position;
        // At 60 frames a second this turns a sixth of the remaining angle; the cap matters for
        // frames longer than 0.1 s.
        Hero.Rotation = Quaternion.Slerp(Hero.Rotation, Rotation.Look(ahead), Math.Min(TurnRate * seconds, 1));
    }

    Vector3 OnFloor(Vector2 point)
    {
        var position = new Vector3(point.X, 0, point.Y);
        return query.FindVertically(position) ?? position;
    }
}
