namespace Vorn.Core;

/// <summary>Stand-in: fights a duel for a player or its opponent.</summary>
public sealed class RobotAIAgent : AIAgent
{
    public RobotAIAgent(Actor actor) { }

    public bool IsAIActive => true;
}
