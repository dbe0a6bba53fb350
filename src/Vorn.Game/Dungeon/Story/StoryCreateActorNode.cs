using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Shows a story actor at its object while that is active.</summary>
public sealed class StoryCreateActorNode : Component
{
    /// <summary>The entity. In a wedding story, 0 and 1 stand for the first and the second partner.</summary>
    [Saved] public int actorID;

    /// <summary>The motion plays only if this is <see cref="ECharactorStateECont.StoryState"/>.</summary>
    [Saved] public int actorState;

    /// <summary>A group of the story state: its index up to 99, its id from 100.</summary>
    [Saved] public int motionID;

    [Saved] public string mainWeaponName = "", offWeaponName = "";

    /// <summary>1 shows the actor's name in a wedding story.</summary>
    [Saved] public int showUI;

    [Saved] public int wingID;

    /// <summary>Starts at the actor once its model is ready.</summary>
    [Saved] public string effectName = "";

    StoryActorDealer? storyActorDealer;

    protected override void OnEnabled() => (storyActorDealer ??= new()).DealCreateActorNodeEnable(this, true);

    protected override void OnDisabled() => storyActorDealer?.DealCreateActorNodeEnable(this, false);

    protected override void OnLateUpdate() => storyActorDealer?.Update();

    protected override void OnDestroyed()
    {
        storyActorDealer?.OnDestroy();
        storyActorDealer = null;
    }
}
