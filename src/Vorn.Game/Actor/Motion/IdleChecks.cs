using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>
/// Times the two actions for which an actor must stay idle: gathering, and the wait before meditation. Both veto the Hit state
/// until <see cref="Clear"/>.
/// </summary>
sealed class IdleChecks
{
    readonly ECharactorStateECont[] hitStateOnly = [HitState];

    /// <summary>Cached, because every Idle command of the local player starts the wait.</summary>
    readonly BaseDelegate<bool> onMeditationChecked;

    Actor? player;

    public IdleChecks() => onMeditationChecked = WhenGetEnterOLBattleResult;

    public StateWatcher stateWatcher { get; } = new();

    public void StartGathering(Actor actor, float seconds, BaseDelegate<bool>? callback) =>
        stateWatcher.StartCheck(IdleState, seconds, actor, callback, hitStateOnly);

    /// <summary>Notifies the scripts once the local player has been idle for long enough.</summary>
    public void AwaitMeditation(Actor localPlayer)
    {
        player = localPlayer;
        stateWatcher.StartCheckEnterOLBattle(IdleState, ConstTable.EnterBattleTime, player, onMeditationChecked, hitStateOnly);
    }

    public void Update() => stateWatcher.Update();

    /// <summary>Also drops the veto, which the next actor of a pooled model must not inherit.</summary>
    public void Clear()
    {
        stateWatcher.OnDestroy();
        player = null;
    }

    void WhenGetEnterOLBattleResult(bool stayedIdle)
    {
        if (!stayedIdle || player is not { ActData.meditationState: false }) return;
        NotificationManager.Instance.PostCommand(NoticeCommand.ENTER_THINKING);
    }
}
