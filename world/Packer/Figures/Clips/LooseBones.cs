using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Plays a clip with its secondary motion. The far end of each loose bone (hair, cuffs, skirt, tails) is a damped spring that
/// follows its pose, flutters in the wind and stays out of the legs and the ground. The springs turn with a pose's
/// spin: trailing a fast spin, they would cut across its circle and pull a skirt shut.
/// </summary>
sealed class LooseBones(Clip clip)
{
    const float DampingRatio = 0.55f, GroundHeight = 0.05f, CrumpledScale = 0.35f;

    // Seconds; a spring with a lag of 0.01 s is still stable.
    const float MaxStep = 0.004f;

    // A clip that does not loop starts from springs at rest, and a loop from its own end.
    const float WarmUpSeconds = 1.5f;

    readonly Rig rig = clip.Rig;
    readonly (Vector3 Position, Vector3 Velocity)?[] tips = new (Vector3, Vector3)?[clip.Rig.Bones.Count];
    readonly float gustsPerSecond = GustRate(clip);

    /// <summary>Returns evenly spaced postures from the clip's start to its end, both included.</summary>
    public Posture[] Play(int frames)
    {
        var delta = clip.Length / frames;
        var posed = Enumerable.Range(0, frames + 1).Select(frame => clip.Sample(frame * delta)).ToArray();
        for (var frame = -(int)(WarmUpSeconds / delta); frame < 0; frame++)
        {
            Advance(posed[clip.Loops ? ((frame % frames) + frames) % frames : 0], frame * delta, delta);
        }
        return [.. posed.Select((posture, frame) => Advance(posture, frame * delta, delta))];
    }

    /// <summary>Faster in a strong wind, and a whole number of gusts per clip so that a loop closes.</summary>
    static float GustRate(Clip clip) =>
        MathF.Max(1, MathF.Round(clip.Length * (0.5f + (2.5f * clip.Keys[0].Posture.Figure.Wind.Length())))) / clip.Length;

    Posture Advance(Posture posed, float time, float delta)
    {
        var result = new Posture(rig, posed.Figure);
        foreach (var (index, bone) in rig.Bones.Index())
        {
            result.UpdateJoint(index);
            result.Rotations[index] = Hanging(bone, result.ParentRotation(index)) * posed.LocalRotation(index);
            if (bone.Lag <= 0) continue;
            result.Rotations[index] = result.Rotations[index].Pointing(bone.Span, Swing(index, result, time, delta));
        }
        return result;
    }

    /// <summary>The parent's heading, with only a part of its slope and none of its roll.</summary>
    Quaternion Hanging(Bone bone, Quaternion parent)
    {
        if (bone.Hang <= 0 || bone.Parent < 0) return parent;
        var (heading, axis) = (parent.Heading(), rig.Bones[bone.Parent].Span);
        return Quaternion.Slerp(heading.Pointing(axis, parent.Rotate(axis)), heading, bone.Hang);
    }

    /// <summary>Moves the bone's spring on by one frame and returns the bone's direction.</summary>
    Vector3 Swing(int index, Posture posture, float time, float delta)
    {
        var (bone, joint) = (rig.Bones[index], posture.Joints[index]);
        var (length, posed) = (bone.Span.Length(), posture.Rotations[index].Rotate(bone.Span).Normalized());
        var outward = bone.Outward is { } side ? posture.Rotations[rig.Skirt!.Waist].Rotate(side) : Vector3.Zero;
        var push = (Gust(bone, posture.Figure.Wind, time) * bone.WindResponse) + (outward * posture.Figure.Flare);
        var target = joint + ((posed + push).Normalized() * length);

        var (position, velocity) = tips[index] ?? (target, Vector3.Zero);
        var steps = (int)MathF.Ceiling(delta / MaxStep);
        var (frequency, step) = (2 * DampingRatio / MathF.Max(bone.Lag, 0.01f), delta / steps);
        for (var i = 0; i < steps; i++)
        {
            velocity += step * frequency * ((frequency * (target - position)) - (2 * DampingRatio * velocity));
            position += step * velocity;
        }
        tips[index] = (position, velocity);

        var direction = Limit(posed, (position - joint).Normalized(), bone.MaxSwing);
        if (bone.Outward.HasValue) direction = rig.Skirt!.ClearLegs(rig, index, direction, posture);
        var leastY = (GroundHeight - joint.Y) / length;
        var crumpled = MathF.Max(leastY + 1, posture.Figure.Gather);
        if (rig.Skirt?.IsHem(bone) == true) posture.Scales[index] = Vectors.Lerp(1, CrumpledScale, crumpled);
        return AboveGround(direction, leastY / posture.Scales[index], outward);
    }

    /// <summary>The wind at a bone. Gusts travel down and across the figure, which sends waves along hair and hems.</summary>
    Vector3 Gust(Bone bone, Vector3 wind, float time)
    {
        var phase = (MathF.Tau * gustsPerSecond * time) + Vector3.Dot(bone.Position, new Vector3(7, 3.5f, 5));
        var (sin, cos) = MathF.SinCos(phase);
        return (wind * (1 + (0.4f * sin))) + (Vector3.Cross(wind, Vector3.UnitY) * 0.22f * cos);
    }

    static Vector3 Limit(Vector3 posed, Vector3 direction, float maxDegrees) => posed.AngleTo(direction) <= maxDegrees
        ? direction
        : Quaternion.Slerp(Quaternion.Identity, Turns.Arc(posed, direction), maxDegrees / posed.AngleTo(direction)).Rotate(posed);

    /// <param name="leastY">The lowest that the unit direction may point.</param>
    /// <param name="outward">Where cloth spreads to when it is set down on the ground.</param>
    static Vector3 AboveGround(Vector3 direction, float leastY, Vector3 outward)
    {
        if (direction.Y >= leastY) return direction;
        var y = MathF.Min(leastY, 0.5f);
        var level = ((direction + (outward * 0.5f)) with { Y = 0 }).Normalized();
        return (level * MathF.Sqrt(1 - (y * y))) + (Vector3.UnitY * y);
    }
}
