namespace Vorn.Core;

/// <summary>Stand-in: shows a snare's effect.</summary>
public sealed class SnareEntityCreater(Actor act) : ActorEntityCreater(act)
{
    public override void CreateActorToScene() { }
}
