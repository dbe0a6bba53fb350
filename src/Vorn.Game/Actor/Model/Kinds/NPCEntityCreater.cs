/*
 * Builds an NPC with an AI agent, an overhead and, if it had them at construction, its weapons.
 */
using Vorn.UI;

namespace Vorn.Core;

public sealed class NPCEntityCreater : ActorEntityCreater
{
    /// <summary>An NPC with this entity, or with none, counts as built without a model.</summary>
    const uint InvisibleEntity = 1000;

    readonly bool getWeapons;

    public NPCEntityCreater(Actor act) : base(act)
    {
        needAI = true;
        hudType = EHUDType.NPC;
        getWeapons = act.ActData.gotWeapons;
    }

    public override void CreateActorToScene()
    {
        // Without a model the base class's creation is skipped and the flag is set at once;
        // entities 0 and 1000 both take this path.
        if (entityID is 0 or InvisibleEntity) actor.IsEntityCreated = true;
        else base.CreateActorToScene();
    }

    protected override void CreateAI() => actor.aiAgent ??= new NPCAIAgent(actor);

    private protected override void OnBuilt()
    {
        TryCreateBuffFX();
        if (getWeapons) Equip();
    }
}
