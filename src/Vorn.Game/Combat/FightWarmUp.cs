using System.Numerics;

namespace Vorn.Core;

/// <summary>
/// Draws the target ring and an area warning when a map starts. A driver compiles a shader when it is first drawn: under software
/// rendering these two took 11 and 5 ms, in the middle of a fight.
/// </summary>
static class FightWarmUp
{
    /// <summary>Call while the loading screen still covers the frame, which shows the ring.</summary>
    public static void Draw()
    {
        if (ActorManager.Instance.Player is not { } player) return;
        BattleTargetManager.Instance.DrawRing(player);
        // The driver compiles it once more when its texture has been uploaded, so it lasts a second, too small to be seen.
        AlarmManager.Instance.AddAlarmTask(new ShowAlarmRequest
        {
            theAlarmType = EAlarmType.circle,
            maxDis = 0.001f,
            lastTime = 1,
            pos = player.Pos,
            dir = Vector3.UnitZ,
        });
    }
}
