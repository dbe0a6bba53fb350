/*
 * Builds a gatherable thing with its own effect dealer, which OnBuilt attaches and Destroy
 * releases before the base class cleans up.
 */
using System.Numerics;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Something to gather, such as a herb or a fruit.</summary>
public sealed class CollectionEntityCreater : ActorEntityCreater
{
    public CollectionEntityCreater(Actor act) : base(act)
    {
        needFx = true;
        // An index of 1 or more gets the fruit overhead, 0 the plain collection one.
        hudType = act.ActData.FruitIndex >= 1 ? EHUDType.Fruit : EHUDType.Collection;
    }

    public override void Destroy()
    {
        if (isDestroied) return;
        actor.actorFXDealer?.OnDestroy();
        actor.actorFXDealer = null;
        base.Destroy();
    }

    private protected override void OnBuilt()
    {
        (actor.actorFXDealer = new ActorFXDealer()).AdjustData(actor);
        SetCollectScale();
        TryCreateBuffFX();
    }

    void SetCollectScale() => actor.InnerGO?.Transform.LocalScale = new Vector3(actor.ActData.Scale);
}
