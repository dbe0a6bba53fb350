namespace Vorn.Core;

/// <summary>An actor of a cut-scene. Its type id is its entity.</summary>
public sealed class StoryEntityCreater : ActorEntityCreater
{
    public StoryEntityCreater(Actor act) : base(act) => entityID = (uint)act.TypeID;
}
