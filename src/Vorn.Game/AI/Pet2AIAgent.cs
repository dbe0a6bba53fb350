namespace Vorn.Core;

/// <summary>Stand-in: a second pet that trails its owner.</summary>
public sealed class Pet2AIAgent : AIAgent
{
    public Pet2AIAgent(Actor actor) { }
}
