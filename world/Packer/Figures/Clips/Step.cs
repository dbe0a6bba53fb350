using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// The path of one foot in a walk or run cycle. On the ground the foot moves backwards at exactly the figure's speed, so it
/// does not slide.
/// </summary>
/// <param name="Center">The foot's position halfway through its time on the ground.</param>
sealed record Step(Limb Leg, Vector3 Center)
{
    // The fraction of the ground speed with which the foot leaves and meets the ground.
    const float FollowThrough = 0.8f;

    /// <summary>The fraction of the cycle at which the foot lands.</summary>
    public float Phase { get; init; }

    /// <summary>The fraction of the cycle that the foot is on the ground.</summary>
    public float Stance { get; init; } = 0.5f;

    /// <summary>Metres that the foot rises.</summary>
    public float Lift { get; init; } = 0.1f;

    /// <summary>Degrees that the toes point down after leaving the ground.</summary>
    public float Pitch { get; init; } = 50;

    public static Step Read(Rig rig, WordReader words)
    {
        var leg = rig.ReadLimb(words);
        var step = new Step(leg, rig.Bones[leg.End].Position);
        while (!words.AtEnd)
        {
            step = words.Word() switch
            {
                "phase" => step with { Phase = words.Number() },
                "stance" => step with { Stance = Math.Clamp(words.Number(), 0.01f, 0.99f) },
                "lift" => step with { Lift = words.Number() },
                "pitch" => step with { Pitch = words.Number() },
                "around" => step with { Center = words.Vector3() },
                _ => throw words.UnknownOption(),
            };
        }
        return step;
    }

    /// <param name="cycle">0 to 1 through the clip.</param>
    /// <param name="stride">Metres that the figure covers in one cycle.</param>
    public void Apply(Posture posture, float cycle, float stride)
    {
        var sinceLanding = cycle - Phase - MathF.Floor(cycle - Phase);
        var (offset, pitch) = sinceLanding < Stance
            ? (Vector3.UnitZ * stride * ((Stance / 2) - sinceLanding), 0)
            : Swing((sinceLanding - Stance) / (1 - Stance), stride);
        var target = Center + offset;
        // Square to the leg, so that the knee keeps its side however far the foot swings.
        var pole = Turns.Arc(-Vector3.UnitY, target - posture.Joints[Leg.Upper]).Rotate(Leg.Bend);
        posture.MoveEnd(Leg, target, pole);
        posture.Rotations[Leg.End] = Rotation.FromEuler(new Vector3(pitch, 0, 0));
    }

    /// <summary>The heel kicks up early, then the foot swings through low and reaches out before it lands.</summary>
    (Vector3 Offset, float Pitch) Swing(float t, float stride)
    {
        var overshoot = FollowThrough * (1 - Stance) * t * (1 - t) * (1 - (2 * t));
        var forward = stride * ((Stance * (Noise.Smoothstep(0, 1, t) - 0.5f)) - overshoot);
        var height = Lift * MathF.Sin(MathF.PI * MathF.Pow(t, 0.8f));
        var pitch = Pitch * Noise.Smoothstep(0, 0.15f, t) * Noise.Smoothstep(0.9f, 0.35f, t);
        return (new Vector3(0, height, forward), pitch);
    }
}
