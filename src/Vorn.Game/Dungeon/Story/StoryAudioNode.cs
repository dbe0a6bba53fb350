/*
 * Ties one sound to the active state of an object: enabling requests it through a dealer created
 * on first use, and disabling stops it through the same dealer.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Plays a sound while its object is active.</summary>
public sealed class StoryAudioNode : Component
{
    [Saved] public string audioName = "";

    /// <summary>In seconds.</summary>
    [Saved] public float delayTime;

    /// <summary>1 repeats the sound.</summary>
    [Saved] public int loop;

    StoryAudioDealer? storyAudioDealer;

    protected override void OnEnabled() => (storyAudioDealer ??= new()).DealAudioEnable(this, true);

    protected override void OnDisabled() => storyAudioDealer?.DealAudioEnable(this, false);
}

public sealed class StoryAudioDealer : BaseStoryDealer
{
    SoundLease audioInstance;

    public void DealAudioEnable(StoryAudioNode node, bool isEnable)
    {
        // The zero position makes the sound non-positional. PlaySound returns null at zero volume
        // or with all effect channels taken, and nothing retries before the next enable.
        if (!isEnable) OnDestroy();
        else audioInstance = new(AudioManager.Instance.PlaySound(node.audioName, node.delayTime, Vector3.Zero, node.loop == 1));
    }

    public override void OnDestroy()
    {
        audioInstance.Stop();
        audioInstance = default;
    }
}
