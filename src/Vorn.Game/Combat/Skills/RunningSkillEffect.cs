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

    /// <summary>Relative to the bone; the rotation is in degrees.</summary>
    public Vector3 offsetPos, offsetRot;

    public string? bindEffectName, parentBoneName;
    public bool isFollowRotate, isFollowPos = true;
    public BaseDelegate<string, object?>? fxGOCreatedCallback;
    public bool isFootPrint;

    /// <summary>The game time at which the effect was created.</summary>
    public float lastPlayTime;

    public Vector3 effectSize;

    EffectLease lease;

    /// <summary>The live effect; null before it is created and once the pool has taken it back.</summary>
    public SceneObject? effectPrefab => lease.Object;

    internal static RunningSkillEffect From(in BindArtEffectVO effect) => new()
    {
        bindEffectName = effect.effectName,
        parentBoneName = effect.parentBoneName,
        belongskillID = effect.belongskillID,
        castTime = effect.castTime,
        delayTime = effect.delayTime,
        lastTime = effect.lastTime,
        offsetPos = effect.offsetPos,
        offsetRot = effect.offsetRot,
        destoryWhenSkillFinish = effect.destoryWhenSkillFinish,
        isFollowRotate = effect.followRotate,
        isFollowPos = !effect.notFollowPos,
        isFootPrint = effect.isFootprint,
    };

    /// <summary>Takes the effect from the pool.</summary>
    internal Transform? Create(int importantLevel, float delay)
    {
        var runTime = lastTime > 0 ? lastTime : BindArtEffectVO.Endless;
        lease = EffectManager.Instance.LeaseSkillEffect(bindEffectName, importantLevel, delay, runTime);
        lastPlayTime = App.Current.Clock.Time;
        return effectPrefab?.Transform;
    }

    /// <summary>Returns the effect to the pool.</summary>
    internal void Stop() => lease.Stop();

    /// <summary>Applies the offsets to the anchor's position and rotation; the anchor's scale is ignored.</summary>
    internal void PlaceAt(Transform? anchor, bool position, bool rotation)
    {
        if (anchor == null || !anchor.Object.Exists() || effectPrefab is not { Transform: var effect }) return;
        if (position) effect.Position = anchor.Position + anchor.ToWorldDirection(offsetPos);
        if (rotation) effect.Rotation = anchor.Rotation * Rotation.FromEuler(offsetRot);
    }
}
