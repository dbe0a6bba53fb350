namespace Vorn.Core;

/// <summary>Stand-in: a pet that follows its owner and picks up drops.</summary>
public sealed class PetAIAgent : AIAgent
{
    public PetAIAgent(Actor actor) { }

    public bool IsAutoPickState => false;

    public void UpdatePickState() { }
}
