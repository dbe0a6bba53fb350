using System.Numerics;
using Vorn.Engine;

namespace Vorn.Bench;

/// <summary>
/// The figures that both renderers animate and draw: a column of 1,408 triangles on 23 bones, two bones a vertex, as many as a
/// crowd figure of the game has. Each bone is the child of the one below it.
/// </summary>
static class Crowd
{
    public const int Figures = 100, Bones = 23;
    public const float BoneLength = 0.08f, FrameSeconds = 1 / 60f;
    public const float FieldOfView = 48, CameraDistance = 18, Near = 0.3f, Far = 100;

    const int Sides = 16, Rings = 45, Keys = 31;
    const float Radius = 0.2f;

    public static Mesh Mesh { get; } = CreateMesh();

    /// <summary>One rotation track per bone, in the order of the bones.</summary>
    public static AnimationClip Clip { get; } = new()
    {
        Length = 1,
        Loop = true,
        Transforms = [.. Enumerable.Range(0, Bones).Select(CreateTrack)],
    };

    public static Vector3 PositionOf(int figure) => new((figure % 20) - 9.5f, (figure / 20 * 2.4f) - 6, 0);

    /// <summary>The clip time at which a figure starts.</summary>
    public static float PhaseOf(int figure) => (float)figure / Figures;

    /// <summary>A bone's position relative to its parent.</summary>
    public static Vector3 OffsetOf(int bone) => new(0, bone == 0 ? 0 : BoneLength, 0);

    static TransformTrack CreateTrack(int bone) => new(string.Join('/', Enumerable.Repeat("bone", bone + 1)))
    {
        Rotations =
        [
            .. Enumerable.Range(0, Keys).Select(static key => key / (Keys - 1f)).Select(time => new TrackKey<Quaternion>(
                time, Quaternion.CreateFromAxisAngle(Vector3.UnitZ, 0.08f * MathF.Sin((time * MathF.Tau) + (bone * 0.4f))))),
        ],
    };

    static Mesh CreateMesh()
    {
        var grid = Enumerable.Range(0, Rings * Sides).Select(static i => (Ring: i / Sides, Side: i % Sides)).ToArray();
        var mesh = new Mesh
        {
            Normals = [.. grid.Select(static at => Outwards(at.Side))],
            Vertices = [.. grid.Select(static at => (Outwards(at.Side) * Radius) with { Y = at.Ring * BoneLength / 2 })],
            Uv = [.. grid.Select(static at => new Vector2((float)at.Side / Sides, (float)at.Ring / Rings))],
            Weights = [.. grid.Select(static at => new BoneWeight(at.Ring / 2, (at.Ring + 1) / 2, 0, 0, new(0.5f, 0.5f, 0, 0)))],
        };
        mesh.Submeshes.Add([.. grid[..^Sides].SelectMany(static at =>
        {
            var (first, next) = ((at.Ring * Sides) + at.Side, (at.Ring * Sides) + ((at.Side + 1) % Sides));
            return new[] { first, first + Sides, next + Sides, next + Sides, next, first };
        })]);
        mesh.MarkChanged();
        return mesh;

        static Vector3 Outwards(int side) => new(MathF.Cos(side * MathF.Tau / Sides), 0, MathF.Sin(side * MathF.Tau / Sides));
    }
}
