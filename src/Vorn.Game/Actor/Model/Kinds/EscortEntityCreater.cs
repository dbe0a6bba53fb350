/*
 * Gives an escort actor its AI agent, unless it already has one.
 */
namespace Vorn.Core;

public sealed class EscortEntityCreater : ActorEntityCreater
{
    public EscortEntityCreater(Actor act) : base(act) => needAI = true;

    protected override void CreateAI() => actor.aiAgent ??= new EscortAIAgent(actor);
}
