using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Objects up to <see cref="High"/> are streamed with their tree node, the others by their own bounds.</summary>
enum Importance { Always, High, Middle, Low }

/// <summary>The lightmap of all renderers of an object.</summary>
readonly record struct LightmapUse(int Slot, Vector4 ScaleOffset);

/// <summary>One object of a scene: a piece of scenery, an effect, or a chunk of ground, water or scattered cards.</summary>
/// <param name="Template">The name of a template in scene/go, or of an effect.</param>
/// <param name="At">The statement that errors about the object are reported at.</param>
sealed record PlacedObject(string Template, Vector3 Position, Statement At)
{
    public Quaternion Rotation { get; init; } = Quaternion.Identity;

    public Vector3 Scale { get; init; } = Vector3.One;

    /// <summary>In world x and z.</summary>
    public Rect Bounds { get; init; } = GroundPlane.Around(Position.OnGround(), 1);

    public Importance Importance { get; init; } = Importance.Middle;

    public bool IsEffect { get; init; }

    public LightmapUse? Lightmap { get; init; }

    public Matrix4x4 LocalToWorld =>
        Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateFromQuaternion(Rotation) * Matrix4x4.CreateTranslation(Position);
}
