using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Plays an effect while its object is active. The effect is not moved to the node.</summary>
public sealed class StoryFxNode : Component
{
    [Saved] public string fxName = "";

    /// <summary>Seconds after which the effect ends by itself.</summary>
    [Saved] public float lastTime;

    StoryFxDealer? storyFxDealer;

    protected override void OnEnabled() => (storyFxDealer ??= new()).DealStoryFxEnable(this, true);

    protected override void OnDisabled() => storyFxDealer?.DealStoryFxEnable(this, false);

    protected override void OnDestroyed()
    {
        storyFxDealer?.OnDestroy();
        storyFxDealer = null;
    }
}

public sealed class StoryFxDealer : BaseStoryDealer
{
    SceneObject? effectGO;

    public void DealStoryFxEnable(StoryFxNode node, bool isEnable)
    {
        if (!isEnable) OnDestroy();
        else effectGO = EffectManager.Instance.CreateSkillEffect(node.fxName, importantLevel: 1, delayTime: 0, node.lastTime);
    }

    public override void OnDestroy()
    {
        if (effectGO.Exists()) EffectManager.Instance.StopEffect(effectGO);
        effectGO = null;
    }
}
