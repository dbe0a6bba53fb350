using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Limits how often the player is tested against a map's areas: both a second and a metre must have passed.</summary>
sealed class AreaCheckThrottle
{
    const float updateDT = 1, minDis = 1;

    float lastUpdateTime;
    Vector2 lastPos;

    static float Now => App.Current.Clock.Time;

    public void Restart()
    {
        lastUpdateTime = Now;
        lastPos = Vector2.Zero;
    }

    /// <summary>Returns whether a test is due, and if so counts it as made.</summary>
    public bool TryBegin()
    {
        if (Now - lastUpdateTime <= updateDT || ActorManager.Instance.Player is not { } player) return false;
        var position = player.Pos.OnGround();
        if (Vector2.Distance(position, lastPos) <= minDis) return false;
        lastUpdateTime = Now;
        lastPos = position;
        return true;
    }
}
