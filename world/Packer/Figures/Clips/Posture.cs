using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>The rotation and position of every bone in the figure's space at one moment, before its spin.</summary>
sealed class Posture(Rig rig, FigureState figure)
{
    const float StepHeightPerMetre = 0.2f;

    public FigureState Figure => figure;

    public Quaternion[] Rotations { get; } = new Quaternion[rig.Bones.Count];

    public Vector3[] Joints { get; } = new Vector3[rig.Bones.Count];

    /// <summary>Below 1 for a hem that lies crumpled on the ground.</summary>
    public float[] Scales { get; } = [.. rig.Bones.Select(static _ => 1f)];

    public static Posture Of(Rig rig, Pose pose)
    {
        var posture = new Posture(rig, pose.Figure);
        for (var bone = 0; bone < rig.Bones.Count; bone++) posture.Resolve(bone, pose);
        return posture;
    }

    /// <summary>Interpolates the rotations. A foot moves by position instead: it stays put, or steps to its new spot.</summary>
    public static Posture Blend(Rig rig, Posture from, Posture to, float t)
    {
        var posture = new Posture(rig, FigureState.Lerp(from.Figure, to.Figure, t));
        for (var bone = 0; bone < rig.Bones.Count; bone++)
        {
            posture.Rotations[bone] = Quaternion.Slerp(from.Rotations[bone], to.Rotations[bone], t);
            posture.UpdateJoint(bone);
        }
        foreach (var leg in rig.Limbs.Where(static limb => limb.IsLeg))
        {
            var pole = posture.Rotations[leg.Upper].Rotate(leg.Bend + rig.Offset(leg.Lower).Normalized());
            var (start, end) = (from.Joints[leg.End], to.Joints[leg.End]);
            var lift = StepHeightPerMetre * ((end - start) with { Y = 0 }).Length() * 4 * t * (1 - t);
            posture.MoveEnd(leg, Vector3.Lerp(start, end, t) + (Vector3.UnitY * lift), pole);
        }
        return posture;
    }

    public Quaternion ParentRotation(int bone) =>
        rig.Bones[bone].Parent is >= 0 and var parent ? Rotations[parent] : Quaternion.Identity;

    public Quaternion LocalRotation(int bone) => Quaternion.Inverse(ParentRotation(bone)) * Rotations[bone];

    /// <summary>Bends a limb so that its hand or foot is at the target.</summary>
    public void MoveEnd(Limb limb, Vector3 target, Vector3 pole)
    {
        (Rotations[limb.Upper], Rotations[limb.Lower]) = limb.Solve(rig, target - Joints[limb.Upper], pole);
        UpdateJoint(limb.Lower);
        UpdateJoint(limb.End);
    }

    /// <summary>Derives a bone's position from its parent's position and rotation.</summary>
    public void UpdateJoint(int bone) => Joints[bone] = rig.Bones[bone].Parent is >= 0 and var parent
        ? Joints[parent] + Rotations[parent].Rotate(rig.Offset(bone))
        : rig.Offset(bone) + figure.Move;

    void Resolve(int bone, Pose pose)
    {
        UpdateJoint(bone);
        var limb = rig.Limbs.Find(limb => (limb.Upper == bone || limb.Lower == bone) && pose.Reaches.ContainsKey(limb.End));
        if (limb == null)
        {
            var isPlanted = rig.LimbEndingAt(bone) is { IsLeg: true } && pose.Reaches.ContainsKey(bone);
            var parent = ParentRotation(bone);
            if (pose.Rotations.TryGetValue(bone, out var turn)) Rotations[bone] = turn.Resolve(rig.Bones[bone], parent);
            else Rotations[bone] = isPlanted ? Quaternion.Identity : parent;
        }
        else if (bone == limb.Upper)
        {
            var reach = pose.Reaches[limb.End];
            MoveEnd(limb, reach.Position, reach.Pole ?? NaturalPole(limb, pose));
        }
    }

    /// <summary>A knee points where its foot does; an elbow as at rest, and downwards.</summary>
    Vector3 NaturalPole(Limb limb, Pose pose)
    {
        var parent = ParentRotation(limb.Upper);
        if (!limb.IsLeg) return parent.Rotate(limb.Bend + rig.Offset(limb.Lower).Normalized() - Vector3.UnitY);
        var foot = pose.Rotations.TryGetValue(limb.End, out var turn) ? turn.Resolve(rig.Bones[limb.End], parent) : parent;
        return foot.Heading().Rotate(limb.Bend);
    }
}
