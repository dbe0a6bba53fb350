using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Starts background music, which goes on after the story.</summary>
public sealed class StoryBgMuiceNode : Component // sic
{
    [Saved] public string audioName = "";

    StoryBgMuiceDealer? storyBgMuiceDealer;

    protected override void OnEnabled() => (storyBgMuiceDealer ??= new()).DealBgMuiceEnable(this, true);

    protected override void OnDisabled() => storyBgMuiceDealer?.DealBgMuiceEnable(this, false);
}

public sealed class StoryBgMuiceDealer : BaseStoryDealer // sic
{
    public void DealBgMuiceEnable(StoryBgMuiceNode node, bool isEnable)
    {
        if (isEnable && !AudioManager.Instance.isBGPlaying(node.audioName)) AudioManager.Instance.PlayBGSound(node.audioName);
    }
}
