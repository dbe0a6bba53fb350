namespace Vorn.Core;

/// <summary>Stand-in: chooses the creater for an actor's kind.</summary>
public sealed class ActorEntityFactory
{
    public static ActorEntityFactory Instance => Shared.Of<ActorEntityFactory>();

    public void CreateEntity(Actor actor) { }
}
