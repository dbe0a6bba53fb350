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
    /// <summary>The <see cref="Tag"/> of the camera that shows the world.</summary>
    public const string MainTag = "main camera";

    /// <summary>That of its object.</summary>
    public string Tag { get => Object.Tag; set => Object.Tag = value; }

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

    /// <summary>Stored for those who ask, like the three below.</summary>
    [Saved] public bool DepthTexture { get; set; }
    [Saved] public bool Hdr { get; set; }
    [Saved] public bool Smooth { get; set; }
    [Saved] public Layers EventLayers { get; set; } = Layers.All;

    /// <summary>Null draws to the screen.</summary>
    public RenderTexture? Target { get; set; }

    /// <summary>Draws everything, with those values of the materials that it knows. Null leaves each its own shader.</summary>
    public Shader? Replacement { get; set; }

    /// <summary>Width by height of what it draws to, unless set.</summary>
    public float? FixedAspect { get; set; }

    public float Aspect => FixedAspect ?? TargetSize.X * Viewport.Width / (TargetSize.Y * Viewport.Height);

    public Matrix4x4 View
    {
        get
        {
            Matrix4x4.Invert(Place, out var view);
            return view;
        }
    }

    public Matrix4x4 ToClip => Orthographic
        ? Projection.Orthographic(HalfHeight, Aspect, Near, Far)
        : Projection.Perspective(FieldOfView, Aspect, Near, Far);

    /// <summary>It is drawing at the moment.</summary>
    internal bool Drawing { get; set; }

    internal bool FillsTarget => Viewport == new Rect(0, 0, 1, 1);

    Vector2 TargetSize => Target != null
        ? new Vector2(Target.Width, Target.Height)
        : new Vector2(App.Screen.Width, App.Screen.Height);

    /// <summary>Leads from the camera's space to the world's.</summary>
    Matrix4x4 Place
    {
        get
        {
            var place = Matrix4x4.CreateFromQuaternion(Transform.Rotation);
            place.Translation = Transform.Position;
            return place;
        }
    }

    /// <summary>Draws at once what it sees now, also while it is switched off.</summary>
    public void Render() => App.Renderer.Cameras.Draw(this);

    /// <summary>Takes over all settings of another one and its place in the world.</summary>
    public void CopySettings(Camera other)
    {
        var enabled = Enabled;
        var map = new CopyMap();
        foreach (var member in Type.Saved) member.Copy(other, this, map);
        (Enabled, Target, Replacement, FixedAspect) = (enabled, other.Target, other.Replacement, other.FixedAspect);
        (Transform.Position, Transform.Rotation) = (other.Transform.Position, other.Transform.Rotation);
    }

    /// <summary>Where it shows a point of the world: shares of its viewport, and as z the distance in front of it.</summary>
    public Vector3 ToViewport(Vector3 world)
    {
        var seen = Vector3.Transform(world, View);
        var clip = Vector4.Transform(seen, ToClip);
        return new Vector3(((clip.AsVector3() / clip.W).Xy() + Vector2.One) / 2, seen.Z);
    }

    /// <summary>Where it shows a point of the world: pixels of its target, and as z the distance in front of it.</summary>
    public Vector3 ToScreen(Vector3 world)
    {
        var share = ToViewport(world);
        return new Vector3(Viewport.At(share.Xy()) * TargetSize, share.Z);
    }

    /// <summary>The point of the world that is seen at a share of the viewport, at a distance (z) in front of it.</summary>
    public Vector3 FromViewport(Vector3 share)
    {
        var clip = (share.Xy() * 2) - Vector2.One;
        var toClip = ToClip;
        var reach = Orthographic ? 1 : share.Z;
        return Vector3.Transform(new Vector3(clip.X * reach / toClip.M11, clip.Y * reach / toClip.M22, share.Z), Place);
    }

    /// <summary>The point of the world that is seen at a pixel of the target, at a distance (z) in front of it.</summary>
    public Vector3 FromScreen(Vector3 pixel)
    {
        var share = ((pixel.Xy() / TargetSize) - Viewport.Min) / Viewport.Size;
        return FromViewport(new Vector3(share, pixel.Z));
    }

    protected internal override void OnEnabled() => App.Renderer.Cameras.Add(this);

    protected internal override void OnDisabled() => App.Renderer.Cameras.Remove(this);
}
