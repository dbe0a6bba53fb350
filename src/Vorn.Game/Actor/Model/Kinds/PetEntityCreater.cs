/*
 * Builds a pet by type id, with an AI agent if it has none.
 */
namespace Vorn.Core;

public sealed class PetEntityCreater : ActorEntityCreater
{
    public PetEntityCreater(Actor act) : base(act)
    {
        needAI = true;
        entityID = (uint)act.TypeID;
    }

    protected override void CreateAI() => actor.aiAgent ??= new PetAIAgent(actor);
}
