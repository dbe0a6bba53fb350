using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A painted quad that faces the camera, or lies flat with its top towards +z.</summary>
/// <param name="Size">Metres per unit of the image.</param>
readonly record struct Card(CardImage Image, Vector3 Position, float Size)
{
    /// <summary>Counter-clockwise, in radians.</summary>
    public float Roll { get; init; }

    /// <summary>Scales the width only; a negative value mirrors the image.</summary>
    public float Stretch { get; init; } = 1;

    public Color Tint { get; init; } = Color.White;

    public bool IsFlat { get; init; }

    public bool CastsShadow => Image.CastsShadow && !IsFlat;

    Matrix3x2 ImageToPlane => Matrix3x2.CreateScale(Size * Stretch, Size) * Matrix3x2.CreateRotation(Roll);

    /// <summary>Only a flat card turns with the transform.</summary>
    public Card Transformed(Matrix4x4 transform) => this with
    {
        Position = Vector3.Transform(Position, transform),
        Size = Size * transform.X.AsVector3().Length(),
        Roll = IsFlat ? Roll + MathF.Atan2(transform.M13, transform.M11) : Roll,
    };

    /// <summary>Metres from the anchor in the card's plane: lower left, upper left, upper right, lower right.</summary>
    public Vector2[] Corners()
    {
        var (corners, toPlane) = (CornersOf(Image.Brushwork.Min, Image.Brushwork.Max), ImageToPlane);
        return Array.ConvertAll(corners, corner => Vector2.Transform(corner, toPlane));
    }

    /// <summary>In the order of <see cref="Corners"/>.</summary>
    public Vector2[] Uvs() => CornersOf(Image.Uv.Min, Image.Uv.Max);

    /// <summary>The position of an offset in the card's plane, for a camera that looks along +z.</summary>
    public Vector3 PointAt(Vector2 offset) => Position + (IsFlat ? new Vector3(offset.X, 0, offset.Y) : new Vector3(offset, 0));

    public float OpacityAt(Vector2 offset) =>
        Matrix3x2.Invert(ImageToPlane, out var toImage) ? Image.OpacityAt(Vector2.Transform(offset, toImage)) * Tint.A : 0;

    static Vector2[] CornersOf(Vector2 min, Vector2 max) => [min, new(min.X, max.Y), max, new(max.X, min.Y)];
}
