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

    // Metres between a leg's centre line and a panel. Generous, because the cloth between two panels cuts the corner,
    // most of all below the knee, where the panels are furthest apart.
    const float KneeClearance = 0.17f, HemClearance = 0.23f;

    // Metres above and below a joint over which the weights blend.
    const float WaistBlend = 0.09f, KneeBlend = 0.14f;

    /// <summary>Reads "BONE height radius height radius height radius" (waist, knee, hem) and adds the panels' bones.</summary>
    public static Skirt Read(Rig rig, WordReader words)
    {
        var (parent, waist, knee, hem) = (rig.ReadBone(words), words.Vector2(), words.Vector2(), words.Vector2());
        var skirt = new Skirt(parent, rig.Bones.Count, waist.X, knee.X);
        for (var panel = 0; panel < Panels; panel++)
        {
            var outward = Turns.Forward(360f * panel / Panels);
            Add($"skirt{panel}", parent, waist, knee, lag: 0.04f, wind: 0.2f, hang: 0.65f);
            Add($"hem{panel}", rig.Bones.Count - 1, knee, hem, lag: 0.06f, wind: 0.42f, hang: 0.85f);

            void Add(string name, int above, Vector2 from, Vector2 to, float lag, float wind, float hang) =>
                rig.Bones.Add(new Bone(name, above, At(from))
                {
                    Span = At(to) - At(from),
                    Outward = outward,
                    Lag = lag,
                    WindResponse = wind,
                    Hang = hang,
                    MaxSwing = 42,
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

    /// <summary>True for the lower bone of a panel.</summary>
    public bool IsHem(Bone bone) => bone.Outward.HasValue && bone.Parent != Waist;

    /// <summary>Turns a panel's unit direction outwards until the legs are behind it.</summary>
    /// <param name="posture">Complete up to this bone's joint.</param>
    public Vector3 ClearLegs(Rig rig, int bone, Vector3 direction, Posture posture)
    {
        var (panel, joints, waist) = (rig.Bones[bone], posture.Joints, posture.Rotations[Waist]);
        var (outward, down) = (waist.Rotate(panel.Outward!.Value), waist.Rotate(-Vector3.UnitY));
        var least = -MathF.PI;
        foreach (var leg in rig.Limbs.Where(static limb => limb.IsLeg))
        {
            var offset = Vector3.Lerp(joints[leg.Lower], joints[leg.End], IsHem(panel) ? 0.75f : 0) - joints[bone];
            var roomAtRest = Vector3.Dot(panel.Position + panel.Span - rig.Bones[leg.Lower].Position, panel.Outward.Value);
            var margin = MathF.Atan2(MathF.Min(IsHem(panel) ? HemClearance : KneeClearance, roomAtRest), offset.Length());
            least = MathF.Max(least, AngleOfLeg(offset.Normalized(), outward, down) + margin);
        }
        var angle = MathF.Atan2(Vector3.Dot(direction, outward), Vector3.Dot(direction, down));
        if (angle >= least) return direction;
        return Quaternion.CreateFromAxisAngle(Vector3.Cross(down, outward), least - angle).Rotate(direction);
    }

    /// <summary>Radians from straight down to a point of a leg. A point off to one side of the panel counts for less.</summary>
    static float AngleOfLeg(Vector3 toLeg, Vector3 outward, Vector3 down)
    {
        var (ahead, above) = (Math.Clamp(Vector3.Dot(toLeg, outward), -1, 1), Math.Clamp(-Vector3.Dot(toLeg, down), 0, 1));
        return MathF.Asin(ahead) + (2 * MathF.Asin(above) * MathF.Max(ahead, 0));
    }

    int UpperBone(int panel) => FirstBone + (2 * (panel % Panels));
}
