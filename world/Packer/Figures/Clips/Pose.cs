using System.Collections.Immutable;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

enum TurnKind
{
    /// <summary>Pitch, yaw and roll in the figure's space.</summary>
    Turn,

    /// <summary>Pitch, yaw and roll relative to the parent.</summary>
    Bend,

    /// <summary>The direction of the bone.</summary>
    To,

    /// <summary>The direction of the bone's forward axis, along which a weapon points.</summary>
    Aim,
}

/// <summary>How a pose rotates one bone.</summary>
/// <param name="Twist">Degrees around the direction.</param>
readonly record struct BoneTurn(TurnKind Kind, Vector3 Value, float Twist)
{
    public BoneTurn Mirrored =>
        new(Kind, Kind is TurnKind.Turn or TurnKind.Bend ? -Mirror.Of(Value) : Mirror.Of(Value), -Twist);

    /// <summary>Returns the bone's rotation in the figure's space.</summary>
    public Quaternion Resolve(Bone bone, Quaternion parent) => Kind switch
    {
        TurnKind.Turn => Rotation.FromEuler(Value),
        TurnKind.Bend => parent * Rotation.FromEuler(Value),
        _ => Turns.Around(Value, Twist) * parent.Pointing(Kind == TurnKind.To ? bone.Span : Vector3.UnitZ, Value),
    };
}

/// <summary>Where a pose puts a hand or foot.</summary>
/// <param name="Pole">The direction of the elbow or knee; null for the natural one.</param>
readonly record struct Reach(Vector3 Position, Vector3? Pole)
{
    public Reach Mirrored => new(Mirror.Of(Position), Pole is { } pole ? Mirror.Of(pole) : null);
}

/// <summary>A pose's settings for the figure as a whole.</summary>
/// <param name="Move">The root bone's offset from its rest position.</param>
/// <param name="Spin">Degrees of yaw for the whole posed figure. Unlike a bone's rotation it can count full turns.</param>
/// <param name="Wind">Blows on the loose bones; a length of 1 turns them by about 45 degrees.</param>
/// <param name="Flare">Opens the skirt, in the units of the wind.</param>
/// <param name="Gather">Draws the hem up: 0 leaves it hanging, and 1 is as short as on the ground.</param>
/// <param name="Shadow">The scale of the ink blot.</param>
readonly record struct FigureState(Vector3 Move, float Spin, Vector3 Wind, float Flare, float Gather, float Shadow)
{
    public FigureState Mirrored => this with { Move = Mirror.Of(Move), Spin = -Spin, Wind = Mirror.Of(Wind) };

    public static FigureState Lerp(FigureState from, FigureState to, float t) => new(
        Vector3.Lerp(from.Move, to.Move, t), float.Lerp(from.Spin, to.Spin, t), Vector3.Lerp(from.Wind, to.Wind, t),
        float.Lerp(from.Flare, to.Flare, t), float.Lerp(from.Gather, to.Gather, t), float.Lerp(from.Shadow, to.Shadow, t));
}

/// <summary>A key pose as it is written. A bone that it does not mention follows its parent.</summary>
/// <param name="Rotations">By bone.</param>
/// <param name="Reaches">By the bone of the hand or foot.</param>
sealed record Pose(FigureState Figure, ImmutableDictionary<int, BoneTurn> Rotations, ImmutableDictionary<int, Reach> Reaches)
{
    /// <summary>The rest pose, with the feet planted.</summary>
    public static Pose Rest(Rig rig) => new(
        new FigureState { Shadow = 1 }, [],
        rig.Limbs.Where(static limb => limb.IsLeg)
            .ToImmutableDictionary(static leg => leg.End, leg => new Reach(rig.Bones[leg.End].Position, null)));

    public Pose Mirrored(Rig rig) => new(
        Figure.Mirrored,
        Rotations.ToImmutableDictionary(pair => rig.Twin(pair.Key), static pair => pair.Value.Mirrored),
        Reaches.ToImmutableDictionary(pair => rig.Twin(pair.Key), static pair => pair.Value.Mirrored));

    /// <summary>Returns this pose, changed by one statement such as "armR to 1 0 0" or "both wingR turn 0 0 30".</summary>
    public Pose With(Rig rig, Statement change) => change.Keyword == "both"
        ? With(rig, change.Arguments()).Mirrored(rig).With(rig, change.Arguments()).Mirrored(rig)
        : With(rig, change.Words());

    Pose With(Rig rig, WordReader words)
    {
        var changed =
            words.Accept("move") ? this with { Figure = Figure with { Move = words.Vector3() } } :
            words.Accept("spin") ? this with { Figure = Figure with { Spin = words.Number() } } :
            words.Accept("wind") ? this with { Figure = Figure with { Wind = words.Vector3() } } :
            words.Accept("flare") ? this with { Figure = Figure with { Flare = words.Number() } } :
            words.Accept("gather") ? this with { Figure = Figure with { Gather = words.Number(0, 1) } } :
            words.Accept("shadow") ? this with { Figure = Figure with { Shadow = words.Number() } } :
            WithBone(rig, words);
        words.ExpectEnd();
        return changed;
    }

    Pose WithBone(Rig rig, WordReader words)
    {
        var bone = rig.ReadBone(words);
        return words.Peek == "at" ? WithReach(rig.RequireLimb(bone, words), words) : WithTurn(rig, bone, words);
    }

    Pose WithReach(Limb limb, WordReader words)
    {
        words.Accept("at");
        var reach = new Reach(words.Vector3(), words.AtEnd ? null : words.Vector3());
        return this with { Reaches = Reaches.SetItem(limb.End, reach) };
    }

    Pose WithTurn(Rig rig, int bone, WordReader words)
    {
        var (kind, value) = (words.Choice<TurnKind>(), words.Vector3());
        var isDirection = kind is TurnKind.To or TurnKind.Aim;
        if (isDirection && value.LengthSquared() == 0) throw words.Error("A direction can't be zero.");
        var overridden = rig.Limbs.Where(limb => limb.Upper == bone || limb.Lower == bone).Select(static limb => limb.End);
        var turn = new BoneTurn(kind, value, isDirection ? words.NumberOr(0) : 0);
        return this with { Rotations = Rotations.SetItem(bone, turn), Reaches = Reaches.RemoveRange(overridden) };
    }
}
