using System.Numerics;

namespace Vorn.Core;

/// <summary>An effect that is bound to an actor.</summary>
public record struct BindArtEffectVO
{
    internal const string DefaultBone = "Bip001_Spine1";

    /// <summary>The <see cref="lastTime"/> of an effect that plays until stopped.</summary>
    internal const float Endless = -1;

    public bool isFXForTarget;
    public bool destoryWhenSkillFinish; // sic
    public string? parentBoneName;

    /// <summary>Empty when there is nothing to play.</summary>
    public string? effectName;

    /// <summary>The start time in seconds: game time, or relative to the start of the owning animation.</summary>
    public float castTime;

    /// <summary>Seconds after <see cref="castTime"/>.</summary>
    public float delayTime;

    /// <summary>The id of the skill effect whose hit triggers this effect; 0 for none.</summary>
    public int belongskillID;

    /// <summary>Duration in seconds.</summary>
    public float lastTime;

    /// <summary>The effect stays at its spawn position.</summary>
    public bool notFollowPos;

    /// <summary>Relative to the bone.</summary>
    public Vector3 offsetPos;
    public bool followRotate;

    /// <summary>Degrees.</summary>
    public Vector3 offsetRot;
    public bool isFootprint;
}
