namespace Vorn.Core;

/// <summary>Turns a tap or the tab key into a selection: an enemy is locked, and any other actor is only selected.</summary>
sealed class TargetPicker(ITargetWorld world, TargetRules rules, TargetSelection selection, TabCycle tabs)
{
    /// <param name="actor">Null drops the hand selection.</param>
    public void Pick(Actor? actor)
    {
        if (actor is { ActData: null }) return;
        switch (actor?.ActData.ActorType)
        {
            case EActorType.Npc:
                PickNpc(actor);
                break;
            case EActorType.Monster when !rules.Allows(actor):
                break;
            case EActorType.OnLinePlayer when !rules.Allows(actor):
                selection.PickHarmless(actor);
                break;
            default:
                selection.PickAndLock(actor);
                break;
        }
        var fightsAutomatically = world.Player?.aiAgent is PlayerAIAgent { IsAIButtonActive: true };
        if (fightsAutomatically) selection.LimitHandPick(Config.aiFightChangeTarget);
    }

    public void PickNpc(Actor npc)
    {
        selection.PickAndLock(null);
        ClickNpc(npc);
    }

    /// <summary>Selects the NPC, plays its greeting and notifies the scripts.</summary>
    public void ClickNpc(Actor npc)
    {
        if (npc.ActData.ActorType != EActorType.Npc) return;
        (npc.aiAgent as NPCAIAgent)?.OnClick();
        selection.Harmless = npc;
        NotificationManager.Instance.PostMessage(ENotificationInfo.ClickNpc, npc.ActData);
    }

    /// <summary>Picks the tab cycle's next candidate. A fight that is under way turns to the new target.</summary>
    public void PickNext()
    {
        if (world.Player is not { } player || selection.Temporary is not { } temporary) return;
        var (current, locked) = (selection.HandPicked.IsAlive() ? selection.HandPicked : temporary, selection.Locked);
        if (tabs.Next(player, current, locked) is not { } next) return;
        Pick(next);
        if (locked == null) return;
        player.ActStateControl?.AttackTarget = next;
        (player.aiAgent as PlayerAIAgent)?.SetTargetID(next.GUID);
    }
}
