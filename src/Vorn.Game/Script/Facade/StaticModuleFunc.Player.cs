/*
 * Exposes actor queries and commands to scripts as static calls. Methods look up an actor by uid,
 * or take the current player, through ActorManager and forward to it. A missing actor is
 * tolerated: queries then give null, zero or the zero vector, and commands do nothing, except that
 * StartCollectAction still answers its callback. Boss timers, peak levels, tasks and the
 * experience guard go straight to their own managers or tables. The only state written here
 * directly is on actors and in ActorManager's static movement settings.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

// The player and other actors.
public static partial class StaticModuleFunc
{
    static ActorManager Actors => ActorManager.Instance;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static ActorManager GetActorManager() => Actors;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static TaskManager GetTaskManager() => TaskManager.Instance;

    /// <summary>
    /// Null while there is no player, so callers have to test the result before reading from it.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static ActorData? GetPlayerActorInfo() => Actors.Player?.ActData;

    /// <summary>
    /// Without a player this gives the zero vector, which can't be told apart from a player
    /// standing at the origin.
    /// </summary>
    public static Vector3 GetActorCurPos() => Actors.Player?.Pos ?? Vector3.Zero;

    /// <summary>
    /// An unknown uid gives the zero vector, so a zero result doesn't prove that the actor exists.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Vector3 GetActorPos(uint uid) => Actors.GetActorByUID(uid)?.Pos ?? Vector3.Zero;

    /// <summary>Ignores height. Returns 0 if either actor is unknown.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static float GetDistanceByGuid(uint first, uint second) =>
        Actors.GetActorByUID(first)?.Pos - Actors.GetActorByUID(second)?.Pos is { } offset ? float.Hypot(offset.X, offset.Z) : 0;

    /// <summary>
    /// Null, not an empty array, when there is no player or its buff holder is null: the
    /// null-conditional chain then skips ToArray as well.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static BuffInfo[]? GetBuffInfoOnPlayer() => Actors.Player?.buffOnActor?.GetAllBuffOnActor().ToArray();

    /// <summary>
    /// OfType drops null entries and data of other types, so the array can be shorter than the
    /// manager's own list.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static ActorData[] GetActorsByType(EActorType type) => [.. Actors.GetActorsDataByType(type).OfType<ActorData>()];

    /// <summary>Despite its name, this works for every kind of actor.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Actor[] GetCollectionActorsByType(EActorType type) => [.. Actors.GetActorsByType(type)];

    /// <summary>
    /// The uid may be that of any actor the manager finds, not just the player's; an unknown one is
    /// ignored.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetPlayerThinkingState(bool thinking, uint uid) => Actors.GetActorByUID(uid)?.SetThingking(thinking);

    /// <param name="lastTime">Seconds for which the player must stay idle and in place.</param>
    /// <param name="callback">Receives whether the gathering completed.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void StartCollectAction(float lastTime, BaseDelegate<bool>? callback)
    {
        // The gathering is queued as a command, and the callback travels with it. Without a player
        // nothing can be queued, so the callback gets false at once, before this method returns,
        // and the script isn't left waiting.
        if (Actors.Player is { } player) player.EnqueueCommand(new CollectMotionCommand(lastTime, callback));
        else callback?.Invoke(false);
    }

    /// <param name="crossDressId">0 takes the costume off.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void TransCrossDress(int uid, int crossDressId)
    {
        // Scripts pass the uid as an int here, while the lookup takes a uint, hence the cast.
        if (Actors.GetActorByUID((uint)uid) is not { } actor) return;
        // Stored before either call below, because neither is given the id as an argument. For
        // example, 7 stores 7 and starts the costume, while 0 stores 0 and changes the actor back.
        actor.CrossDressId = crossDressId;
        if (crossDressId != 0) actor.StartCrossDress();
        else actor.TransCrossDresBack();
    }

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void PlayActorSceneEffect(uint uid, int[]? fxIDs) => Actors.GetActorByUID(uid)?.OnChangeSceneFxState(fxIDs);

    /// <summary>
    /// Gives 0 both for an unknown actor and for one without effects.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int GetActorSceneEffectCount(uint uid) => Actors.GetActorByUID(uid)?.GetFxCount() ?? 0;

    /// <summary>Returns the new actor's uid, or 0 if the dungeon has no such point.</summary>
    /// <param name="endTime">In seconds since 1970, on the server's clock.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int CreateCountDownActor(int entityId, int pointId, string? title, int endTime) =>
        (int)(Actors.CreateCountDownActor(entityId, pointId, title, endTime)?.GUID ?? 0);

    /// <summary>
    /// Pairs with CreateCountDownActor, whose result is the uid to pass here. A result of 0 means
    /// that nothing was created, so there is nothing to destroy.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void DestoryCountDownActor(uint uid) => Actors.DestroyActor(uid); // sic

    /// <param name="refreshTime">In seconds since 1970, on the server's clock.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetBossRefressTime(int bossId, long refreshTime) => // sic
        BossManager.Instance.SetRefreshTime(bossId, refreshTime);

    /// <summary>
    /// Without a player the assignment is skipped and the list isn't kept for later, so it has to
    /// be set again once a player exists.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetBagFullList(int[]? bagTypes) => Actors.Player?.BagFullList = bagTypes;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetActorSmoothMovement(bool enabled, float moveThreshold, float stopThreshold)
    {
        // These are static settings, shared by all actors rather than set for one. Both thresholds
        // are overwritten even when smoothing is being switched off.
        ActorManager.enableSmoothMovement = enabled;
        ActorManager.smoothMoveThreshold = moveThreshold;
        ActorManager.smoothStopThreshold = stopThreshold;
    }

    // Peak level display. Despite its name, the parameter is the player's ordinary level.

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string GetPeakLvlIcon(int peakLvl) => PeakLvlTable.GetPeakLvlIcon(peakLvl);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int GetPeakDecreaseLvl(int peakLvl) => PeakLvlTable.GetPeakDecreaseLvl(peakLvl);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string? GetPeakLvlName(int peakLvl) => PeakLvlTable.GetPeakLvlName(peakLvl);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetExpGuardValue(bool value) => BagManager.Instance.SetExpGuardValue(value);
}
