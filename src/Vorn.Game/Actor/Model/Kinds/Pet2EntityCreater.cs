/*
 * Builds a Pet2 actor by type id, with an AI agent if it has none.
 */
namespace Vorn.Core;

public sealed class Pet2EntityCreater : ActorEntityCreater
{
    public Pet2EntityCreater(Actor act) : base(act)
    {
        needAI = true;
        entityID = (uint)act.TypeID;
    }

    protected override void CreateAI() => actor.aiAgent ??= new Pet2AIAgent(actor);
}
