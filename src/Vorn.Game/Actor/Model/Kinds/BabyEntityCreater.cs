/*
 * Gives a baby its AI agent, unless it already has one, and a halo once built.
 */
namespace Vorn.Core;

public sealed class BabyEntityCreater : ActorEntityCreater
{
    public BabyEntityCreater(Actor act) : base(act) => needAI = true;

    protected override void CreateAI() => actor.aiAgent ??= new BabyAIAgent(actor);

    private protected override void OnBuilt() => TryCreateHaloFX();
}
