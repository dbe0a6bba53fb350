using System.Numerics;

namespace Vorn.Core;

/// <summary>An effect that is bound to an actor.</summary>
public record struct BindArtEffectVO
{
    internal const string DefaultBone = "Bip001_Spine1";

    /// <summary>For <see cref="lastTime"/>.</summary>
    internal const float Endless = -1;

    public bool isFXForTarget;
    public bool destoryWhenSkillFinish; // sic
    public string? parentBoneName;

    /// <summary>Empty when there is nothing to play.</summary>
    public string? effectName;

    /// <summary>When it starts, in seconds of game time, or since the motion began that it belongs to.</summary>
    public float castTime;

    /// <summary>Seconds behind <see cref="castTime"/>.</summary>
    public float delayTime;

    /// <summary>The skill effect whose strike starts it; 0 for none.</summary>
    public int belongskillID;

    /// <summary>Seconds.</summary>
    public float lastTime;

    /// <summary>It stays where it started.</summary>
    public bool notFollowPos;

    /// <summary>From the bone.</summary>
    public Vector3 offsetPos;
    public bool followRotate;

    /// <summary>Degrees.</summary>
    public Vector3 offsetRot;
    public bool isFootprint;
}
