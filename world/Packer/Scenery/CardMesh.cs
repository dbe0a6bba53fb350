using System.Numerics;

namespace Vorn.Packing;

/// <summary>
/// Builds the mesh that shader/card draws. A vertex has its position for a camera that looks along +z, so that the mesh's
/// bounds cover the cards. Uv2 is its offset from the anchor, which the shader turns to the real camera; the normal holds the
/// sway, the fog fraction and the metres by which the card is pulled towards the camera.
/// </summary>
static class CardMesh
{
    /// <summary>The direction from the ground to the game's camera.</summary>
    static readonly Vector3 ToCamera = new(0, 9, -10.7f);

    /// <summary>For cards in world space, which are sorted back to front for the game's camera.</summary>
    public static MeshBuilder Build(IEnumerable<Card> cards) =>
        InOrder(cards.OrderBy(static card => card.IsFlat ? card.Position.Y : Vector3.Dot(card.Position, ToCamera)));

    /// <summary>For a piece that may be placed at any yaw: higher cards are drawn over lower ones.</summary>
    public static MeshBuilder BuildForAnyYaw(IEnumerable<Card> cards) => InOrder(cards.OrderBy(static card => card.Position.Y));

    static MeshBuilder InOrder(IEnumerable<Card> cards)
    {
        var mesh = new MeshBuilder();
        foreach (var card in cards)
        {
            var first = mesh.Vertices.Count;
            mesh.Vertices.AddRange(card.Corners().Zip(card.Uvs(), (corner, uv) => new ShapeVertex(card.PointAt(corner), card.Tint)
            {
                Normal = new Vector3(card.Image.Sway, card.Image.Fog, card.IsFlat ? 0 : card.Image.Depth * card.Size),
                Uv = uv,
                Uv2 = card.IsFlat ? Vector2.Zero : corner,
            }));
            mesh.Triangles.AddRange([first, first + 1, first + 2, first + 2, first + 3, first]);
        }
        return mesh;
    }
}
