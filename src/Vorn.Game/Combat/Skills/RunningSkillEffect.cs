using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>One effect of a motion's effect track, or one that is bound to an actor. Times are in seconds.</summary>
public sealed class RunningSkillEffect
{
    /// <summary>The run time; 0 or less is endless.</summary>
    public float lastTime;

    /// <summary>The entry has fired in this run.</summary>
    public bool isPlaying;

    public float castTime, delayTime;

    /// <summary>The skill effect whose release fires the entry; below 1, it fires at <see cref="castTime"/>.</summary>
    public int belongskillID;

    public bool destoryWhenSkillFinish;

    /// <summary>The bone.</summary>
    public Transform? parent;

    /// <summary>The live effect, which belongs to the effect pool.</summary>
    public SceneObject? effectPrefab;

    /// <summary>Relative to the bone; the rotation is in degrees.</summary>
    public Vector3 offsetPos, offsetRot;

    public string? bindEffectName, parentBoneName;
    public bool isFollowRotate, isFollowPos = true;
    public BaseDelegate<string, object?>? fxGOCreatedCallback;
    public bool isFootPrint;

    /// <summary>The game time at which the effect was created.</summary>
    public float lastPlayTime;

    public Vector3 effectSize;
}
