/*
 * Requests music when an object becomes active and leaves it running on disable, which the dealer
 * ignores.
 */
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Starts background music, which goes on after the story.</summary>
public sealed class StoryBgMuiceNode : Component // sic
{
    [Saved] public string audioName = "";

    StoryBgMuiceDealer? storyBgMusicDealer;

    protected override void OnEnabled() => (storyBgMusicDealer ??= new()).DealBgMuiceEnable(this, true);

    protected override void OnDisabled() => storyBgMusicDealer?.DealBgMuiceEnable(this, false);
}

public sealed class StoryBgMuiceDealer : BaseStoryDealer // sic
{
    public void DealBgMuiceEnable(StoryBgMuiceNode node, bool isEnable)
    {
        var audio = AudioManager.Instance;
        // Music that is still on is not restarted. No owner stops the loop, so it is pooled once
        // another sound takes the channel.
        if (isEnable && !audio.IsMusicOn(node.audioName)) audio.PlayBGSound(node.audioName)?.EndWhenReplaced();
    }
}
