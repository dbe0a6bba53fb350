using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Projects solids and leaves onto the ground. Each piece's shadow falls on the level of the piece's own foot.</summary>
sealed class ShadowBaker
{
    // Wider than the blur, so that neighbouring tiles agree at their border.
    const float Margin = 1.25f;

    // Lower triangles cast nothing; triangles that start above the second height do not darken the ground below them.
    const float MinCasterHeight = 0.12f, MaxOccluderHeight = 1.5f;

    readonly Rect area;
    readonly Vector2 shiftPerMetre;

    public ShadowBaker(Rect area, int texelsPerMetre, Vector3 toLight)
    {
        this.area = area.Grown(Margin);
        shiftPerMetre = -toLight.OnGround() / toLight.Y;
        Shadow = new ScalarField(this.area, texelsPerMetre);
        Occlusion = new ScalarField(this.area, texelsPerMetre / 2f);
    }

    /// <summary>1 where the light is blocked.</summary>
    public ScalarField Shadow { get; }

    /// <summary>The blurred footprints of the solids.</summary>
    public ScalarField Occlusion { get; }

    public void Cast(IEnumerable<PlacedModel> models)
    {
        foreach (var (placed, model) in models)
        {
            var (bounds, shift) = (placed.Bounds, shiftPerMetre * model.Bounds.Max.Y * placed.Scale.Y);
            if (!GroundPlane.BoundsOf([bounds.Min, bounds.Max, bounds.Min + shift, bounds.Max + shift]).Overlaps(area)) continue;
            var transform = placed.LocalToWorld * Matrix4x4.CreateTranslation(0, -placed.Position.Y, 0);
            CastSolid(model.Solid, transform);
            foreach (var card in model.Cards.Where(static card => card.CastsShadow)) CastCard(card.Transformed(transform));
        }
        Shadow.Blur(1);
        Occlusion.Blur(2);
    }

    Vector2 Project(Vector3 position) => position.OnGround() + (shiftPerMetre * Math.Max(position.Y, 0));

    void CastSolid(MeshBuilder solid, Matrix4x4 transform)
    {
        var positions = solid.Vertices.ConvertAll(vertex => Vector3.Transform(vertex.Position, transform));
        for (var i = 0; i < solid.Triangles.Count; i += 3)
        {
            var (a, b, c) = (positions[solid.Triangles[i]], positions[solid.Triangles[i + 1]], positions[solid.Triangles[i + 2]]);
            if (Math.Max(a.Y, Math.Max(b.Y, c.Y)) < MinCasterHeight) continue;
            Shadow.FillTriangle(Project(a), Project(b), Project(c), 1);
            if (Math.Min(a.Y, Math.Min(b.Y, c.Y)) > MaxOccluderHeight) continue;
            Occlusion.FillTriangle(a.OnGround(), b.OnGround(), c.OnGround(), 1);
        }
    }

    // A card stands for a clump of leaves that looks the same from every side, so its image is laid flat on the ground.
    void CastCard(Card card)
    {
        var center = Project(card.Position);
        var bounds = GroundPlane.BoundsOf(card.Corners().Select(corner => center + corner));
        Shadow.Update(bounds, (point, shadow) => shadow >= 1 ? shadow : Math.Max(shadow, card.OpacityAt(point - center)));
    }
}
