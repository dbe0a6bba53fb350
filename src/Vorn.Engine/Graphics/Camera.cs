using System.Numerics;

namespace Vorn.Engine;

public enum CameraClear
{
    Color,
    DepthOnly,
    Nothing,
}

/// <summary>Looks along its object's forward axis and draws what lies on its layers.</summary>
public sealed class Camera : Component
{
    /// <summary>Cameras draw in ascending order.</summary>
    [Saved] public float Depth { get; set; }
    [Saved] public Layers Layers { get; set; } = Layers.All;
    [Saved] public CameraClear Clear { get; set; }
    [Saved] public Color Background { get; set; } = Color.Black;
    [Saved] public bool Orthographic { get; set; }

    /// <summary>Vertical, in degrees.</summary>
    [Saved] public float FieldOfView { get; set; } = 60;

    /// <summary>Of an orthographic camera: half of the height that it sees, in world units.</summary>
    [Saved] public float HalfHeight { get; set; } = 5;
    [Saved] public float Near { get; set; } = 0.3f;
    [Saved] public float Far { get; set; } = 1000;

    /// <summary>The part of its target that it fills, as shares from the lower left corner.</summary>
    [Saved] public Rect Viewport { get; set; } = new(0, 0, 1, 1);

    /// <summary>Null draws to the screen.</summary>
    public RenderTexture? Target { get; set; }

    /// <summary>Width by height of what it draws to, unless set.</summary>
    public float? FixedAspect { get; set; }

    public float Aspect => FixedAspect ?? TargetSize.X * Viewport.Width / (TargetSize.Y * Viewport.Height);

    public Matrix4x4 View
    {
        get
        {
            var place = Matrix4x4.CreateFromQuaternion(Transform.Rotation);
            place.Translation = Transform.Position;
            Matrix4x4.Invert(place, out var view);
            return view;
        }
    }

    public Matrix4x4 ToClip => Orthographic
        ? Projection.Orthographic(HalfHeight, Aspect, Near, Far)
        : Projection.Perspective(FieldOfView, Aspect, Near, Far);

    Vector2 TargetSize => Target != null ? new Vector2(Target.Width, Target.Height) : new Vector2(App.Screen.Width, App.Screen.Height);
}
