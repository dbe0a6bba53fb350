using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// A ring of loose panels around the legs, each with an upper and a lower bone. Cloth is skinned to the nearest two panels,
/// and the legs push the panels outwards, so that knees stay inside and layers of cloth stay in order.
/// </summary>
/// <param name="Waist">The bone that the panels hang from.</param>
/// <param name="FirstBone">The upper bone of panel 0. Each upper bone is followed by its lower bone.</param>
sealed record Skirt(int Waist, int FirstBone, float WaistHeight, float KneeHeight)
{
    const int Panels = 8;

    // Metres between a leg's centre line and a panel. Generous, because the cloth between two panels cuts the corner.
    const float Clearance = 0.145f;

    // Metres above and below a joint over which the weights blend.
    const float WaistBlend = 0.09f, KneeBlend = 0.14f;

    /// <summary>Reads "BONE height radius height radius height radius" (waist, knee, hem) and adds the panels' bones.</summary>
    public static Skirt Read(Rig rig, WordReader words)
    {
        var (parent, waist, knee, hem) = (rig.ReadBone(words), words.Vector2(), words.Vector2(), words.Vector2());
        var skirt = new Skirt(parent, rig.Bones.Count, waist.X, knee.X);
        for (var panel = 0; panel < Panels; panel++)
        {
            var outward = Rotation.FromYaw(360f * panel / Panels).Rotate(Vector3.UnitZ);
            Add($"skirt{panel}", parent, waist, knee, lag: 0.04f, wind: 0.3f);
            Add($"hem{panel}", rig.Bones.Count - 1, knee, hem, lag: 0.06f, wind: 0.55f);

            void Add(string name, int above, Vector2 from, Vector2 to, float lag, float wind) =>
                rig.Bones.Add(new Bone(name, above, At(from))
                {
                    Span = At(to) - At(from),
                    Outward = outward,
                    Lag = lag,
                    WindResponse = wind,
                    Hang = 0.65f,
                    MaxSwing = 35,
                });

            Vector3 At(Vector2 ring) => (Vector3.UnitY * ring.X) + (outward * ring.Y);
        }
        return skirt;
    }

    public BoneWeight WeightAt(Vector3 position)
    {
        var around = ((MathF.Atan2(position.X, position.Z) / MathF.Tau) + 1) * Panels;
        var (first, second, side) = (UpperBone((int)around), UpperBone((int)around + 1), around % 1);
        var upper = Noise.Smoothstep(WaistHeight + WaistBlend, WaistHeight - WaistBlend, position.Y);
        var lower = Noise.Smoothstep(KneeHeight + KneeBlend, KneeHeight - KneeBlend, position.Y);
        var sides = new Vector4(1 - side, side, 1 - side, side);
        return upper < 1
            ? new BoneWeight(Waist, Waist, first, second, sides * new Vector4(1 - upper, 1 - upper, upper, upper))
            : new BoneWeight(first, second, first + 1, second + 1, sides * new Vector4(1 - lower, 1 - lower, lower, lower));
    }

    /// <summary>Turns a panel's unit direction outwards until the legs are behind it.</summary>
    /// <param name="joints">The positions of all bones up to this one.</param>
    public Vector3 ClearLegs(Rig rig, int bone, Vector3 direction, Vector3 outward, Vector3[] joints)
    {
        var (panel, least) = (rig.Bones[bone], -1f);
        var alongShin = panel.Parent == Waist ? 0 : 0.75f;
        foreach (var leg in rig.Limbs.Where(static limb => limb.IsLeg))
        {
            var offset = Vector3.Lerp(joints[leg.Lower], joints[leg.End], alongShin) - joints[bone];
            var roomAtRest = Vector3.Dot(panel.Position + panel.Span - rig.Bones[leg.Lower].Position, panel.Outward!.Value);
            var depth = Vector3.Dot(offset, outward) + MathF.Min(Clearance, roomAtRest);
            least = MathF.Max(least, depth / MathF.Max(offset.Length(), Clearance));
        }
        var sine = Vector3.Dot(direction, outward);
        if (sine >= least) return direction;
        least = MathF.Min(least, 0.995f);
        return (outward * least) + ((direction - (outward * sine)).Normalized() * MathF.Sqrt(1 - (least * least)));
    }

    int UpperBone(int panel) => FirstBone + (2 * (panel % Panels));
}
