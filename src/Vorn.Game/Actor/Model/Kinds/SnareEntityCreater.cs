/*
 * Shows a trap as an effect: the snare row leads to a scene effect, whose name creates the object.
 * CreateActorToScene links it to the actor, turned as its map node says, and then sets its height;
 * Destroy unlinks it without calling the base class.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A trap. Its model is the effect of its table row, with the facing of its map node.</summary>
public sealed class SnareEntityCreater(Actor act) : ActorEntityCreater(act)
{
    public override void CreateActorToScene()
    {
        if (isDestroied || actor.IsEntityCreated) return;
        var row = actor.HasServerCreateActorData ? SnareTable.GetSnareByID(actor.ActData.snareID) : null;
        if (row == null || CreateEffect((int)row.fx) is not { } effect)
        {
            HasFailed = true;
            Destroy();
            return;
        }
        var facing = DupDataManager.Instance.GetSnareDir(actor.ActData.nodeId).AtHeight(0);
        // A flat direction near zero points nowhere, so the actor's own rotation is used instead.
        LinkEffect(effect, facing.Near(Vector3.Zero) ? actor.Rotation : Rotation.Look(facing));
        // Replaces the whole local position: an offset of 2 gives (0, 2, 0).
        effect.Transform.LocalPosition = Vector3.UnitY * row.offset;
    }

    public override void Destroy()
    {
        if (isDestroied) return;
        isDestroied = true;
        UnlinkEffect();
    }

    static SceneObject? CreateEffect(int sceneFxId)
    {
        if (SceneFxTable.GetSceneFxEContByID(sceneFxId)?.name is not { Length: > 0 } name) return null;
        var effect = EffectManager.Instance.CreateSkillEffect(name, 0, 0, runTime: -1);
        if (effect == null) CustomDebug.LogError($"[模型]陷阱特效为空. effectName:{name}");
        return effect;
    }
}
