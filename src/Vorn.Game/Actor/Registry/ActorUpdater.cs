namespace Vorn.Core;

/// <summary>
/// Updates the local player every frame and the other actors in turns. The loops go by index, because an update can create or
/// destroy actors.
/// </summary>
sealed class ActorUpdater(ActorCollection actors)
{
    int nextStartIndex;

    /// <summary>Only full updates use up the frame's budget. The walk never wraps around within a frame.</summary>
    public void Update()
    {
        actors.Player?.Update();
        var all = actors.All;
        if (nextStartIndex >= all.Count) nextStartIndex = 0;
        for (var budget = Config.maxUpdateActorPerFrame; budget > 0 && nextStartIndex < all.Count;)
        {
            // The index also moves past the local player: otherwise a player at the end of the list would stall everyone else.
            var actor = all[nextStartIndex++];
            if (!actor.IsUnderPlayControl && actor.Update()) budget--;
        }
    }

    public void LateUpdate()
    {
        var all = actors.All;
        for (var i = 0; i < all.Count; i++) all[i].LateUpdate();
    }
}
