using System.Numerics;

namespace Vorn.Engine;

public enum CameraClear
{
    Color,
    DepthOnly,
    Nothing,
}

/// <summary>Looks along its object's forward axis and renders the objects on its layers.</summary>
public sealed class Camera : Component
{
    /// <summary>The <see cref="Tag"/> of the main world camera.</summary>
    public const string MainTag = "main camera";

    public string Tag { get => Object.Tag; set => Object.Tag = value; }

    /// <summary>Cameras render in ascending order of depth.</summary>
    [Saved] public float Depth { get; set; }
    [Saved] public Layers Layers { get; set; } = Layers.All;
    [Saved] public CameraClear Clear { get; set; }
    [Saved] public Color Background { get; set; } = Color.Black;
    [Saved] public bool Orthographic { get; set; }

    /// <summary>Vertical, in degrees.</summary>
    [Saved] public float FieldOfView { get; set; } = 60;

    /// <summary>Half the height of the orthographic view, in world units.</summary>
    [Saved] public float HalfHeight { get; set; } = 5;
    [Saved] public float Near { get; set; } = 0.3f;
    [Saved] public float Far { get; set; } = 1000;

    /// <summary>The area of the target to render to, from 0 to 1, with the origin at the lower left.</summary>
    [Saved] public Rect Viewport { get; set; } = new(0, 0, 1, 1);

    // The next four settings are stored only; rendering ignores them. AntiAliaser decides on anti-aliasing.
    [Saved] public bool DepthTexture { get; set; }
    [Saved] public bool Hdr { get; set; }
    [Saved] public bool Msaa { get; set; }
    [Saved] public Layers EventLayers { get; set; } = Layers.All;

    /// <summary>Null renders to the screen.</summary>
    public RenderTexture? Target { get; set; }

    /// <summary>If set, replaces every mesh material's shader; property values are matched by name.</summary>
    public Shader? ReplacementShader { get; set; }

    /// <summary>
    /// The direction, in camera space, of a white light that replaces the scene's. Such a camera also ignores
    /// <see cref="RenderPipeline.Globals"/>, and with them the scene's fog and colour correction.
    /// </summary>
    public Vector3? StudioLight { get; set; }

    /// <summary>Overrides the aspect ratio (width / height). Null uses the viewport's.</summary>
    public float? FixedAspect { get; set; }

    public float Aspect => FixedAspect ?? TargetSize.X * Viewport.Width / (TargetSize.Y * Viewport.Height);

    public Matrix4x4 ViewMatrix
    {
        get
        {
            Matrix4x4.Invert(CameraToWorld, out var view);
            return view;
        }
    }

    public Matrix4x4 ProjectionMatrix => Orthographic
        ? Projection.Orthographic(HalfHeight, Aspect, Near, Far)
        : Projection.Perspective(FieldOfView, Aspect, Near, Far);

    /// <summary>True while the camera renders; guards against re-entry.</summary>
    internal bool IsRendering { get; set; }

    internal bool FillsTarget => Viewport == new Rect(0, 0, 1, 1);

    Vector2 TargetSize => Target != null
        ? new Vector2(Target.Width, Target.Height)
        : new Vector2(App.Screen.Width, App.Screen.Height);

    Matrix4x4 CameraToWorld
    {
        get
        {
            var matrix = Matrix4x4.CreateFromQuaternion(Transform.Rotation);
            matrix.Translation = Transform.Position;
            return matrix;
        }
    }

    /// <summary>Renders immediately, even if the camera is disabled.</summary>
    public void Render() => App.RenderPipeline.Cameras.Draw(this);

    /// <summary>Copies another camera's settings, world position and rotation, but not its enabled state.</summary>
    public void CopySettings(Camera other)
    {
        var enabled = Enabled;
        var map = new CopyMap();
        foreach (var member in Type.Saved) member.Copy(other, this, map);

        Enabled = enabled;
        Target = other.Target;
        ReplacementShader = other.ReplacementShader;
        FixedAspect = other.FixedAspect;
        StudioLight = other.StudioLight;

        Transform.Position = other.Transform.Position;
        Transform.Rotation = other.Transform.Rotation;
    }

    /// <summary>Returns viewport coordinates (0 to 1) in x and y, and the view-space depth in z.</summary>
    public Vector3 WorldToViewport(Vector3 world)
    {
        var viewPoint = Vector3.Transform(world, ViewMatrix);
        var clip = Vector4.Transform(viewPoint, ProjectionMatrix);
        return new Vector3(((clip.AsVector3() / clip.W).Xy() + Vector2.One) / 2, viewPoint.Z);
    }

    /// <summary>Returns target pixel coordinates in x and y, and the view-space depth in z.</summary>
    public Vector3 WorldToScreen(Vector3 world) => ViewportToScreen(WorldToViewport(world));

    /// <summary>Converts viewport coordinates (0 to 1) in x and y to target pixels, and keeps z.</summary>
    public Vector3 ViewportToScreen(Vector3 viewportPoint) => new(Viewport.At(viewportPoint.Xy()) * TargetSize, viewportPoint.Z);

    /// <summary>Returns the world point for viewport coordinates (0 to 1) in x and y and a view-space depth in z.</summary>
    public Vector3 ViewportToWorld(Vector3 viewportPoint)
    {
        var clip = (viewportPoint.Xy() * 2) - Vector2.One;
        var projection = ProjectionMatrix;
        var clipW = Orthographic ? 1 : viewportPoint.Z;
        var viewPoint = new Vector3(clip.X * clipW / projection.M11, clip.Y * clipW / projection.M22, viewportPoint.Z);
        return Vector3.Transform(viewPoint, CameraToWorld);
    }

    /// <summary>Returns the world point for target pixel coordinates in x and y and a view-space depth in z.</summary>
    public Vector3 ScreenToWorld(Vector3 pixel)
    {
        var viewportPoint = ((pixel.Xy() / TargetSize) - Viewport.Min) / Viewport.Size;
        return ViewportToWorld(new Vector3(viewportPoint, pixel.Z));
    }

    /// <summary>Returns the height in target pixels of a metre at a view-space depth.</summary>
    internal float PixelsPerMetre(float depth)
    {
        var scale = ProjectionMatrix.M22 * Viewport.Height * TargetSize.Y / 2;
        return Orthographic ? scale : scale / MathF.Max(depth, Near);
    }

    protected internal override void OnEnabled() => App.RenderPipeline.Cameras.Add(this);

    protected internal override void OnDisabled() => App.RenderPipeline.Cameras.Remove(this);
}
