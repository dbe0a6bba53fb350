namespace Vorn.Core;

/// <summary>Stand-in: a follower that trails its owner.</summary>
public sealed class FollowerAIAgent : AIAgent
{
    public FollowerAIAgent(Actor actor) { }
}
