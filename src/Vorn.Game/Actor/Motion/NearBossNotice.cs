namespace Vorn.Core;

/// <summary>Notifies the interface when the local player comes near a boss or leaves it.</summary>
static class NearBossNotice
{
    // Boxed once: a dead boss posts in every frame.
    static readonly object Near = true, NotNear = false;

    public static void Update(Actor actor)
    {
        if (!actor.IsBoss()) return;
        if (actor.IsDead || actor.IsUnused)
        {
            Post(near: false);
        }
        else if (ActorManager.Instance.Player is { } player)
        {
            var near = JumpPointManager.Instance.IsNearby(actor.Pos);
            if (near != player.IsNearBoss) Post(near);
        }
    }

    static void Post(bool near) =>
        NotificationManager.Instance.PostMessage(ENotificationInfo.UpdateNearBossState, near ? Near : NotNear);
}
