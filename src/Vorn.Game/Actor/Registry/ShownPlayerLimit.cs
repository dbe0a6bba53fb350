namespace Vorn.Core;

/// <summary>Every few seconds, hides the other players on screen beyond a limit. Players off screen keep their state.</summary>
sealed class ShownPlayerLimit(ActorCollection actors, ActorCreatePolicy policy, ViewList viewList)
{
    float lastUpdateModelTime;

    public void Update(float now)
    {
        // Despite its name, the setting is in seconds.
        if (now - lastUpdateModelTime <= Config.maxUpdateActorModelFrame) return;
        lastUpdateModelTime = now;
        var players = actors.GetActorsOfType(EActorType.OnLinePlayer);
        var (localPlayer, onScreen) = (actors.Player, 0);
        for (var i = 0; i < players.Count; i++)
        {
            var player = players[i];
            if (player == localPlayer || !player.IsOverHeadInsideScreen(1)) continue;
            // The limit includes the local player, so a limit of 10 shows 9 others.
            var hide = ++onScreen >= policy.GetActorModelMaxShowCount() && !IsTarget(player);
            player.UpdateModelState(hide);
            viewList.SetHidden(player.GUID, hide);
        }
    }

    static bool IsTarget(Actor player) => player.GUID == BattleTargetManager.Instance.GetMaliceTarget()?.GUID
        || player.GUID == BattleTargetManager.Instance.GetTargetBySort()?.GUID;
}
