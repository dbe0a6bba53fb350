namespace Vorn.Core;

/// <summary>Stand-in: a baby that trails its owner.</summary>
public sealed class BabyAIAgent : AIAgent
{
    public BabyAIAgent(Actor actor) { }
}
