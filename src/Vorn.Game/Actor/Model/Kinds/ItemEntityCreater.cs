/*
 * Shows a dropped item through an effect looked up by its item id, in place of the base class's
 * model loading. CreateActorToScene makes the effect, lets it fly or lie still, links it to the
 * actor and shows the name. Destroy hides the name, removes the control and unlinks the effect.
 */
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>A dropped item. Its model is an effect, not a pooled skeleton.</summary>
public sealed class ItemEntityCreater : ActorEntityCreater
{
    /// <summary>The item state in which the item still has to fly from its dropper to the ground.</summary>
    const int JustDropped = 1;

    public ItemEntityCreater(Actor act) : base(act)
    {
        needActorStateControl = false;
        hudType = EHUDType.DropItemOverheadName;
    }

    public override void CreateActorToScene()
    {
        if (isDestroied || actor.IsEntityCreated) return;
        // Missing server data or a missing effect marks the creater as failed and destroys it, so
        // a later call returns at the first check.
        if (!actor.HasServerCreateActorData || CreateEffect() is not { } effect)
        {
            HasFailed = true;
            Destroy();
            return;
        }
        var control = effect.GetOrAdd<ItemStateControl>();
        if (actor.ActData.ItemState == JustDropped) control.ItemBorn(actor);
        else control.ItemStatic(actor);
        LinkEffect(effect, actor.Rotation);
        actor.ActStateControl = control;
        HUDManager.Instance.ShowHUDName(actor, hudType);
    }

    public override void Destroy()
    {
        if (isDestroied) return;
        // Set here because base.Destroy is not called.
        isDestroied = true;
        HUDManager.Instance.HideHUDName(actor);
        actor.ActStateControl?.DestroyComponent();
        UnlinkEffect();
    }

    SceneObject? CreateEffect()
    {
        var itemId = actor.ActData.ItemID;
        var name = ItemTable.GetFx1(itemId);
        var effect = string.IsNullOrEmpty(name) ? null : EffectManager.Instance.CreateSkillEffect(name, 0, 0, runTime: -1);
        if (effect == null) CustomDebug.LogError($"[模型]物品特效为空. effectName:{name} itemId:{itemId}");
        return effect;
    }
}
