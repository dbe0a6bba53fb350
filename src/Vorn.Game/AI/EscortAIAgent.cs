namespace Vorn.Core;

/// <summary>Stand-in: an escorted beast that trails its owner.</summary>
public sealed class EscortAIAgent : AIAgent
{
    public EscortAIAgent(Actor actor) { }
}
