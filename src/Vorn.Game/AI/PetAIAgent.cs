namespace Vorn.Core;

/// <summary>Stand-in: a pet that follows its owner and picks up drops.</summary>
public sealed class PetAIAgent : AIAgent
{
    public bool IsAutoPickState => false;
}
