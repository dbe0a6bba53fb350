using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A box with flat shading and a thin ink line along each edge.</summary>
/// <param name="Foot">The centre of the bottom face.</param>
sealed record Box(Vector3 Foot, Vector3 Size, Color Color)
{
    const float TilesPerMetre = 0.5f;

    static readonly (Vector3 Normal, Vector3 Up)[] Faces =
    [
        (-Vector3.UnitZ, Vector3.UnitY), (Vector3.UnitX, Vector3.UnitY), (Vector3.UnitZ, Vector3.UnitY),
        (-Vector3.UnitX, Vector3.UnitY), (Vector3.UnitY, Vector3.UnitZ), (-Vector3.UnitY, Vector3.UnitZ),
    ];

    public Surface Surface { get; init; }

    /// <summary>Relative width of the outline. 0 leaves out the lines along the edges too.</summary>
    public float Outline { get; init; } = 1;

    /// <summary>The size of the top face, as a fraction of the bottom face.</summary>
    public float Taper { get; init; } = 1;

    /// <summary>The colour at the bottom, if it differs.</summary>
    public Color? FootColor { get; init; }

    /// <summary>A box without depth is a panel that faces -z, and one without height a panel that faces up.</summary>
    public MeshBuilder Build()
    {
        var mesh = new MeshBuilder();
        foreach (var (normal, up) in Size.Z == 0 ? Faces[..1] : Size.Y == 0 ? Faces[4..5] : Faces)
        {
            var right = Vector3.Cross(normal, up);
            mesh.AddGrid(1, 1, (column, row) =>
            {
                var onFace = new Vector2((column * 2) - 1, (row * 2) - 1);
                var vertex = Corner(normal + (right * onFace.X) + (up * onFace.Y));
                return vertex with
                {
                    Uv = new Vector2(Vector3.Dot(vertex.Position, right), Vector3.Dot(vertex.Position, up)) * TilesPerMetre,
                    Uv2 = SurfaceCode.Faceted(Surface, Outline > 0 ? onFace : Vector2.Zero),
                };
            });
        }
        return mesh;
    }

    /// <param name="corner">-1 or 1 on each axis.</param>
    ShapeVertex Corner(Vector3 corner)
    {
        var isTop = corner.Y > 0;
        var half = isTop ? Taper / 2 : 0.5f;
        var position = Foot + (Size * new Vector3(corner.X * half, isTop ? 1 : 0, corner.Z * half));
        var color = (isTop ? Color : FootColor ?? Color).WithAlpha(Outline / ShapeVertex.MaxOutline);
        // The normal only pushes the outline hull; the shader derives the face's own.
        return new ShapeVertex(position, color) { Normal = corner.Normalized() };
    }
}
