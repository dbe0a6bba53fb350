namespace Vorn.Core;

/// <summary>A scripted character of a map, such as a gate.</summary>
public sealed class SceneAIEntityCreater : ActorEntityCreater
{
    public SceneAIEntityCreater(Actor act) : base(act)
    {
        needFx = true;
        needAI = true;
    }

    protected override void CreateAI()
    {
        if (actor.aiAgent is SceneAIAgent agent) agent.RePlay();
        else actor.aiAgent = new SceneAIAgent(actor);
    }
}
