/*
 * Passes every query straight to a singleton manager or the config and stores nothing, so
 * successive reads can differ as the game moves on.
 */
namespace Vorn.Core;

/// <summary>Reads the world from the game's managers.</summary>
sealed class GameTargetWorld : ITargetWorld
{
    const uint PeacefulPvpType = 1;

    public Actor? Player => ActorManager.Instance.Player;

    public List<Actor> Actors => ActorManager.Instance.GetAllActor();

    public float SeekRadius => Config.playerAutoFindTargetDis;

    /// <summary>
    /// Must be in milliseconds, since MaliceLists divides it by 1000 before comparing it with
    /// endTime.
    /// </summary>
    public long ServerTime => TimeManager.Instance.NowTime;

    public bool IsOutdoor => LevelManager.Instance.IsOutdoor;

    public bool IsPeacefulMap => LevelManager.Instance.PVPType == PeacefulPvpType;

    public bool IsQuizMap => LevelManager.Instance.IsQuizMap;

    public bool IsInSafeArea(Actor actor) => DupDataManager.Instance.CheckIfIsInRange(actor);
}
