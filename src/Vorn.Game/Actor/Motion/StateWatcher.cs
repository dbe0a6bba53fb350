using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Checks that an actor keeps its state and position for a while: to gather something, or to start meditating.</summary>
public sealed class StateWatcher
{
    /// <summary>How far the actor may stray on the ground plane, in metres.</summary>
    const float errorDis = 0.5f;

    EWatcherType curWatcherState = EWatcherType.None;
    ECharactorStateECont targetState;

    /// <summary>The game time at which the check succeeds.</summary>
    float targetTime;

    Actor? actor;
    Vector3 startPos;
    BaseDelegate<bool>? onCallback;

    /// <summary>The states that the actor may not enter. The list outlives its check.</summary>
    ECharactorStateECont[]? ignoreStateList;

    public enum EWatcherType { NormalState, CheckOLEnter, None }

    bool IsChecking => curWatcherState != EWatcherType.None;

    /// <summary>Replaces the running check, whose callback is then never called.</summary>
    /// <param name="lastTime">Duration in seconds.</param>
    public void StartCheck(ECharactorStateECont keepState, float lastTime, Actor? targetActor, BaseDelegate<bool>? callback,
        ECharactorStateECont[]? ignoreStateList)
    {
        curWatcherState = EWatcherType.NormalState;
        targetState = keepState;
        targetTime = App.Current.Clock.Time + lastTime;
        actor = targetActor;
        startPos = targetActor?.Pos ?? Vector3.Zero;
        onCallback = callback;
        this.ignoreStateList = ignoreStateList;
    }

    /// <summary>Starts the meditation check, unless a check is running. It fails at once while the actor is gathering.</summary>
    public void StartCheckEnterOLBattle(ECharactorStateECont keepState, float lastTime, Actor? targetActor,
        BaseDelegate<bool>? callback, ECharactorStateECont[]? ignoreStateList)
    {
        if (curWatcherState == EWatcherType.NormalState)
        {
            callback?.Invoke(false);
        }
        else if (!IsChecking)
        {
            StartCheck(keepState, lastTime, targetActor, callback, ignoreStateList);
            curWatcherState = EWatcherType.CheckOLEnter;
        }
    }

    public void Update()
    {
        if (!IsChecking) return;
        if (targetTime <= App.Current.Clock.Time) EndCheck(true);
        else if (actor != null && IsInterrupted(actor)) EndCheck(false);
    }

    public void OnStateChange(ECharactorStateECont inputState)
    {
        if (IsChecking && inputState != targetState && !IsBlackStateList(inputState)) EndCheck(false);
    }

    public bool IsBlackStateList(ECharactorStateECont state) =>
        ignoreStateList != null && Array.IndexOf(ignoreStateList, state) >= 0;

    public void ForceStop() => EndCheck(false);

    /// <summary>Abandons the check without calling its callback.</summary>
    public void End()
    {
        curWatcherState = EWatcherType.None;
        targetTime = 0;
        actor = null;
        onCallback = null;
    }

    public void OnDestroy()
    {
        End();
        ignoreStateList = null;
    }

    static bool MayMeditate(Actor actor) => actor.aiAgent is not PlayerAIAgent { IsAIActive: true }
        && !UIManager.Instance.IsFullScreenUIOpen() && LevelManager.Instance.IsOutdoor;

    bool IsInterrupted(Actor watched) =>
        (!startPos.Near(Vector3.Zero) && (watched.Pos - startPos).Horizontal().Length() > errorDis)
        || (curWatcherState == EWatcherType.CheckOLEnter && !MayMeditate(watched));

    void EndCheck(bool result)
    {
        // The callback comes last, because it may start the next check.
        var callback = onCallback;
        End();
        callback?.Invoke(result);
    }
}
