namespace Vorn.Core;

/// <summary>Stand-in: a scripted scene character, as yet without its AI.</summary>
public sealed class SceneAIEntityCreater : ActorEntityCreater
{
    public SceneAIEntityCreater(Actor act) : base(act) => needFx = true;
}
